/*
 * Works out whom an account may write to, and what a contact's card shows. A parent reaches
 * teachers through the children's classes; staff reach parents through the classes open to them;
 * the direction is added to both. The messaging settings can close either way. A card then narrows
 * a parent's children to those whom reader and contact have in common.
 */
import { fold } from '@/i18n/fold';
import { isParent } from '@/session/roles';

import { fetchAccessibleClasses, fetchTeachersOfClass, HIDDEN_STUDENT_STATUSES } from './classes';
import { supabase } from './client';
import type { Tables } from './database.types';
import type { MessagingConfig } from './messages';
import { allPages, failed, mapped, ok, type Result, wrap } from './result';
import { fetchDirectionPublic, fetchUsersPublic, type PublicUser } from './users';

type Role = 'director' | 'teacher' | 'parent';
type Contact = Pick<Tables<'users'>, 'id' | 'first_name' | 'last_name' | 'avatar_url'> & {
  role: Role;
  /** The classes that link a teacher to the parent, or the first name of a parent's child. */
  subtitle?: string;
};
export type ContactSection = { key: Role; contacts: Contact[] };

/**
 * Copies only the named fields, so extra columns of a row do not travel along. Without a subtitle
 * the key is absent altogether.
 */
const contactOf = (
  { id, first_name, last_name, avatar_url }: Omit<Contact, 'role' | 'subtitle'>,
  role: Role,
  subtitle?: string,
): Contact => ({
  id,
  first_name,
  last_name,
  avatar_url: avatar_url ?? null,
  role,
  ...(subtitle && { subtitle }),
});

/** Whom somebody may start a conversation with. */
export async function fetchMessagingContacts(
  schoolId: string,
  userId: string,
  roleName: string,
  config: MessagingConfig,
): Promise<Result<ContactSection[]>> {
  const role = roleName.toLowerCase();
  // Parents get teachers and everyone else gets parents. Closing the way between parents and
  // teachers stops other staff too, but not a role whose name contains 'direct'.
  const others = async (): Promise<Result<Contact[]>> => {
    if (isParent(role)) return config.parentToTeacher ? teachersOf(userId) : ok([]);
    return config.parentToTeacher || role.includes('direct')
      ? parentsFor(schoolId, userId)
      : ok([]);
  };
  // The direction comes as a plain list, the others as a Result, so only the second can fail the
  // whole answer.
  const [direction, rest] = await Promise.all([
    isParent(role) && !config.parentToDirector ? [] : fetchDirectionPublic(),
    others(),
  ]);
  // At most one person stands for the direction, the first in the list.
  const directors = direction.slice(0, 1).map((director) => contactOf(director, 'director'));
  // The reader is taken out before empty sections are dropped, so a director who finds nobody else
  // under that heading does not see the heading either.
  return mapped(Promise.resolve(rest), (people) =>
    [
      { key: 'director' as const, contacts: directors },
      { key: isParent(role) ? ('teacher' as const) : ('parent' as const), contacts: people },
    ]
      .map(({ key, contacts }) => ({ key, contacts: contacts.filter(({ id }) => id !== userId) }))
      .filter(({ contacts }) => contacts.length > 0),
  );
}

/** The teachers of a parent's children, each once with the classes that they share. */
async function teachersOf(parentId: string): Promise<Result<Contact[]>> {
  const children = await wrap(
    supabase
      .from('students')
      .select('class:classes!inner(id, name), family:families!inner(parent_user_id)')
      .eq('family.parent_user_id', parentId)
      .not('status', 'in', HIDDEN_STUDENT_STATUSES)
      .order('first_name')
      .order('id'),
  );
  if (children.error !== null) return children;
  // Siblings in one class leave a single entry, so its teachers are asked for once.
  const classes = new Map(children.data.map(({ class: own }) => [own.id, own.name]));
  const teachers = await Promise.all([...classes.keys()].map(fetchTeachersOfClass));

  // Keyed by person, since one teacher may have several of the classes: one met in "PS A" and then
  // in "MS B" becomes a single contact with the subtitle "PS A, MS B".
  const contacts = new Map<string, Contact>();
  // A Map gives its keys and values in the same order, so position i here is the class whose
  // teachers were fetched at position i.
  for (const [i, className] of [...classes.values()].entries()) {
    const { data, error } = teachers[i]!;
    // One class that cannot be read fails the whole list rather than leaving teachers out
    // unnoticed.
    if (error !== null) return failed(error);
    for (const teacher of data) {
      const known = contacts.get(teacher.id);
      if (!known) contacts.set(teacher.id, contactOf(teacher, 'teacher', className));
      else if (known.subtitle && !known.subtitle.includes(className)) {
        known.subtitle += `, ${className}`;
      }
    }
  }
  return ok([...contacts.values()]);
}

