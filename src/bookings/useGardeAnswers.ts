/*
 * Binds confirming and cancelling a childcare booking to the shared row actions, each with its own
 * success message.
 */
import { useTranslation } from 'react-i18next';

import { cancelGardeReservation, validateGardeReservation } from '@/data/childcare';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { useRowActions } from '@/ui';

/** What the school does with a childcare booking. */
export function useGardeAnswers(options: Parameters<typeof useRowActions>[0]) {
  const { t } = useTranslation();
  // The two fixed options follow the spread, so a caller cannot override them.
  const { doing, run, forget } = useRowActions({ ...options, reloadAlways: true, rowsLeave: true });
  return {
    doing,
    forget,
    confirm: (id: string) =>
      run(id, 'confirm', async () => validateGardeReservation(id, getUserId()), {
        success: t('garde.reservationConfirmee'),
      }),
    // The async wrapper turns an error thrown while reading the school id into a rejected promise.
    cancel: (id: string, last?: () => void) =>
      run(id, 'cancel', async () => cancelGardeReservation(id, getSchoolId()), {
        success: t('garde.reservationAnnulee'),
        last,
      }),
  };
}
