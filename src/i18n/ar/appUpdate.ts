/*
 * Arabic texts for an advised and a required update, typed against the French ones; the
 * placeholders version, current and latest must keep their names to be filled in.
 */
import type { appUpdate as french } from '../fr/appUpdate.ts';
import type { Arabic } from '../types.ts';

export const appUpdate: Arabic<typeof french> = {
  advisedTitle: 'إصدار جديد متاح',
  advisedText: 'الإصدار {{version}} من Norvela متاح، مع تحسينات وإصلاحات.',
  requiredTitle: 'التحديث ضروري',
  requiredText: 'هذا الإصدار من Norvela لم يعد مدعومًا. يرجى تثبيت الإصدار {{version}} للمتابعة.',
  update: 'تحديث',
  later: 'لاحقًا',
  yourVersion: 'إصدارك: {{current}} · الإصدار الجديد: {{latest}}',
  noLink:
    'يرجى تحديث التطبيق من متجر التطبيقات في هاتفك، أو من صفحة تنزيل Norvela إذا كان هاتفك يعمل بنظام Android.',
};
