import { parseISO } from 'date-fns';

import { localDay } from '@/data/day';
import type { MessagingConfig, PrivateMessage } from '@/data/messages';
import { kindOf } from '@/session/roles';

/** A message as its thread shows it: a row, or the copy of one that is still on its way. */
export type ThreadMessage = PrivateMessage & {
  _pending?: boolean;
  _error?: boolean;
  /** The file on this phone that was sent with it. */
  _photo?: string;
};

/** Whether this phone has yet to send it. */
export const waits = ({ _pending, _error }: ThreadMessage) => _pending || _error;

/** Whether the school closed messages between these two; what was written stays readable. */
export function isConversationLocked(
  myRole: string | null | undefined,
  otherRole: string | null | undefined,
  { parentToDirector, parentToTeacher }: MessagingConfig,
): boolean {
  if (!myRole || !otherRole) return false;
  const pair = `${kindOf(myRole)} to ${kindOf(otherRole)}`;
  if (pair === 'parent to direction') return !parentToDirector;
  return (pair === 'parent to teacher' || pair === 'teacher to parent') && !parentToTeacher;
}

/**
 * One thread, oldest first, out of what was loaded, what was heard since and what this phone sent.
 * A reload may be older than what was heard, or newer: of two copies the one changed last counts. A
 * copy that waits is right only until the backend has the message, even if no answer said so.
 */
export function threadOf(...sources: (readonly ThreadMessage[])[]): ThreadMessage[] {
  const messages = new Map<string, ThreadMessage>();
  for (const message of sources.flat()) {
    const known = messages.get(message.id);
    const newer =
      !known || waits(known) || (!waits(message) && message.updated_at >= known.updated_at)
        ? message
        : known;
    const _photo = message._photo ?? known?._photo;
    messages.set(message.id, _photo ? { ...newer, _photo } : newer);
  }
  const all = [...messages.values()];
  return [
    ...all
      .filter((message) => !waits(message))
      .sort((a, b) => (a.created_at < b.created_at ? -1 : Number(a.created_at > b.created_at))),
    // By this phone's clock, which may be wrong.
    ...all.filter(waits),
  ];
}

export type ThreadRow =
  { key: string; day: string } | { key: string; message: ThreadMessage; lastOfGroup: boolean };

/** What the list shows, newest first: each message, and above every day its date. */
export function threadRows(messages: readonly ThreadMessage[]): ThreadRow[] {
  const days = messages.map(({ created_at }) => localDay(parseISO(created_at)));
  const rows: ThreadRow[] = [];
  for (const [index, message] of messages.entries()) {
    const day = days[index]!;
    if (days[index - 1] !== day) rows.push({ key: `date-${day}`, day: message.created_at });
    const lastOfGroup =
      days[index + 1] !== day || messages[index + 1]!.sender_id !== message.sender_id;
    rows.push({ key: message.id, message, lastOfGroup });
  }
  return rows.reverse();
}
