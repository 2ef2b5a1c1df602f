import { useCallback, useRef } from 'react';
import { useTranslation } from 'react-i18next';

import { errorText, isOffline } from '@/data/errors';
import {
  acknowledgeSupplyRequest,
  resolveSupplyRequest,
  type SupplyRequest,
} from '@/data/supplies';
import { type Load, showToast } from '@/ui';

const MOVES = { acknowledged: acknowledgeSupplyRequest, resolved: resolveSupplyRequest };

/** Shows at once that a thing was seen or brought, and takes back what the backend refuses. */
export function useSupplyMoves({ update, reload }: Load<SupplyRequest[]>) {
  const { t } = useTranslation();
  // Two presses can come before the row is drawn anew.
  const running = useRef(new Set<string>());

  return useCallback(
    async (request: SupplyRequest, status: keyof typeof MOVES) => {
      const move = `${request.id} ${status}`;
      if (running.current.has(move)) return;
      running.current.add(move);
      const show = (shown: SupplyRequest) =>
        update((rows) => rows.map((row) => (row.id === request.id ? shown : row)));

      show({ ...request, status, [`${status}_at`]: new Date().toISOString() });
      const { error } = await MOVES[status](request.id);
      running.current.delete(move);
      if (error !== null) {
        show(request);
        showToast(errorText(error), 'error');
      } else if (status === 'resolved') showToast(t('supply.itemMisAJour'));
      // Also after a refusal: mostly somebody else was faster.
      if (error === null || !isOffline(error)) reload();
    },
    [t, update, reload],
  );
}
