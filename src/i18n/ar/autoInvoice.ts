/*
 * Arabic texts for setting up automatic invoicing, simulating it and running it, typed against the
 * French ones. Simulation and generation have separate result titles, and confirmGenerer names the
 * period and warns that the step cannot be undone.
 */
import type { autoInvoice as french } from '../fr/autoInvoice.ts';
import type { Arabic } from '../types.ts';

export const autoInvoice: Arabic<typeof french> = {
  title: 'الفوترة التلقائية',
  configTitle: 'الفوترة التلقائية',
  activer: 'تفعيل الفوترة التلقائية',
  jourGeneration: 'يوم إنشاء الفواتير',
  duMois: 'من الشهر',
  simuler: 'محاكاة',
  genererMaintenant: 'إنشاء الآن',
  periodeCourante: 'الفترة الحالية',
  simulation: 'محاكاة',
  aucunRun: 'لا توجد عمليات',
  aucunRunDesc: 'ستظهر هنا نتائج المحاكاة أو إنشاء الفواتير.',
  creees: 'تم إنشاؤها',
  ignorees: 'تم تجاهلها',
  erreurs: 'أخطاء',
  resultatSimulation: 'نتيجة المحاكاة',
  resultatGeneration: 'نتيجة الإنشاء',
  facturesCreees: 'الفواتير المنشأة',
  facturesIgnorees: 'الفواتير المتجاهلة',
  montantTotal: 'مجموع المبالغ',
  confirmGenerer: 'إنشاء فواتير الفترة {{period}}؟ لا يمكن التراجع عن هذا الإجراء.',
};
