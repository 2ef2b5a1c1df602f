import { fold } from '@/i18n/fold';

export { isDirection, isOffice } from '../../supabase/functions/_shared/roles.ts';

/** Role names reach the app as written for people and are compared folded. */
export const normalizeRole = fold;

export const isParent = (role: string) => role === 'parent';
export const isStaff = (role: string) => role !== '' && !isParent(role);

const KINDS = [
  ['direction', ['direct']],
  ['secretary', ['secretaire']],
  ['accountant', ['comptable']],
  ['teacher', ['teacher', 'enseign', 'prof', 'educ']],
  ['parent', ['parent']],
] as const;

/** What a role does, however the school spells it. Not a right. */
export function kindOf(role: string | null | undefined) {
  const name = fold(role);
  return KINDS.find(([, parts]) => parts.some((part) => name.includes(part)))?.[0] ?? 'other';
}

/**
 * To parents, direction and office speak as the school itself: their announcements and messages
 * carry its name. Not a right.
 */
export function isDirectionRoleName(name: string | null | undefined): boolean {
  const role = fold(name);
  return (
    ['direct', 'secretaire', 'comptable'].some((part) => role.includes(part)) ||
    Boolean(name?.includes('مدير'))
  );
}
