import type { parents as french } from '../fr/parents.ts';
import type { Arabic } from '../types.ts';

export const parents: Arabic<typeof french> = {
  title: 'أولياء الأمور',
  subtitle: 'العائلات وحسابات أولياء الأمور',
  families: 'العائلات',
  withAccount: 'بحساب',
  withoutAccount: 'بدون حساب',
  noAccount: 'بدون حساب',
  active: 'نشط',
  blocked: 'موقوف',
  addParent: 'ولي أمر جديد',
  addParentDesc: 'أنشئ حسابًا ليتمكن ولي الأمر من الدخول وتسجيل طفله عبر التطبيق.',
  createAccount: 'إنشاء حساب',
  confirmDeactivate: 'تعطيل دخول ولي الأمر {{name}}؟',
  confirmActivate: 'إعادة تفعيل دخول ولي الأمر {{name}}؟',
  resetTempIndisponible: 'سيتاح إنشاء كلمة مرور مؤقتة قريبًا — استعمل الإرسال بالبريد الإلكتروني',
};
