/*
 * Shows one private conversation, with a header for the other person, the thread, and a field for
 * writing. Route parameters give the recipient's id and whatever the previous screen knew; missing
 * details are looked up and merged in. Messages come from useConversation, while new and retried
 * ones are handed to the outbox. Holding a message puts it in state, which opens a sheet for
 * copying or deleting it. Where the roles and switches lock the conversation, a notice takes the
 * place of the writing field.
 */
import { useLocalSearchParams } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { fetchUserPublicInfo } from '@/data/users';
import type { PickedPhoto } from '@/device/camera';
import { copyText } from '@/device/clipboard';
import { useAuth } from '@/session/useAuth';
import { ink, S, T } from '@/theme/tokens';
import {
  AboveKeyboard,
  Avatar,
  BottomSheet,
  Cell,
  EmptyState,
  Icon,
  LoadStates,
  showToast,
  SkeletonBubbles,
  useOpen,
  nameOf,
} from '@/ui';

import { post, postAgain } from './outbox';
import { Composer } from './parts/Composer';
import { ConversationHeader } from './parts/ConversationHeader';
import { PhotoButton } from './parts/PhotoButton';
import { Thread } from './parts/Thread';
import { useFaces } from './people';
import { isConversationLocked, type ThreadMessage } from './thread';
import { useConversation } from './useConversation';

/**
 * Only recipientId is required. The screens that lead here send '' for what they don't know, so
 * the optional values are tested for being empty, not just for being undefined.
 */
type Params = {
  recipientId: string;
  recipientName?: string;
  recipientAvatar?: string;
  /** A role's name, or the group in which the person was found: "director", "teacher", "parent". */
  recipientRole?: string;
  contextLabel?: string;
};

/** The other person, as far as the way here told; the backend fills in the rest. */
function useRecipient({ recipientId, recipientName, recipientAvatar, recipientRole }: Params) {
  // Stays null when no lookup is needed, and until one has answered.
  const [found, setFound] = useState<Awaited<ReturnType<typeof fetchUserPublicInfo>>['data']>(null);
  // The avatar doesn't count: a person known by name and role but without a picture causes no
  // lookup.
  const complete = Boolean(recipientName && recipientRole);
  useEffect(() => {
    if (!complete && recipientId) {
      fetchUserPublicInfo(recipientId).then(({ data }) => setFound(data));
    }
  }, [complete, recipientId]);

  // The name is cut at the first space: "Anna Maria Rossi" gives first_name "Anna" and last_name
  // "Maria Rossi". Splitting '' yields [''], so both names are empty until something is found. A
  // value from the route wins over the one looked up, field by field.
  const [first_name = '', ...rest] = (recipientName || (found ? nameOf(found) : '')).split(' ');
  return {
    first_name,
    last_name: rest.join(' '),
    avatar_url: recipientAvatar || found?.avatar_url || null,
    role_name: recipientRole || found?.role_name || null,
  };
}

/**
 * The key makes React build a fresh Conversation when the recipient changes. Without it the unsent
 * text, the held message and the details looked up for one person would carry over to the next.
 */
export function MessagerieChatScreen() {
  const params = useLocalSearchParams<Params>();
  return <Conversation key={params.recipientId} {...params} />;
}

