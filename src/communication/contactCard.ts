/*
 * Gathers what one user may see about another: the public profile, the classes if that person
 * teaches, and children that link the two. The profile comes first, because the roles of both
 * sides decide which of the two further queries run. Those run side by side, and the teacher's
 * assignments then narrow down the parent's children.
 */
import { HIDDEN_STUDENT_STATUSES } from '@/data/classes';
import { supabase } from '@/data/client';
import { failed, ok, type Result, wrap } from '@/data/result';
import { fetchUsersPublic, type PublicUser } from '@/data/users';
import { fold } from '@/i18n/fold';
import { isParent } from '@/session/roles';

type Child = { id: string; first_name: string; last_name: string; class_name?: string };
export type ContactCard = { person: PublicUser; classes: string[]; children: Child[] };

const isTeacher = (role: string) => role.includes('enseignant');

/**
 * Both the class id and its name are needed: the id matches children to classes, the name is
 * shown.
 */
const assignmentsOf = (teacherId: string) =>
  wrap(
    supabase
      .from('teacher_assignments')
      .select('class_id, class:classes(name)')
      .eq('teacher_id', teacherId),
  );

/**
 * The inner join makes the filter on the family drop the student itself, not just the embedded
 * family. The id settles the order of equal first names.
 */
const childrenOf = (parentId: string) =>
  wrap(
    supabase
      .from('students')
      .select(
        'id, first_name, last_name, class_id, class:classes(name), family:families!inner(parent_user_id)',
      )
      .eq('family.parent_user_id', parentId)
      .not('status', 'in', HIDDEN_STUDENT_STATUSES)
      .order('first_name')
      .order('id'),
  );

/** Who somebody is to the reader: a teacher's classes, and the children whom the two have in common. */
export async function fetchContactCard(
  userId: string,
  reader: { id: string; role_name: string },
): Promise<Result<ContactCard>> {
  const [person] = await fetchUsersPublic([userId]);
  if (!person) return failed('USER_NOT_FOUND');

  const role = fold(person.role_name);
  // The two arrays run in parallel, reader first, so the index pairs each id with its role.
  const parents = [reader.id, userId].filter((_, i) => isParent([reader.role_name, role][i]!));
  // The person shown goes before the reader: between two teachers, the assignments are those of
  // the person.
  const teacherId = isTeacher(role) ? userId : isTeacher(reader.role_name) ? reader.id : null;
  // Children are fetched only when exactly one of the two is a parent; two parents or two
  // colleagues get an empty list.
  const [assignments, children] = await Promise.all([
    teacherId ? assignmentsOf(teacherId) : ok(null),
    parents.length === 1 ? childrenOf(parents[0]!) : ok([]),
  ]);
  if (assignments.error !== null) return assignments;
  if (children.error !== null) return children;

  // Null means that no teacher is involved and lets all the children through, while an empty list
  // means a teacher without classes and lets none through.
  const taught = assignments.data;
  const names = taught?.map((assignment) => assignment.class.name) ?? [];
  return ok({
    person,
    classes: isTeacher(role) ? [...new Set(names)] : [],
    children: children.data
      .filter(({ class_id }) => !taught || taught.some((own) => own.class_id === class_id))
      .map((child) => ({
        id: child.id,
        first_name: child.first_name,
        last_name: child.last_name,
        class_name: child.class?.name,
      })),
  });
}
