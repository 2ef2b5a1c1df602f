/*
 * Handles private messages between people of a school: settings, reading, sending, read marks and
 * live changes. Conversations are read from the table, while inbox and school overview come from
 * procedures whose rows are cast to their types. Paged reads continue from a `Last`, the
 * `created_at` and `id` of the last row shown. A sender that may repeat a request passes the row's
 * id along, so that each try means the same message. New and changed rows arrive through
 * `followRows`, and each subscription must be ended by its caller.
 */
import { newId } from '@/device/newId';

import { supabase } from './client';
import type { ConversationPair, InboxEntry } from './conversations';
import type { Tables, TablesInsert } from './database.types';
import { insertOnce } from './once';
import { beyond, type Last } from './pages';
import { allPages, counted, done, failed, mapped, type Result, wrap } from './result';
import { followRows } from './rowChanges';
import { readConfig, updateConfig } from './schoolConfig';

/** Whom parents may write to first. */
export type MessagingConfig = { parentToDirector: boolean; parentToTeacher: boolean };

type Switches = Pick<Tables<'school_config'>, 'msg_parent_to_director' | 'msg_parent_to_teacher'>;

/**
 * A missing row or a null switch counts as allowed. `??` leaves a stored false alone, where `||`
 * would turn it into true.
 */
export const messagingConfigOf = (switches?: Switches | null): MessagingConfig => ({
  parentToDirector: switches?.msg_parent_to_director ?? true,
  parentToTeacher: switches?.msg_parent_to_teacher ?? true,
});

export const fetchMessagingConfig = (schoolId: string): Promise<Result<MessagingConfig>> =>
  mapped(
    readConfig(schoolId, ['msg_parent_to_director', 'msg_parent_to_teacher']),
    messagingConfigOf,
  );

/**
 * Both switches are written each time, so a caller that changes one must pass the current value of
 * the other.
 */
export const updateMessagingConfig = (schoolId: string, config: MessagingConfig) =>
  updateConfig(schoolId, {
    msg_parent_to_director: config.parentToDirector,
    msg_parent_to_teacher: config.parentToTeacher,
  });

/**
 * A failed read, a missing row and a null switch all answer false here, while `messagingConfigOf`
 * takes a missing switch as true.
 */
export const isChatEnabled = async (schoolId: string) =>
  (await readConfig(schoolId, ['msg_parent_to_director'])).data?.msg_parent_to_director ?? false;

export type PrivateMessage = Tables<'private_messages'>;

/** What two people of the school wrote to each other, oldest first. */
export const fetchConversation = (schoolId: string, meId: string, otherId: string) =>
  allPages((from, to) =>
    supabase
      .from('private_messages')
      .select('*', { count: 'exact' })
      .eq('school_id', schoolId)
      .in('sender_id', [meId, otherId])
      .in('recipient_id', [meId, otherId])
      .order('created_at')
      .order('id')
      .range(from, to),
  );

/** The same for the direction, which reads everybody's. */
export const fetchPairConversation = fetchConversation;

/** The newest of what two people wrote to each other, or what came before the last one shown. */
export function fetchMessagePage(
  schoolId: string,
  people: readonly [string, string],
  limit: number,
  last?: Last,
) {
  // The two `in` filters cover both directions at once, so the order of `people` does not matter.
  const rows = supabase
    .from('private_messages')
    .select()
    .eq('school_id', schoolId)
    .in('sender_id', people)
    .in('recipient_id', people)
    .order('created_at', { ascending: false })
    .order('id', { ascending: false })
    .limit(limit);
  // `lt` belongs to the descending order by `created_at` and `id` above: turning round one without
  // the other would page the wrong way. The `or` narrows the other filters and does not replace
  // them.
  return wrap(last ? rows.or(beyond('lt', last)) : rows);
}

/**
 * Selected twice for a message, once for each side. The query names the foreign key each time,
 * because both sides point to `users` and PostgREST refuses an embed that fits two relations.
 */
const PERSON = 'first_name, last_name, avatar_url, roles(name)';

/** All that somebody sent or received, newest first. */
export const fetchConversationList = (schoolId: string, userId: string) =>
  allPages((from, to) =>
    supabase
      .from('private_messages')
      .select(
        `*, sender:users!private_messages_sender_id_fkey(${PERSON}),
         recipient:users!private_messages_recipient_id_fkey(${PERSON})`,
        { count: 'exact' },
      )
      .eq('school_id', schoolId)
      .or(`sender_id.eq."${userId}",recipient_id.eq."${userId}"`)
      .order('created_at', { ascending: false })
      .order('id')
      .range(from, to),
  );

type Wanted = { query?: string; limit?: number; last?: Last };

/**
 * Without `last` both values are undefined and drop out of the JSON body, so the procedure's own
 * defaults give the first page.
 */
const behind = (last?: Last) => ({ p_before: last?.created_at, p_before_id: last?.id });

/** One entry for everybody with whom the caller wrote, the newest first. */
export const fetchInbox = (
  schoolId: string,
  meId: string,
  { query = '', limit, last }: Wanted = {},
) =>
  mapped(
    wrap(
      supabase.rpc('get_inbox', {
        p_school_id: schoolId,
        p_user_id: meId,
        p_query: query.trim(),
        p_limit: limit,
        ...behind(last),
      }),
    ),
    (entries) => entries as InboxEntry[],
  );

/** What somebody received and has not read. */
export const countUnreadMessages = (userId: string) =>
  counted(
    supabase
      .from('private_messages')
      .select('id', { count: 'exact', head: true })
      .eq('recipient_id', userId)
      .eq('is_read', false)
      .is('deleted_at', null),
  );

