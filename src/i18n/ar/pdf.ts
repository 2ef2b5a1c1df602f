/*
 * Arabic words for an invoice document: payment states, amounts, dates and means of payment.
 */
import type { pdf as french } from '../fr/pdf.ts';
import type { Arabic } from '../types.ts';

/**
 * `paye` is the state of an invoice, while `payeLabel` names the amount already paid. `generePar`
 * needs `{{schoolName}}` from its caller.
 */
export const pdf: Arabic<typeof french> = {
  paye: 'تم الأداء',
  enRetard: 'متأخرة',
  partiel: 'أداء جزئي',
  annule: 'ملغاة',
  enAttente: 'في الانتظار',
  description: 'البيان',
  montant: 'المبلغ',
  reduction: 'التخفيض',
  paiementsRecus: 'الأداءات المستلمة',
  payeLabel: 'المؤدى',
  resteAPayer: 'الباقي أداؤه',
  periode: 'الفترة',
  emisseLe: 'صدرت في',
  echeance: 'أجل الأداء',
  famille: 'العائلة',
  enfant: 'الطفل',
  ref: 'المرجع',
  generePar: 'صادرة عن {{schoolName}}',
  especes: 'نقدًا',
  cheque: 'شيك',
  virement: 'تحويل بنكي',
  versement: 'إيداع بنكي',
};
