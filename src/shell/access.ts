import { isDirection, isParent } from '@/session/roles';

import { SCREENS } from './screens';

const screensFor = (whom: string) =>
  Object.keys(SCREENS).filter((screen) => SCREENS[screen]!.for === whom);

export const DIRECTION_ONLY_SCREENS = screensFor('direction');
export const STAFF_ONLY_SCREENS = screensFor('staff');
export const PARENT_ONLY_SCREENS = screensFor('parents');

/** Keeps people from screens that are not for them; what they may read, the backend decides. */
export function mayOpen(role: string, screen: string): boolean {
  if (role === '') return true;
  if (DIRECTION_ONLY_SCREENS.includes(screen)) return isDirection(role);
  if (STAFF_ONLY_SCREENS.includes(screen)) return !isParent(role);
  return !PARENT_ONLY_SCREENS.includes(screen) || isParent(role);
}
