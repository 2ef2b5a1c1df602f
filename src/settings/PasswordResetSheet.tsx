/*
 * Asks for confirmation, showing the address held in the auth store, then requests the mail and
 * reports the outcome in a toast.
 */
import { useTranslation } from 'react-i18next';

import { errorText } from '@/data/errors';
import { resetPassword } from '@/data/users';
import { useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { ConfirmSheet, showToast } from '@/ui';

type Props = { visible: boolean; onClose: () => void; cancelLabel?: string };

/** Sends the signed-in person the mail with which they choose a new password. */
export function PasswordResetSheet({ visible, onClose, cancelLabel }: Props) {
  const { t } = useTranslation();
  const email = useAuth((state) => state.profile?.email);

  const send = async () => {
    // With no address the sheet stays open, showing a dash in its place.
    if (!email) return;
    // Closes before the request, so nobody waits in the sheet for the network; the toast appears
    // later over whatever is then shown.
    onClose();
    const { error } = await resetPassword(email);
    if (error === null) showToast(t('profil.emailEnvoye'));
    else showToast(errorText(error), 'error');
  };
  return (
    <ConfirmSheet
      visible={visible}
      onClose={onClose}
      title={t('profil.reinitialiserMdp')}
      message={`${t('profil.emailReinit')}\n${email || '—'}`}
      confirmColor={T.blue}
      cancelLabel={cancelLabel ?? t('common.cancel')}
      onConfirm={send}
    />
  );
}
