import type { album as french } from '../fr/album.ts';
import type { Arabic } from '../types.ts';

export const album: Arabic<typeof french> = {
  titre: 'العنوان',
  titreExemple: 'مثال: نزهة في الحديقة، حفل نهاية السنة...',
  visibilite: 'من يشاهده',
  touteEcole: 'كل المدرسة',
  personnel: 'شخصي',
  creerAlbum: 'إنشاء ألبوم',
  renommer: 'إعادة تسمية الألبوم',
  compression: 'جاري الضغط {{current}}/{{total}}…',
};
