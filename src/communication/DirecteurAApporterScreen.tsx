import { useTranslation } from 'react-i18next';

import { SupplyBoard } from './parts/SupplyBoard';
import { useSchoolSupplies } from './useSchoolSupplies';

/** What the school has asked families to bring, with the direction's way to answer for a family. */
export function DirecteurAApporterScreen() {
  const { t } = useTranslation();
  const supplies = useSchoolSupplies();
  return <SupplyBoard viewer="direction" title={t('supply.dashboardTitre')} {...supplies} />;
}
