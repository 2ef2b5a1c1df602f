/*
 * Arabic texts for handling payments that parents declare: viewing the proof, confirming or
 * refusing, and naming the payment method. They are typed against the French ones.
 */
import type { facturation as french } from '../fr/facturation.ts';
import type { Arabic } from '../types.ts';

export const facturation: Arabic<typeof french> = {
  declarations: 'أداءات للتأكيد',
  aucuneDeclaration: 'لا توجد تصريحات',
  aucuneDeclarationDesc: 'ستظهر هنا الأداءات التي يصرح بها أولياء الأمور.',
  justificatif: 'وثيقة الإثبات',
  voirJustificatif: 'عرض وثيقة الإثبات',
  refuser: 'رفض',
  refuserPaiement: 'رفض الأداء',
  refuserPaiementMsg: 'تأكيد رفض هذا الأداء؟',
  paiementConfirme: 'تم تأكيد الأداء',
  paiementRefuse: 'تم رفض الأداء',
  prixOccasionnels: 'الأثمان بدون اشتراك',
  especes: 'نقدًا',
  cheque: 'شيك',
  virement: 'تحويل بنكي',
};
