import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { showToast } from '@/ui';

/** Runs one action at a time and tells while it runs. */
export function useAlone() {
  const { t } = useTranslation();
  const [busy, setBusy] = useState(false);
  // Two presses can come before the button is drawn anew.
  const taken = useRef(false);

  async function alone(action: () => Promise<void>) {
    if (taken.current) return;
    taken.current = true;
    setBusy(true);
    await action().catch(() => showToast(t('common.error'), 'error'));
    taken.current = false;
    setBusy(false);
  }
  return [busy, alone] as const;
}