/** The private messages between the signed-in person and one other. */
function Conversation(params: Params) {
  const { recipientId, contextLabel } = params;
  const { t } = useTranslation();
  const openScreen = useOpen();
  const meId = useAuth(({ profile }) => profile?.id ?? '');
  const role = useAuth(({ profile }) => profile?.role_name);
  const switches = useAuth(({ msgConfig }) => msgConfig);
  const recipient = useRecipient(params);
  const face = useFaces()(recipient);
  const { written, messages, remove } = useConversation(recipientId);
  // The message whose actions are on show; null keeps the sheet closed.
  const [held, setHeld] = useState<ThreadMessage | null>(null);
  // Needs no dependencies, since postAgain is a module import and the id comes with the message.
  const retry = useCallback((message: ThreadMessage) => postAgain(message.id), []);

  // Used in two places: alone when there are no messages, and inside the thread when there are
  // messages to show but written.rows is not there yet. Loading or failure can thus be seen beside
  // messages that are already on screen.
  const states = (
    <LoadStates load={written.load} skeleton={<SkeletonBubbles />}>
      {() => (
        <EmptyState
          icon="chatbubble-outline"
          title={t('messagerie.emptyTitle')}
          subtitle={t('messagerie.emptyChatSubtitle')}
        />
      )}
    </LoadStates>
  );
  // Uses the face's name and picture, not the raw parameters, so details found by the lookup are
  // included.
  const openCard = () =>
    openScreen({
      pathname: '/messagerie-info',
      params: {
        userId: recipientId,
        name: face.name,
        avatar: face.uri ?? '',
        context: contextLabel ?? '',
      },
    });

  // The lock replaces only the writing field, so earlier messages stay readable. It is worked out
  // at each render, and a role that arrives late from the lookup can change the outcome. With
  // nothing held, sender_id is undefined while meId is a string, so own is false.
  return (
    <View style={styles.screen}>
      <ConversationHeader>
        <Pressable
          accessibilityRole="button"
          accessibilityHint={t('messagerie.infoTitle')}
          onPress={openCard}
          style={({ pressed }) => [styles.person, pressed && styles.pressed]}
        >
          <Avatar uri={face.uri} initials={face.initials} fit={face.fit} size={36} />
          <View style={styles.names}>
            <Text numberOfLines={1} style={styles.name}>
              {face.name || t('home.messages')}
            </Text>
            {!!contextLabel && (
              <Text numberOfLines={1} style={styles.context}>
                {contextLabel}
              </Text>
            )}
          </View>
        </Pressable>
      </ConversationHeader>

      <AboveKeyboard>
        <View style={styles.screen}>
          {messages.length === 0 ? (
            states
          ) : (
            <Thread
              messages={messages}
              older={written}
              writerId={meId}
              onHold={setHeld}
              onRetry={retry}
            >
              {!written.rows && states}
            </Thread>
          )}
        </View>
        {isConversationLocked(role, recipient.role_name, switches) ? (
          <View style={styles.lock}>
            <Icon name="lock-closed" size={16} color={T.placeholder} />
            <Text style={styles.lockText}>{t('messagerie.disabledBanner')}</Text>
          </View>
        ) : (
          <NewMessage recipientId={recipientId} />
        )}
      </AboveKeyboard>

      <MessageActions
        message={held}
        own={held?.sender_id === meId}
        onClose={() => setHeld(null)}
        onDelete={remove}
      />
    </View>
  );
}

/**
 * The text being typed is kept here rather than in Conversation, so a keystroke doesn't render the
 * thread again.
 */
function NewMessage({ recipientId }: { recipientId: string }) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  // A second press can come before the field is drawn empty.
  const typed = useRef('');
  // The ref and the state must change together: send reads the ref, the field draws the state.
  const change = (next: string) => {
    typed.current = next;
    setText(next);
  };
  // With " Bonjour " typed and two quick presses, the first posts "Bonjour" and empties the ref at
  // once; the second finds '' and returns. A photo goes out even without text, and takes along any
  // text already typed.
  const send = (photo?: PickedPhoto) => {
    const body = typed.current.trim();
    if (!body && !photo) return;
    change('');
    post(recipientId, body, photo);
  };
  // onSend is wrapped so that no argument of the composer's could be taken for a photo.
  return (
    <Composer
      value={text}
      onChange={change}
      onSend={() => send()}
      placeholder={t('messagerie.composerPlaceholder')}
    >
      <PhotoButton onPhoto={send} />
    </Composer>
  );
}

type ActionsProps = {
  /**
   * Doubles as the sheet's visibility: null means closed.
   */
  message: ThreadMessage | null;
  own: boolean;
  onClose: () => void;
  onDelete: (message: ThreadMessage) => void;
};

function MessageActions({ message, own, onClose, onDelete }: ActionsProps) {
  const { t } = useTranslation();
  // Closing first sets the held message to null in the parent, but this closure keeps the message
  // it was made with, so message! still holds after onClose. The toast waits for copyText, and is
  // not reached if that rejects.
  const copy = async () => {
    onClose();
    await copyText(message!.body);
    showToast(t('messagerie.copied'));
  };
  // Copying is offered only where there is text, so a photo sent alone has no such row. Deleting
  // is offered only for one's own messages, and the copy row counts as last when that row is
  // absent.
  return (
    <BottomSheet visible={message !== null} onClose={onClose} title={t('messagerie.actionsTitle')}>
      {!!message?.body && (
        <Cell
          icon="copy-outline"
          iconColor={T.blue}
          title={t('messagerie.copy')}
          chevron={false}
          last={!own}
          onPress={copy}
        />
      )}
      {own && (
        <Cell
          red
          last
          icon="trash-outline"
          iconColor={T.red}
          title={t('messagerie.delete')}
          chevron={false}
          onPress={() => {
            onClose();
            onDelete(message!);
          }}
        />
      )}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  person: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 48 },
  pressed: { opacity: 0.6 },
  names: { flex: 1 },
  name: { fontSize: 17, fontWeight: '600', color: T.label },
  context: { fontSize: 13, color: ink(T.placeholder) },
  lock: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 56,
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  lockText: { flexShrink: 1, fontSize: 14, color: ink(T.placeholder) },
});
