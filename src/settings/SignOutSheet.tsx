import { useTranslation } from 'react-i18next';

import { signOut } from '@/session/useAuth';
import { ConfirmSheet } from '@/ui';

type Props = { visible: boolean; onClose: () => void; cancelLabel?: string };

/** Asks before the person is signed out; the app then leads to the login by itself. */
export function SignOutSheet({ visible, onClose, cancelLabel }: Props) {
  const { t } = useTranslation();
  return (
    <ConfirmSheet
      visible={visible}
      onClose={onClose}
      title={t('profil.deconnexion')}
      message={t('profil.deconnexionQuestion')}
      cancelLabel={cancelLabel ?? t('common.cancel')}
      onConfirm={() => {
        onClose();
        void signOut();
      }}
    />
  );
}
