/*
 * Arabic sign-in texts, typed against the French ones. forgotSent is worded conditionally, saying
 * a link was sent if the address is registered, so it does not reveal whether an account exists.
 */
import type { auth as french } from '../fr/auth.ts';
import type { Arabic } from '../types.ts';

export const auth: Arabic<typeof french> = {
  login: 'تسجيل الدخول',
  email: 'البريد الإلكتروني',
  password: 'كلمة المرور',
  logout: 'تسجيل الخروج',
  loginError: 'البريد الإلكتروني أو كلمة المرور غير صحيحة',
  welcome: 'مرحبًا',
  subtitle: 'المدرسة الذكية',
  forgotPassword: 'هل نسيت كلمة المرور؟',
  forgotNeedEmail: 'يرجى إدخال بريدك الإلكتروني أعلاه أولًا.',
  forgotSending: 'جاري الإرسال…',
  forgotSent:
    'إذا كان هذا البريد الإلكتروني مسجلًا لدينا، فقد أُرسل إليه رابط لإعادة تعيين كلمة المرور. يرجى التحقق من بريدك.',
  poweredBy: 'من تطوير Norvela',
};
