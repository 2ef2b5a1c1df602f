/*
 * Arabic texts for checking where staff clock in, typed against the French ones. They promise that
 * clocking in out of range is flagged, never blocked, and state the 10 to 5000 metre limits in
 * words.
 */
import type { geoPointage as french } from '../fr/geoPointage.ts';
import type { Arabic } from '../types.ts';

export const geoPointage: Arabic<typeof french> = {
  title: 'موقع تسجيل الحضور',
  desc: 'التحقق من أن الطاقم يسجل حضوره من داخل المدرسة',
  explication:
    'عند التفعيل، يُحفظ الموقع مع كل تسجيل حضور. خارج النطاق، يُقبل التسجيل مع الإشارة إلى ذلك (ولا يُمنع أبدًا).',
  activer: 'تفعيل التحقق من الموقع (GPS)',
  maPosition: 'استعمال موقعي الحالي',
  coordsNonDefinies: 'لم يُحدَّد الموقع بعد',
  rayon: 'نطاق «داخل المدرسة»',
  aide: 'نطاق 150 مترًا يعوّض ضعف دقة GPS داخل البنايات. يجب تحديد الموقع من داخل المدرسة.',
  rayonInvalide: 'نطاق غير صالح (من 10 إلى 5000 متر)',
  coordsRequises: 'يجب تحديد موقع المدرسة لتفعيل التحقق',
};
