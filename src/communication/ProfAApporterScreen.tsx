import { useTranslation } from 'react-i18next';

import { SupplyBoard } from './parts/SupplyBoard';
import { useSchoolSupplies } from './useSchoolSupplies';

/** What the school has asked families to bring, as its staff follow it. */
export function ProfAApporterScreen() {
  const { t } = useTranslation();
  const supplies = useSchoolSupplies();
  return <SupplyBoard viewer="staff" title={t('supply.ecranProfTitre')} {...supplies} />;
}
