/*
 * Arabic album texts, typed against the French ones; nPhotos spells out zero, one and two, and its
 * base form serves counts without a form of their own.
 */
import type { album as french } from '../fr/album.ts';
import type { Arabic } from '../types.ts';

export const album: Arabic<typeof french> = {
  titre: 'العنوان',
  titreExemple: 'مثال: نزهة في الحديقة، حفل نهاية السنة...',
  visibilite: 'من يشاهده',
  touteEcole: 'كل المدرسة',
  personnel: 'شخصي',
  nPhotos: '{{count}} صورة',
  nPhotos_zero: 'لا صور',
  nPhotos_one: 'صورة واحدة',
  nPhotos_two: 'صورتان',
  nPhotos_few: '{{count}} صور',
  creerAlbum: 'إنشاء ألبوم',
  renommer: 'إعادة تسمية الألبوم',
  compression: 'جاري الضغط {{current}}/{{total}}…',
};
