/*
 * Shows a parent the supply requests of their family on the shared board, loading them by the
 * family id in the profile.
 */
import { useTranslation } from 'react-i18next';

import { ok } from '@/data/result';
import { fetchSupplyRequestsForFamily, type SupplyRequest } from '@/data/supplies';
import { useAuth } from '@/session/useAuth';
import { useLoad } from '@/ui';

import { SupplyBoard } from './parts/SupplyBoard';

/** What the family is asked to bring. */
export function ParentAApporterScreen() {
  const { t } = useTranslation();
  const family = useAuth(({ profile }) => profile?.family_id);
  // A profile without a family gets an empty list, with no call made.
  const load = useLoad<SupplyRequest[]>(
    async () => (family ? fetchSupplyRequestsForFamily(family, { includeAll: true }) : ok([])),
    [family],
  );
  return <SupplyBoard viewer="parent" title={t('supply.ecranParentTitre')} load={load} />;
}
