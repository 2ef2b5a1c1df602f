/*
 * Arabic hints for empty form fields. The phone pattern, email samples, blood group and insurer
 * abbreviations stay in Latin script, the same as in French.
 */
import type { placeholder as french } from '../fr/placeholder.ts';
import type { Arabic } from '../types.ts';

export const placeholder: Arabic<typeof french> = {
  nomPere: 'الاسم الكامل للأب',
  nomMere: 'الاسم الكامل للأم',
  telephone: '06 XX XX XX XX',
  email: 'prenom.nom@exemple.com',
  adresse: 'العنوان الكامل',
  ville: 'المدينة',
  allergies: 'الفول السوداني، الحليب...',
  groupeSanguin: 'A+',
  assurance: 'CNSS, CNOPS...',
  numAdherent: 'رقم الانخراط',
  parentEmail: 'parent@exemple.com',
};