/** The parent accounts of the children in the classes that a member of the staff may see. */
async function parentsFor(schoolId: string, userId: string): Promise<Result<Contact[]>> {
  const classes = await fetchAccessibleClasses(schoolId, userId);
  if (classes.error !== null) return classes;
  // Sorting by first name alone could let children of the same name change places between pages;
  // the id settles the order, so none is skipped or repeated.
  const children = allPages((from, to) =>
    supabase
      .from('students')
      .select(
        `first_name, family:families!inner(
           parent:users!families_parent_user_id_fkey!inner(id, first_name, last_name, avatar_url))`,
        { count: 'exact' },
      )
      .in(
        'class_id',
        classes.data.map(({ id }) => id),
      )
      .not('status', 'in', HIDDEN_STUDENT_STATUSES)
      .order('first_name')
      .order('id')
      .range(from, to),
  );
  return mapped(children, (rows) => {
    const contacts = new Map<string, Contact>();
    for (const { first_name, family } of rows) {
      // The rows come sorted by first name, so a parent of several children is shown with the
      // first of them in that order.
      if (contacts.has(family.parent.id)) continue;
      contacts.set(family.parent.id, contactOf(family.parent, 'parent', first_name));
    }
    return [...contacts.values()];
  });
}

type Child = { id: string; first_name: string; last_name: string; class_name?: string };
export type ContactCard = { person: PublicUser; classes: string[]; children: Child[] };

const isTeacher = (role: string) => role.includes('enseignant');

/**
 * The class ids decide which children are shared; the names are for display.
 */
const assignmentsOf = (teacherId: string) =>
  wrap(
    supabase
      .from('teacher_assignments')
      .select('class_id, class:classes(name)')
      .eq('teacher_id', teacherId),
  );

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
  // An unknown id gives an empty list, and so no person.
  const [person] = await fetchUsersPublic([userId]);
  if (!person) return failed('USER_NOT_FOUND');

  const role = fold(person.role_name);
  // Pairs each id with its role by position, the reader first, and keeps the parents. A teacher
  // reading a parent's card leaves the parent's id alone in the list.
  const parents = [reader.id, userId].filter((_, i) => isParent([reader.role_name, role][i]!));
  // The person on the card comes first; the reader counts as the teacher only when that person is
  // not one. Null means that no teacher is involved.
  const teacherId = isTeacher(role) ? userId : isTeacher(reader.role_name) ? reader.id : null;
  // Children are looked up only when exactly one of the two is a parent. Two parents, or two
  // members of staff, get an empty list.
  const [assignments, children] = await Promise.all([
    teacherId ? assignmentsOf(teacherId) : ok(null),
    parents.length === 1 ? childrenOf(parents[0]!) : ok([]),
  ]);
  if (assignments.error !== null) return assignments;
  if (children.error !== null) return children;

  // Null without a teacher, and then no child is filtered out: a parent and a director have all of
  // that parent's children in common. With a teacher, only children in that teacher's classes
  // remain.
  const taught = assignments.data;
  const names = taught?.map((assignment) => assignment.class.name) ?? [];
  // The names may be those of the reader's own classes, so they are shown only when the person on
  // the card is the teacher. The set removes a class that was assigned more than once.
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
