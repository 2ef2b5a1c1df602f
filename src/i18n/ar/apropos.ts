/*
 * The Arabic description of the app, typed against its French counterpart.
 */
import type { apropos as french } from '../fr/apropos.ts';
import type { Arabic } from '../types.ts';

export const apropos: Arabic<typeof french> = {
  description:
    'تطبيق لتدبير الحضانات ومؤسسات الطفولة المبكرة: التتبع اليومي، والتواصل بين أولياء الأمور والمربين، وتدبير الحضور، وأكثر من ذلك.',
};
