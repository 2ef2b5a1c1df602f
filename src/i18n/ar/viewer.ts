/*
 * Arabic texts for saving or sharing a photo, including refused access and a failed save.
 */
import type { viewer as french } from '../fr/viewer.ts';
import type { Arabic } from '../types.ts';

export const viewer: Arabic<typeof french> = {
  enregistrer: 'حفظ',
  partager: 'مشاركة',
  enregistree: 'تم الحفظ في معرض الصور',
  permission: 'للحفظ، يجب السماح بالوصول إلى الصور من إعدادات الهاتف.',
  erreur: 'تعذّر حفظ الصورة. يرجى إعادة المحاولة.',
};
