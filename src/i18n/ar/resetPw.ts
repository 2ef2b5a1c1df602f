/*
 * Arabic texts for choosing a new password, up to the message that it was changed.
 */
import type { resetPw as french } from '../fr/resetPw.ts';
import type { Arabic } from '../types.ts';

export const resetPw: Arabic<typeof french> = {
  title: 'كلمة مرور جديدة',
  subtitle: 'يرجى اختيار كلمة مرور آمنة لحسابك.',
  save: 'تحديث',
  success: 'تم تحديث كلمة المرور. يمكنك الآن تسجيل الدخول.',
};
