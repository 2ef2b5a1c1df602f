import { useTranslation } from 'react-i18next';

import { errorText } from '@/data/errors';
import { changePassword } from '@/data/users';
import { signOut } from '@/session/useAuth';
import { NewPasswordForm, showToast, useNewPassword } from '@/ui';

/** The end of a recovery: without a session the app leads on to the login screen by itself. */
export function ResetPasswordScreen() {
  const { t } = useTranslation();
  const form = useNewPassword(async (password) => {
    const { error } = await changePassword(password);
    if (error !== null) return showToast(errorText(error), 'error');
    showToast(t('resetPw.success'));
    await signOut();
  });
  return (
    <NewPasswordForm
      form={form}
      icon="lock-open"
      title={t('resetPw.title')}
      subtitle={t('resetPw.subtitle')}
      action={t('resetPw.save')}
    />
  );
}
