/*
 * Arabic invoice texts, typed against the French ones: durations, periods, sorting choices, and
 * the notice that some chosen months were already billed.
 */
import type { facture as french } from '../fr/facture.ts';
import type { Arabic } from '../types.ts';

export const facture: Arabic<typeof french> = {
  monthConflict: 'سبقت فوترة بعض الشهور المختارة',
  duree: 'المدة',
  telechargerPDF: 'تنزيل PDF',
  semestriel: 'نصف سنوي',
  custom: 'مخصص',
  ceMois: 'هذا الشهر',
  moisDernier: 'الشهر الماضي',
  troisMois: '3 أشهر',
  recent: 'الأحدث',
  urgence: 'الاستعجال',
  montant: 'المبلغ',
  recouvrement: 'التحصيل',
  voirFacture: 'عرض الفاتورة',
};
