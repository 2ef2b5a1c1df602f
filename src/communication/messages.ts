/*
 * Reads, sends and follows private messages in the Supabase table. Lists are fetched page by page
 * and, for the overviews, grouped into conversations by inboxOf or pairsOf. Reading marks,
 * deletions and writing in a colleague's name go through database functions, while ordinary
 * messages are inserted directly. Two subscriptions report new rows and later changes to the
 * caller, who has to end them.
 */
import { supabase } from '@/data/client';
import type { Tables } from '@/data/database.types';
import { allPages, done, failed, mapped, ok, type Result, wrap } from '@/data/result';

import { inboxOf, pairsOf } from './conversations';
import { followRows } from './rowChanges';

export type PrivateMessage = Tables<'private_messages'>;

/**
 * Builds a new query on each call, so filters of one request do not leak into another.
 */
const table = () => supabase.from('private_messages');

/** What two people of the school wrote to each other, oldest first. */
export const fetchConversation = (schoolId: string, meId: string, otherId: string) =>
  allPages((from, to) =>
    table()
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

/**
 * Shared by sender and recipient, so that both sides of a message come with the same columns.
 */
const PERSON = 'first_name, last_name, avatar_url, roles(name)';

/**
 * Two foreign keys lead from a message to users, so each embedding has to name its own; the table
 * name alone would be ambiguous. Newest first matters to the school overview, which stops at a
 * limit, and the id keeps pages stable when two messages have the same time.
 */
const withPeople = (schoolId: string) =>
  table()
    .select(
      `sender_id, recipient_id, body, attachment_urls, is_read, deleted_at, created_at,
       sender:users!private_messages_sender_id_fkey(${PERSON}),
       recipient:users!private_messages_recipient_id_fkey(${PERSON})`,
      { count: 'exact' },
    )
    .eq('school_id', schoolId)
    .order('created_at', { ascending: false })
    .order('id');

/**
 * Takes messages in which this person stands on either side, written as well as received.
 */
export const fetchInbox = (schoolId: string, meId: string) =>
  mapped(
    allPages((from, to) =>
      withPeople(schoolId).or(`sender_id.eq."${meId}",recipient_id.eq."${meId}"`).range(from, to),
    ),
    (messages) => inboxOf(messages, meId),
  );

const SCHOOL_LIMIT = 2000;

/** Everybody's conversations, as far as the school's newest messages tell. */
export const fetchSchoolConversations = (schoolId: string) =>
  mapped(
    allPages(async (from, to) => {
      const page = await withPeople(schoolId).range(from, to);
      // Reports at most the limit as the total, so that paging ends there: with 5000 messages the
      // count becomes 2000, with 300 it stays 300. A missing count becomes 0.
      return { ...page, count: Math.min(page.count ?? 0, SCHOOL_LIMIT) };
    }),
    pairsOf,
  );

type NewMessage = {
  schoolId: string;
  senderId: string;
  recipientId: string;
  /**
   * Stored as given by sendMessage and the intervention; only directorSendAs trims it.
   */
  body: string;
  /** Paths in the gallery. */
  attachmentUrls?: string[];
  /**
   * Left out for a message that answers none; it is then stored as null.
   */
  replyToId?: string;
};

/**
 * Answers with the inserted row, so the caller gets the values that the database filled in, such
 * as the id and the creation time.
 */
export const sendMessage = (message: NewMessage) =>
  wrap(
    table()
      .insert({
        school_id: message.schoolId,
        sender_id: message.senderId,
        recipient_id: message.recipientId,
        body: message.body,
        attachment_urls: message.attachmentUrls ?? null,
        reply_to_id: message.replyToId ?? null,
        is_read: false,
      })
      .select()
      .single(),
  );

/** All that this person wrote to the caller. */
export const markRead = (otherUserId: string) =>
  done(supabase.rpc('rpc_mark_messages_read', { p_other_user_id: otherUserId }));

/**
 * Goes through a database function instead of deleting from the table. Rows carry a `deleted_at`,
 * which the overviews select along with the body.
 */
export const deleteMessage = (messageId: string) =>
  done(supabase.rpc('rpc_delete_private_message', { p_message_id: messageId }));

/** The direction writes in a colleague's name. */
export const directorSendAs = ({
  senderId,
  recipientId,
  body,
  attachmentUrls,
}: Omit<NewMessage, 'schoolId' | 'replyToId'>): Promise<Result<true>> =>
  mapped(
    done(
      supabase.rpc('rpc_director_send_message', {
        p_sender_id: senderId,
        p_recipient_id: recipientId,
        p_body: body.trim(),
        ...(attachmentUrls?.length && { p_attachments: attachmentUrls }),
      }),
    ),
    () => true,
  );

type Intervention = { schoolId: string; directorId: string; recipientIds: string[]; body: string };

/** The direction writes the same to several people. */
export async function directorSendIntervention(message: Intervention) {
  // Stops before the database is asked, so an empty choice is reported as a failure and not as a
  // success with a count of 0.
  if (message.recipientIds.length === 0) return failed('Aucun destinataire');
  // One separate message per recipient. Ids are not compared, so one that is listed twice gets two
  // rows.
  const rows = message.recipientIds.map((recipient_id) => ({
    school_id: message.schoolId,
    sender_id: message.directorId,
    recipient_id,
    body: message.body,
    is_read: false,
  }));
  // A single insert for all rows: either every recipient gets the message or none does. The count
  // comes from the returned ids, so three recipients give 3.
  const sent = await wrap(table().insert(rows).select('id'));
  return sent.error === null ? ok({ count: sent.data.length }) : sent;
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
  const sides = [
    { name: 'sent', mine: 'sender_id', theirs: 'recipient_id' },
    { name: 'recv', mine: 'recipient_id', theirs: 'sender_id' },
  ] as const;
  // The filter lets through updates from all of my conversations on that side; the comparison with
  // `otherId` keeps those of this one.
  const subscriptions = sides.map(({ name, mine, theirs }) =>
    followRows<PrivateMessage>(
      `private_messages:upd:${name}=${meId}-${otherId}`,
      { event: 'UPDATE', table: 'private_messages', filter: `${mine}=eq.${meId}` },
      { onRow: (message) => message[theirs] === otherId && onUpdate(message) },
    ),
  );
  // Both directions end together, so the caller holds a single handle.
  return { unsubscribe: () => subscriptions.forEach((each) => each.unsubscribe()) };
}
