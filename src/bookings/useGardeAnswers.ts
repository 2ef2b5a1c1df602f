import { useTranslation } from 'react-i18next';

import { cancelGardeReservation, validateGardeReservation } from '@/data/childcare';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { useOneAction } from '@/ui';

/** What the school does with a childcare booking. */
export function useGardeAnswers(options: Parameters<typeof useOneAction>[0]) {
  const { t } = useTranslation();
  const { running, run } = useOneAction({ ...options, reloadAlways: true });
  return {
    running,
    confirm: (id: string) =>
      run(`confirm ${id}`, async () => validateGardeReservation(id, getUserId()), {
        success: t('garde.reservationConfirmee'),
      }),
    cancel: (id: string, done?: () => void) =>
      run(`cancel ${id}`, async () => cancelGardeReservation(id, getSchoolId()), {
        success: t('garde.reservationAnnulee'),
        done,
      }),
  };
}
