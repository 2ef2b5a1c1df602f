import { useCallback, useEffect } from 'react';

import { fetchInbox, subscribeToIncomingMessages } from '@/data/messages';
import { getSchoolId, getUserId, useAuth } from '@/session/useAuth';
import { useLoad } from '@/ui';

import { useReturn } from './useReturn';

/** Calls for every message that reaches the signed-in person. */
export function useIncoming(onMessage: () => void) {
  const meId = useAuth(({ profile }) => profile?.id);
  useEffect(() => {
    if (!meId) return;
    const { unsubscribe } = subscribeToIncomingMessages(meId, onMessage, onMessage);
    return unsubscribe;
  }, [meId, onMessage]);
}

/** The signed-in person's conversations, live. */
export function useInbox() {
  const inbox = useLoad(async () => fetchInbox(getSchoolId(), getUserId()), []);
  const { data, reload, update } = inbox;
  useReturn(reload);
  useIncoming(reload);
  return {
    ...inbox,
    unread: data?.reduce((sum, { unread_count }) => sum + unread_count, 0) ?? 0,
    /** Whoever comes back from a conversation finds it read before the backend says so. */
    markOpened: useCallback(
      (userId: string) =>
        update((entries) =>
          entries.map((entry) =>
            entry.user_id === userId ? { ...entry, unread_count: 0 } : entry,
          ),
        ),
      [update],
    ),
  };
}
