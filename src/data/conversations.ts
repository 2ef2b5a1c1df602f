import type { Tables } from '@/data/database.types';
import { kindOf } from '@/session/roles';

type Person = {
  first_name: string | null;
  last_name: string | null;
  avatar_url: string | null;
  roles: { name: string } | null;
} | null;

/** A message with the two people between whom it went. */
export type AddressedMessage = Pick<
  Tables<'private_messages'>,
  | 'sender_id'
  | 'recipient_id'
  | 'body'
  | 'attachment_urls'
  | 'is_read'
  | 'deleted_at'
  | 'created_at'
> & { sender: Person; recipient: Person };

type Newest = {
  /** Empty unless the newest message is a text. */
  last_message: string;
  last_message_kind: 'text' | 'attachment' | 'deleted';
  last_message_at: string;
  last_sender_id: string;
};

type Member = {
  id: string;
  first_name: string;
  last_name: string;
  avatar_url: string | null;
  /** As the school wrote it. */
  role_name: string | null;
};

/** What a person has exchanged with one other person. */
export type InboxEntry = Omit<Member, 'id'> & Newest & { user_id: string; unread_count: number };

/** What two people of the school have exchanged. */
export type ConversationPair = Newest & {
  pair_id: string;
  user_a: Member;
  user_b: Member;
  total_messages: number;
  has_unread: boolean;
};

const isUnread = (message: AddressedMessage) => !message.is_read && !message.deleted_at;

function newestOf(message: AddressedMessage): Newest {
  const kind = message.deleted_at
    ? 'deleted'
    : !message.body && message.attachment_urls?.length
      ? 'attachment'
      : 'text';
  return {
    last_message: kind === 'text' ? message.body : '',
    last_message_kind: kind,
    last_message_at: message.created_at,
    last_sender_id: message.sender_id,
  };
}

const about = (person: Person) => ({
  first_name: person?.first_name ?? '',
  last_name: person?.last_name ?? '',
  avatar_url: person?.avatar_url ?? null,
  role_name: person?.roles?.name ?? null,
});

/** One entry for every person with whom somebody wrote; messages and entries newest first. */
export function inboxOf(messages: readonly AddressedMessage[], meId: string): InboxEntry[] {
  const entries = new Map<string, InboxEntry>();
  for (const message of messages) {
    const own = message.sender_id === meId;
    const user_id = own ? message.recipient_id : message.sender_id;
    const entry = entries.get(user_id) ?? {
      user_id,
      ...about(own ? message.recipient : message.sender),
      ...newestOf(message),
      unread_count: 0,
    };
    if (!own && isUnread(message)) entry.unread_count += 1;
    entries.set(user_id, entry);
  }
  return [...entries.values()];
}

/** One entry for every two people who wrote to each other; messages and entries newest first. */
export function pairsOf(messages: readonly AddressedMessage[]): ConversationPair[] {
  const pairs = new Map<string, ConversationPair>();
  for (const message of messages) {
    const sender = { id: message.sender_id, ...about(message.sender) };
    const recipient = { id: message.recipient_id, ...about(message.recipient) };
    const [user_a, user_b] = sender.id < recipient.id ? [sender, recipient] : [recipient, sender];
    const pair_id = `${user_a.id}_${user_b.id}`;
    const pair = pairs.get(pair_id) ?? {
      pair_id,
      user_a,
      user_b,
      ...newestOf(message),
      total_messages: 0,
      has_unread: false,
    };
    pair.total_messages += 1;
    pair.has_unread ||= isUnread(message);
    pairs.set(pair_id, pair);
  }
  return [...pairs.values()];
}

/**
 * The parent of a pair and whom they write with. Among colleagues the order means nothing, but for a
 * reader who is one of them: whoever writes, writes to the other one.
 */
export const sidesOf = ({ user_a, user_b }: ConversationPair, readerId?: string) =>
  kindOf(user_a.role_name) === 'parent' || user_b.id === readerId
    ? { parent: user_a, other: user_b }
    : { parent: user_b, other: user_a };