/** Everybody's conversations, as far as the school's newest messages tell. */
export const fetchSchoolConversations = (
  schoolId: string,
  { query = '', unread = false, limit, last }: Wanted & { unread?: boolean } = {},
) =>
  mapped(
    wrap(
      supabase.rpc('get_school_conversations', {
        p_school_id: schoolId,
        p_query: query.trim(),
        p_unread: unread,
        p_limit: limit,
        ...behind(last),
      }),
    ),
    (pairs) => pairs as ConversationPair[],
  );

/** How many there are, and how many with something unread. */
export const countSchoolConversations = (schoolId: string) =>
  wrap(supabase.rpc('count_school_conversations', { p_school_id: schoolId }).single());

export const sendPrivateMessage = (message: TablesInsert<'private_messages'>) =>
  insertOnce('private_messages', message);

type NewMessage = {
  /**
   * The same for each try of one message; `keepIds` provides such ids.
   */
  id?: string;
  schoolId: string;
  senderId: string;
  recipientId: string;
  /**
   * `sendMessage` stores it as given, while `directorSendAs` trims it first.
   */
  body: string;
  /** Paths in the gallery. */
  attachmentUrls?: string[];
  /**
   * The id of the message that is answered; null is stored when there is none.
   */
  replyToId?: string;
};

export const sendMessage = (message: NewMessage) =>
  sendPrivateMessage({
    id: message.id,
    school_id: message.schoolId,
    sender_id: message.senderId,
    recipient_id: message.recipientId,
    body: message.body,
    attachment_urls: message.attachmentUrls ?? null,
    reply_to_id: message.replyToId ?? null,
    is_read: false,
  });

/** All that this person wrote to the caller. */
export const markRead = (otherUserId: string) =>
  done(supabase.rpc('rpc_mark_messages_read', { p_other_user_id: otherUserId }));

/**
 * The reader is whoever calls, so the sender alone is passed on.
 */
export const markMessagesRead = (_schoolId: string, senderId: string, _recipientId: string) =>
  markRead(senderId);

export const deleteMessage = (messageId: string) =>
  done(supabase.rpc('rpc_delete_private_message', { p_message_id: messageId }));

/** The direction writes in a colleague's name. */
export const directorSendAs = ({
  id,
  senderId,
  recipientId,
  body,
  attachmentUrls,
}: Omit<NewMessage, 'schoolId' | 'replyToId'>): Promise<Result<true>> =>
  mapped(
    done(
      supabase.rpc('rpc_director_send_message', {
        p_id: id,
        p_sender_id: senderId,
        p_recipient_id: recipientId,
        p_body: body.trim(),
        ...(attachmentUrls?.length && { p_attachments: attachmentUrls }),
      }),
    ),
    () => true,
  );

type Intervention = {
  schoolId: string;
  directorId: string;
  recipientIds: string[];
  body: string;
  /**
   * Gives the row's id for a recipient. A caller that may repeat the request should answer the
   * same id for the same recipient, since the default makes new ones at each call.
   */
  idOf?: (recipientId: string) => string;
};

/** The direction writes the same to several people. */
export async function directorSendIntervention({ idOf = newId, ...message }: Intervention) {
  // Refused before any request, so a success always stands for at least one message.
  if (message.recipientIds.length === 0) return failed('Aucun destinataire');
  // Each recipient gets a row of their own, so each copy is read and answered separately.
  const rows = message.recipientIds.map((recipient_id) => ({
    id: idOf(recipient_id),
    school_id: message.schoolId,
    sender_id: message.directorId,
    recipient_id,
    body: message.body,
    is_read: false,
  }));
  // All rows go in one insert, which stores all of them or none: three recipients answer a count
  // of 3, not 2 after a partial failure.
  return mapped(done(supabase.from('private_messages').insert(rows)), () => ({
    count: rows.length,
  }));
}

type OnMessage = (message: PrivateMessage) => void;

/** `onGap` tells that the connection was lost for a while, and messages with it. */
export const subscribeToIncomingMessages = (
  meId: string,
  onMessage: OnMessage,
  onGap?: () => void,
) =>
  followRows<PrivateMessage>(
    `private_messages:recipient=${meId}`,
    { event: 'INSERT', table: 'private_messages', filter: `recipient_id=eq.${meId}` },
    { onRow: onMessage, onGap },
  );

/** Read marks and deletions on either side of one conversation. */
export function subscribeToConversationUpdates(meId: string, otherId: string, onUpdate: OnMessage) {
  // A subscription filters by one column, the caller's side; the other person is checked on each
  // row that arrives. With A as the caller and B as the other, `sent` receives the updates to
  // everything A sent and passes on those whose recipient is B.
  const sides = [
    { name: 'sent', mine: 'sender_id', theirs: 'recipient_id' },
    { name: 'recv', mine: 'recipient_id', theirs: 'sender_id' },
  ] as const;
  // The name holds the side and both people, so the two sides, or two open conversations, do not
  // end up on one channel.
  const subscriptions = sides.map(({ name, mine, theirs }) =>
    followRows<PrivateMessage>(
      `private_messages:upd:${name}=${meId}-${otherId}`,
      { event: 'UPDATE', table: 'private_messages', filter: `${mine}=eq.${meId}` },
      { onRow: (message) => message[theirs] === otherId && onUpdate(message) },
    ),
  );
  // One handle ends both sides; a caller never sees them separately.
  return { unsubscribe: () => subscriptions.forEach((each) => each.unsubscribe()) };
}
