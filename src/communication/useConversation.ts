import { useNavigation } from 'expo-router';
import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AppState } from 'react-native';

import { errorText } from '@/data/errors';
import { signGalleryUrls } from '@/data/gallery';
import {
  deleteMessage,
  fetchMessagePage,
  markRead,
  type PrivateMessage,
  subscribeToConversationUpdates,
  subscribeToIncomingMessages,
} from '@/data/messages';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { showToast, usePages } from '@/ui';

import { discard, useOutbox } from './outbox';
import { type ThreadMessage, threadOf, waits } from './thread';

const signPhotos = (messages: readonly PrivateMessage[]) =>
  signGalleryUrls(messages.flatMap(({ attachment_urls }) => attachment_urls ?? []));

/** What two people wrote to each other, newest first, with its photos ready to be drawn. */
export const useWritten = (oneId: string, otherId: string) =>
  usePages(
    async (limit, last) => {
      const page = await fetchMessagePage(getSchoolId(), [oneId, otherId], limit, last);
      if (page.error === null) await signPhotos(page.data);
      return page;
    },
    [oneId, otherId],
  );

/**
 * What the other person wrote counts as read once it is in sight. Whoever comes back to the screen loads
 * it again, and that is when the rest is seen.
 */
export function useMarkRead(otherId: string, messages: readonly ThreadMessage[], loaded: unknown) {
  const navigation = useNavigation();
  const unread = messages.findLast(
    ({ sender_id, is_read }) => sender_id === otherId && !is_read,
  )?.id;
  useEffect(() => {
    const seen = navigation.isFocused() && AppState.currentState !== 'background';
    if (unread && seen) void markRead(otherId);
  }, [unread, loaded, otherId, navigation]);
}

/** The caller's thread with one other person, live. */
export function useConversation(otherId: string) {
  const { t } = useTranslation();
  const meId = useAuth(({ profile }) => profile?.id ?? '');
  const written = useWritten(meId, otherId);
  const { data: page, reload } = written.load;
  const [heard, setHeard] = useState<readonly ThreadMessage[]>([]);
  const sent = useOutbox((outbox) => outbox.sent);
  const [arrived] = useState(() => new Set(sent.filter((one) => !waits(one)).map(({ id }) => id)));
  const messages = useMemo(() => {
    const mine = sent.filter(({ recipient_id }) => recipient_id === otherId);
    // Without the thread only what it would not bring along, so that nobody writes it again.
    if (!page) return threadOf(mine.filter(({ id }) => !arrived.has(id)));
    // A message from before, when it is read or deleted, waits for those that came between.
    const first = (page.hasMore && page.rows.at(-1)?.created_at) || '';
    return threadOf(
      page.rows,
      mine,
      heard.filter(({ created_at }) => created_at >= first),
    );
  }, [page, sent, arrived, heard, otherId]);

  useEffect(() => {
    const hear = async (message: PrivateMessage) => {
      await signPhotos([message]);
      setHeard((now) => [...now, message]);
    };
    const incoming = subscribeToIncomingMessages(
      meId,
      (message) => message.sender_id === otherId && hear(message),
      reload,
    );
    const updates = subscribeToConversationUpdates(meId, otherId, hear);
    return () => {
      incoming.unsubscribe();
      updates.unsubscribe();
    };
  }, [meId, otherId, reload]);

  useMarkRead(otherId, messages, page);

  async function remove(message: ThreadMessage) {
    if (message._error) return discard(message.id);
    const { error } = await deleteMessage(message.id);
    if (error !== null) return showToast(errorText(error), 'error');
    const deleted = { ...message, body: '', deleted_at: new Date().toISOString() };
    setHeard((now) => [...now, deleted]);
    showToast(t('messagerie.deleted'));
  }

  return { written, messages, remove };
}
