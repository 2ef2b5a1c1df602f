import { useCallback } from 'react';

import { fetchSupplyRequestsBySchool, type SupplyRequest } from '@/data/supplies';
import { getSchoolId } from '@/session/useAuth';
import { useLoad, useOpen } from '@/ui';

/** What the boards of the direction and of the staff share: the school's requests and the ways on. */
export function useSchoolSupplies() {
  const open = useOpen();
  return {
    load: useLoad<SupplyRequest[]>(async () => fetchSupplyRequestsBySchool(getSchoolId()), []),
    onAdd: () => open('/signaler-apporter'),
    onOpenChild: useCallback((id: string) => open({ pathname: '/enfant', params: { id } }), [open]),
  };
}
