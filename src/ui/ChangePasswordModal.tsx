import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Modal } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';

import { errorText } from '@/data/errors';

import { NewPasswordForm, useNewPassword } from './NewPasswordForm';
import { Toast } from './Toast';

type Props = {
  visible: boolean;
  onChangePassword: (password: string) => Promise<{ error?: string | null }>;
  onDone: () => void;
};

/** Asks for a password of one's own. It cannot be dismissed. */
export function ChangePasswordModal({ visible, onChangePassword, onDone }: Props) {
  const { t } = useTranslation();
  const lessMotion = useReducedMotion();
  const [error, setError] = useState('');
  const [failed, setFailed] = useState(false);

  // Here and not in the layer, which the app lock takes down.
  const form = useNewPassword(async (password) => {
    const result = await onChangePassword(password).catch((reason) => ({ error: String(reason) }));
    if (typeof result.error !== 'string') return onDone();
    setError(result.error && errorText(result.error));
    setFailed(true);
  });

  return (
    <Modal
      statusBarTranslucent
      navigationBarTranslucent
      animationType={lessMotion ? 'none' : 'slide'}
      aria-label={t('profil.changerMdp')}
      visible={visible}
      onRequestClose={() => {}}
    >
      <NewPasswordForm
        form={form}
        icon="key"
        title={t('profil.changerMdp')}
        subtitle={t('profil.changerMdpDesc')}
        action={t('common.confirm')}
      />
      <Toast
        variant="error"
        visible={failed}
        message={error || t('journal.erreurSauvegarde')}
        onHide={() => setFailed(false)}
      />
    </Modal>
  );
}
