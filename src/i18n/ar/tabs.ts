/*
 * Arabic names for the app's tabs, keyed as in the French twin.
 */
import type { tabs as french } from '../fr/tabs.ts';
import type { Arabic } from '../types.ts';

export const tabs: Arabic<typeof french> = {
  home: 'الرئيسية',
  pointage: 'الحضور',
  journal: 'اليوميات',
  annonces: 'الإعلانات',
  profil: 'حسابي',
  enfants: 'الأطفال',
};
