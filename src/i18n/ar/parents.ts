/*
 * Arabic texts for managing families and their parent accounts: counts, account states, creation
 * and switching access on or off.
 */
import type { parents as french } from '../fr/parents.ts';
import type { Arabic } from '../types.ts';

/**
 * Both `confirm…` questions must keep `{{name}}` exactly as in French; a renamed placeholder would
 * not be filled in.
 */
export const parents: Arabic<typeof french> = {
  title: 'أولياء الأمور',
  subtitle: 'العائلات وحسابات أولياء الأمور',
  families: 'العائلات',
  withAccount: 'بحساب',
  withoutAccount: 'بدون حساب',
  noAccount: 'بدون حساب',
  active: 'مفعّل',
  blocked: 'موقوف',
  addParent: 'ولي أمر جديد',
  addParentDesc: 'إنشاء حساب يتيح لولي الأمر الدخول وتسجيل طفله عبر التطبيق.',
  createAccount: 'إنشاء حساب',
  confirmDeactivate: 'تعطيل دخول ولي الأمر {{name}}؟',
  confirmActivate: 'إعادة تفعيل دخول ولي الأمر {{name}}؟',
  resetTempIndisponible:
    'سيتاح إنشاء كلمة مرور مؤقتة قريبًا — يمكنك استعمال الإرسال بالبريد الإلكتروني',
};
