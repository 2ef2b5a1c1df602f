/*
 * Arabic texts of three introductory slides, each a title with a line below, and of the buttons to
 * go on, start or skip.
 */
import type { onboarding as french } from '../fr/onboarding.ts';
import type { Arabic } from '../types.ts';

export const onboarding: Arabic<typeof french> = {
  slide1Title: 'متابعة كل لحظة',
  slide1Sub: 'اليوميات والقيلولة والوجبات والمزاج: كل شيء بلمسة واحدة',
  slide2Title: 'تواصل أولياء الأمور والمربين',
  slide2Sub: 'إعلانات وصور ورسائل: تواصل دائم',
  slide3Title: 'سهل وبسيط',
  slide3Sub: 'مصمم للحضانات المغربية، بالفرنسية والعربية',
  next: 'التالي',
  start: 'البدء',
  skip: 'تخطي',
};
