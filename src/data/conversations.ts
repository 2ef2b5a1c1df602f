import { kindOf } from '@/session/roles';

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

/**
 * The parent of a pair and whom they write with. Among colleagues the order means nothing, but for a
 * reader who is one of them: whoever writes, writes to the other one.
 */
export const sidesOf = ({ user_a, user_b }: ConversationPair, readerId?: string) =>
  kindOf(user_a.role_name) === 'parent' || user_b.id === readerId
    ? { parent: user_a, other: user_b }
    : { parent: user_b, other: user_a };
