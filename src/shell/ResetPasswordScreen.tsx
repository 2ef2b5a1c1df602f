import { useTranslation } from 'react-i18next';

import { errorText } from '@/data/errors';
import { changePassword, fetchUserProfile, markPasswordChanged } from '@/data/users';
import { signOut, useAuth } from '@/session/useAuth';
import { NewPasswordForm, showToast, useNewPassword } from '@/ui';

/** The end of a recovery: without a session the app leads on to the login screen by itself. */
export function ResetPasswordScreen() {
  const { t } = useTranslation();
  const authId = useAuth(({ session }) => session?.user.id ?? '');
  const form = useNewPassword(async (password) => {
    const { error } = await changePassword(password);
    if (error !== null) return showToast(errorText(error), 'error');
    showToast(t('resetPw.success'));
    // The next sign-in asks for no other in place of the school's temporary one.
    const { data } = await fetchUserProfile(authId);
    if (data) await markPasswordChanged(data.id);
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
