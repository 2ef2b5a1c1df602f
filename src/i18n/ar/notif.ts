/*
 * Arabic notification texts, typed against the French ones. The marquesLues forms hold no
 * {{count}}, so the number is not part of them, while facturesImpayees includes it except where
 * one and two are put into words.
 */
import type { notif as french } from '../fr/notif.ts';
import type { Arabic } from '../types.ts';

export const notif: Arabic<typeof french> = {
  toutMarquerLu: 'قراءة الكل',
  marquesLues: 'من الإشعارات أصبحت مقروءة',
  marquesLues_one: 'إشعار أصبح مقروءًا',
  marquesLues_few: 'إشعارات أصبحت مقروءة',
  marquesLues_many: 'إشعارًا أصبح مقروءًا',
  aucune: 'لا توجد إشعارات',
  aucuneDesc: 'ستظهر هنا إشعارات الأحداث المهمة.',
  urgent: 'عاجل',
  facturesImpayees: '{{count}} فاتورة غير مؤداة',
  facturesImpayees_one: 'فاتورة واحدة غير مؤداة',
  facturesImpayees_two: 'فاتورتان غير مؤداتين',
  facturesImpayees_few: '{{count}} فواتير غير مؤداة',
  voirFactures: 'عرض فواتيري',
  rappelPaiement: 'تذكير بالأداء',
  facture: 'الفاتورة',
  toutSupprime: 'تم حذف الإشعارات',
};
