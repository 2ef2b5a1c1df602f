/*
 * Joins the form for a new password to a layer that ignores a request to close. The form's state
 * is held here, sending goes through the caller's function, and onDone is called after a success.
 * A refusal is told in a toast and leaves the form open.
 */
import { useTranslation } from 'react-i18next';
import { useReducedMotion } from 'react-native-reanimated';

import { errorText } from '@/data/errors';

import { Layer } from './Layer';
import { NewPasswordForm, useNewPassword } from './NewPasswordForm';
import { showToast } from './Toast';

type Props = {
  visible: boolean;
  onChangePassword: (password: string) => Promise<{ error?: string | null }>;
  onDone: () => void;
};

/** Asks for a password of one's own. It cannot be dismissed. */
export function ChangePasswordModal({ visible, onChangePassword, onDone }: Props) {
  const { t } = useTranslation();
  const lessMotion = useReducedMotion();

  // Here and not in the layer, which the app lock takes down.
  const form = useNewPassword(async (password) => {
    // A promise that rejects is turned into an error text, so that it ends in the same toast as a
    // refusal.
    const result = await onChangePassword(password).catch((reason) => ({ error: String(reason) }));
    // An empty text is a refusal too, so the type is tested and not whether there is something in
    // it.
    if (typeof result.error !== 'string') return onDone();
    showToast(result.error ? errorText(result.error) : t('journal.erreurSauvegarde'), 'error');
  });

  return (
    <Layer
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
    </Layer>
  );
}
