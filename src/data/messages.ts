import { isParent } from '@/session/roles';

import { fetchAccessibleClasses, fetchTeachersOfClass, HIDDEN_STUDENT_STATUSES } from './classes';
import { supabase } from './client';
import type { Tables, TablesInsert } from './database.types';
import { allPages, done, failed, mapped, ok, type Result, wrap } from './result';
import { readConfig, updateConfig } from './schoolConfig';
import { fetchDirectionPublic } from './users';

/** Whom parents may write to first. */
export type MessagingConfig = { parentToDirector: boolean; parentToTeacher: boolean };

type Role = 'director' | 'teacher' | 'parent';
type Contact = Pick<Tables<'users'>, 'id' | 'first_name' | 'last_name' | 'avatar_url'> & {
  role: Role;
  /** The classes that link a teacher to the parent, or the first name of a parent's child. */
  subtitle?: string;
};
export type ContactSection = { key: Role; contacts: Contact[] };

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
  const others = async (): Promise<Result<Contact[]>> => {
    if (isParent(role)) return config.parentToTeacher ? teachersOf(userId) : ok([]);
    return config.parentToTeacher || role.includes('direct')
      ? parentsFor(schoolId, userId)
      : ok([]);
  };
  const [direction, rest] = await Promise.all([
    isParent(role) && !config.parentToDirector ? [] : fetchDirectionPublic(),
    others(),
  ]);
  const directors = direction.slice(0, 1).map((director) => contactOf(director, 'director'));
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
  const classes = new Map(children.data.map(({ class: own }) => [own.id, own.name]));
  const teachers = await Promise.all([...classes.keys()].map(fetchTeachersOfClass));

  const contacts = new Map<string, Contact>();
  for (const [i, className] of [...classes.values()].entries()) {
    const { data, error } = teachers[i]!;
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
      if (contacts.has(family.parent.id)) continue;
      contacts.set(family.parent.id, contactOf(family.parent, 'parent', first_name));
    }
    return [...contacts.values()];
  });
}

export const fetchMessagingConfig = (schoolId: string): Promise<Result<MessagingConfig>> =>
  mapped(readConfig(schoolId, ['msg_parent_to_director', 'msg_parent_to_teacher']), (config) => ({
    parentToDirector: config?.msg_parent_to_director ?? true,
    parentToTeacher: config?.msg_parent_to_teacher ?? true,
  }));

export const updateMessagingConfig = (schoolId: string, config: MessagingConfig) =>
  updateConfig(schoolId, {
    msg_parent_to_director: config.parentToDirector,
    msg_parent_to_teacher: config.parentToTeacher,
  });

export const isChatEnabled = async (schoolId: string) =>
  (await readConfig(schoolId, ['msg_parent_to_director'])).data?.msg_parent_to_director ?? false;

const messages = (schoolId: string) =>
  supabase
    .from('private_messages')
    .select(
      `*, sender:users!private_messages_sender_id_fkey(first_name, last_name),
       recipient:users!private_messages_recipient_id_fkey(first_name, last_name)`,
    )
    .eq('school_id', schoolId);

export const fetchConversation = (schoolId: string, userA: string, userB: string) =>
  wrap(
    messages(schoolId)
      .in('sender_id', [userA, userB])
      .in('recipient_id', [userA, userB])
      .order('created_at'),
  );

export const fetchConversationList = (schoolId: string, userId: string) =>
  wrap(
    messages(schoolId)
      .or(`sender_id.eq."${userId}",recipient_id.eq."${userId}"`)
      .order('created_at', { ascending: false }),
  );

export const sendPrivateMessage = (message: TablesInsert<'private_messages'>) =>
  wrap(supabase.from('private_messages').insert(message).select().single());

/** Of the caller's own, those from one person. */
export const markMessagesRead = (_schoolId: string, senderId: string, _recipientId: string) =>
  done(supabase.rpc('rpc_mark_messages_read', { p_other_user_id: senderId }));
