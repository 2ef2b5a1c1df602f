/*
 * Keeps the inbox and the total of unread messages current for the signed-in person. An incoming
 * message reloads both, while opening a conversation corrects both on the phone without waiting
 * for the backend.
 */
import { useCallback, useEffect } from 'react';

import type { InboxEntry } from '@/data/conversations';
import { countUnreadMessages, fetchInbox, subscribeToIncomingMessages } from '@/data/messages';
import { mapped } from '@/data/result';
import { getSchoolId, getUserId, useAuth } from '@/session/useAuth';
import { useLoad, usePages } from '@/ui';

/** Calls for every message that reaches the signed-in person. */
export function useIncoming(onMessage: () => void) {
  // The callback is a dependency of the effect, so callers should pass a stable one; a new
  // function at each render would subscribe anew each time.
  const meId = useAuth(({ profile }) => profile?.id);
  useEffect(() => {
    if (!meId) return;
    const { unsubscribe } = subscribeToIncomingMessages(meId, onMessage, onMessage);
    return unsubscribe;
  }, [meId, onMessage]);
}

/** The signed-in person's conversations, live. */
export function useInbox(query = '') {
  const inbox = usePages(
    (limit, last) =>
      mapped(fetchInbox(getSchoolId(), getUserId(), { query, limit, last }), (entries) =>
        entries.map((entry) => ({
          ...entry,
          id: entry.user_id,
          created_at: entry.last_message_at,
        })),
      ),
    [query],
  );
  const unread = useLoad(async () => countUnreadMessages(getUserId()), []);
  const { reload: reloadInbox, update: updateInbox } = inbox.load;
  const { reload: reloadUnread, update: updateUnread } = unread;
  // Memoised because it goes to useIncoming.
  const reload = useCallback(() => {
    reloadInbox();
    reloadUnread();
  }, [reloadInbox, reloadUnread]);
  useIncoming(reload);
  return {
    ...inbox,
    unread: unread.data ?? 0,
    /** Whoever comes back from a conversation finds it read before the backend says so. */
    markOpened: useCallback(
      ({ user_id, unread_count }: InboxEntry) => {
        // Takes off what the entry itself counted: of 5 unread, opening one with 2 leaves 3. The
        // row then drops to 0, so the same row opened again takes off nothing.
        updateUnread((count) => count - unread_count);
        updateInbox((page) => ({
          ...page,
          rows: page.rows.map((row) =>
            row.user_id === user_id ? { ...row, unread_count: 0 } : row,
          ),
        }));
      },
      [updateInbox, updateUnread],
    ),
  };
}
