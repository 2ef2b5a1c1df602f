/*
 * Holds what the staff pages need to know about members: whether a role works with groups, how it
 * looks, which groups belong to a member, and how lists are searched, ordered and counted. Each
 * function computes from its arguments and leaves the lists it is given unchanged. Role names are
 * compared in two ways: isClassRole normalizes them first, while the looks and the teacher count
 * need the exact stored name.
 */
import type { fetchStaff, RoleCount } from '@/data/staff';
import type { Answered } from '@/data/result';
import { t } from '@/i18n';
import { groupNameOf } from '@/i18n/names';
import { isDirection, isOffice, isStaff, normalizeRole } from '@/session/roles';
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

export type Member = Answered<typeof fetchStaff>[number];

/** Teachers and whoever else works with groups; a school may add roles of its own. */
export function isClassRole(roleName: string | null | undefined) {
  // Defined by exclusion, so a role that a school has added counts as working with groups as long
  // as it is staff and neither direction nor office.
  const role = normalizeRole(roleName);
  return isStaff(role) && !isDirection(role) && !isOffice(role);
}

type Look = { icon: IconName; color: string };

const LOOKS: Record<string, Look> = {
  Directeur: { icon: 'shield-outline', color: T.red },
  Enseignant: { icon: 'school-outline', color: T.blue },
  Secrétaire: { icon: 'document-text-outline', color: T.orange },
  Comptable: { icon: 'calculator-outline', color: T.green },
};
const OTHER: Look = { icon: 'person-outline', color: T.placeholder };

/**
 * A missing or unlisted role gets the neutral look.
 */
export const roleLook = (roleName: string | undefined) => LOOKS[roleName ?? ''] ?? OTHER;

/** "Lions (PS), Tigres". */
export const classesOf = ({ teacher_assignments }: Pick<Member, 'teacher_assignments'>) =>
  teacher_assignments
    .filter(({ classes }) => classes?.name)
    .map(({ classes: group }) =>
      group.level?.name ? `${groupNameOf(group)} (${group.level.name})` : groupNameOf(group),
    )
    .join(t('journal.listSeparator'));

/** By name alone, and with its accents. */
export function findMembers<M extends Pick<Member, 'first_name' | 'last_name'>>(
  members: readonly M[],
  query: string,
) {
  // An empty query keeps all members. First and last name are joined by one blank, so "salma ber"
  // finds Salma Berrada.
  const wanted = query.trim().toLowerCase();
  return members.filter(({ first_name, last_name }) =>
    `${first_name ?? ''} ${last_name ?? ''}`.toLowerCase().includes(wanted),
  );
}

/** The latest first; in the order of the list where it cannot tell. */
export const newestMembers = (members: readonly Member[], count: number) =>
  [...members]
    .sort((a, b) => {
      // Timestamps of one ISO format sort as text. A missing date becomes an empty string, which
      // is smaller than any other and ends up last; 0 for equal dates leaves them in list order,
      // as the sort is stable.
      const [one, other] = [a.created_at ?? '', b.created_at ?? ''];
      return one === other ? 0 : one < other ? 1 : -1;
    })
    .slice(0, count);

/**
 * `teachers` counts the active ones under the exact name "Enseignant", and is 0 if that role is
 * absent. An empty list gives zeros throughout.
 */
export function headcount(roles: readonly RoleCount[]) {
  const sum = (key: 'actifs' | 'total') => roles.reduce((all, role) => all + role[key], 0);
  return {
    active: sum('actifs'),
    teachers: roles.find(({ role_name }) => role_name === 'Enseignant')?.actifs ?? 0,
    total: sum('total'),
  };
}
