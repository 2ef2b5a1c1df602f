/*
 * Arabic labels for a parent's menu, with a line for a parent who has no enrolled child yet.
 */
import type { parentMenu as french } from '../fr/parentMenu.ts';
import type { Arabic } from '../types.ts';

export const parentMenu: Arabic<typeof french> = {
  menu: 'القائمة',
  voirMonProfil: 'عرض ملفي',
  raccourcis: 'اختصارات',
  ecole: 'المدرسة',
  mesEnfants: 'أطفالي',
  aucunEnfant: 'لا يوجد طفل مسجل حاليًا',
};
