/*
 * Shows the conversation between a parent and a member of the school, and lets the direction write
 * in it under the colleague's id or its own. The chosen writer drives the screen: it selects the
 * conversation that useWritten loads, the side the thread is drawn from, whether messages are
 * marked as read, and the sender of the next message. The route gives the people, and the session
 * gives the reader's own id.
 */
import { useLocalSearchParams } from 'expo-router';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { directorSendAs } from '@/data/messages';
import { inLine } from '@/i18n/leftToRight';
import { useAuth } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  AboveKeyboard,
  Avatar,
  EmptyState,
  Icon,
  LoadStates,
  SkeletonBubbles,
  useOneAction,
} from '@/ui';

import { Composer } from './parts/Composer';
import { ConversationHeader } from './parts/ConversationHeader';
import { Thread } from './parts/Thread';
import { threadOf } from './thread';
import { useMarkRead, useWritten } from './useConversation';

/**
 * Only the parent's id is required. Names and pictures serve the header and the choice of writer,
 * and each has a fallback for when it is left out.
 */
type Params = {
  parentId: string;
  parentName?: string;
  parentAvatar?: string;
  otherId?: string;
  otherName?: string;
  otherAvatar?: string;
};

/**
 * Splits by code point, so a first character outside the basic plane stays whole. A missing or
 * empty name gives a question mark, and "élise" gives "É".
 */
const initial = (name?: string) => [...(name ?? '')][0]?.toUpperCase() ?? '?';

/** A conversation of the school: the direction reads it, and answers the parent for a colleague. */
export function DirecteurMessagerieChatScreen() {
  const { t } = useTranslation();
  const { parentId, parentName, parentAvatar, otherId, otherName, otherAvatar } =
    useLocalSearchParams<Params>();
  // An empty string stands for a profile that is not there, and the filter below drops it from the
  // writers.
  const meId = useAuth(({ profile }) => profile?.id ?? '');
  // The colleague comes first, so if both ids are the same the entry with the colleague's name is
  // kept and the second is dropped. An empty id and the parent's own are left out too. With a
  // single entry left, the choice is not drawn.
  const writers = [
    { id: otherId ?? '', label: otherName ?? '' },
    { id: meId, label: t('messagerie.moiDirection') },
  ].filter(
    ({ id }, index, all) =>
      id !== '' && id !== parentId && all.findIndex((one) => one.id === id) === index,
  );
  // Uses || so that an empty otherId also falls back to the reader. This is a starting value:
  // later changes come from the chips alone.
  const [writerId, setWriterId] = useState(otherId || meId);
  // Depends on the writer, so choosing another chip changes the conversation on the screen and not
  // just the name on the next message.
  const written = useWritten(writerId, parentId);
  const { load, rows } = written;
  // Keeps the same list between renders while the rows are the same, so typing in the composer
  // does not build the thread again. Rows still undefined give an empty thread.
  const messages = useMemo(() => threadOf(rows ?? []), [rows]);
  const [text, setText] = useState('');
  const { running, run } = useOneAction({ reload: load.reload });
  // Locks the chips during a send, so the conversation on the screen stays that of the message
  // under way.
  const sending = running !== null;

  // A colleague's messages are that colleague's to read.
  useMarkRead(parentId, writerId === meId ? messages : [], load.data);

  // Text of spaces alone sends nothing, and outer spaces are removed from the rest. The field is
  // emptied in done and not at the press, so the text stays in view while the message is on its
  // way.
  const send = () => {
    const body = text.trim();
    if (!body) return;
    run(
      'send',
      (idOf) => directorSendAs({ id: idOf(), senderId: writerId, recipientId: parentId, body }),
      { done: () => setText('') },
    );
  };

  return (
    <View style={styles.screen}>
      <ConversationHeader color={T.purple}>
        <View style={styles.people}>
          <View style={styles.faces}>
            <Avatar
              uri={parentAvatar}
              initials={initial(parentName)}
              size={28}
              borderRadius={10}
              color={T.blue}
            />
            <Icon name="swap-horizontal" size={15} color={T.placeholder} />
            <Avatar
              uri={otherAvatar}
              initials={initial(otherName)}
              size={28}
              borderRadius={10}
              color={T.indigo}
            />
          </View>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.names}>
            {inLine(parentName ?? '', otherName ?? '')}
          </Text>
        </View>
        <View style={styles.balance} />
      </ConversationHeader>

      <AboveKeyboard>
        <View style={styles.screen}>
          <LoadStates
            load={load}
            isEmpty={({ rows }) => rows.length === 0}
            skeleton={<SkeletonBubbles />}
            empty={
              <EmptyState
                icon="chatbubble-outline"
                title={t('messagerie.aucunMessage')}
                subtitle={t('messagerie.supervisionHint')}
              />
            }
          >
            {() => (
              <Thread messages={messages} older={written} writerId={writerId} color={T.purple} />
            )}
          </LoadStates>
        </View>
        {writers.length > 1 && (
          <View style={styles.writers}>
            <Text style={styles.caption}>{t('messagerie.repondreEnTantQue')}</Text>
            <View style={styles.chips}>
              {writers.map(({ id, label }) => (
                <Pressable
                  key={id}
                  accessibilityRole="button"
                  accessibilityState={{ selected: id === writerId }}
                  disabled={sending}
                  onPress={() => setWriterId(id)}
                  style={({ pressed }) => [
                    styles.chip,
                    id === writerId && styles.chosen,
                    pressed && styles.pressed,
                  ]}
                >
                  <Text
                    numberOfLines={1}
                    style={[styles.chipLabel, id === writerId && styles.chosenLabel]}
                  >
                    {label}
                  </Text>
                </Pressable>
              ))}
            </View>
          </View>
        )}
        <Composer
          value={text}
          onChange={setText}
          onSend={send}
          placeholder={t('messagerie.reprendreConv')}
          color={T.purple}
          disabled={rows === undefined}
          sending={sending}
        />
      </AboveKeyboard>
    </View>
  );
}

/**
 * The chips may shrink and their labels keep to one line, so two long names share the row instead
 * of running past its edge.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  people: { flex: 1, alignItems: 'center', gap: 3 },
  faces: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  names: { fontSize: 14, fontWeight: '600', textAlign: 'center', color: T.label },
  balance: { width: 44 },
  writers: { gap: 6, paddingHorizontal: 12, paddingVertical: 8 },
  caption: {
    fontSize: 11,
    fontWeight: '600',
    letterSpacing: 0.4,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  chips: { flexDirection: 'row', gap: 8 },
  chip: {
    flexShrink: 1,
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderRadius: 20,
    backgroundColor: T.card,
  },
  chosen: { backgroundColor: T.purple },
  chipLabel: { fontSize: 14, fontWeight: '600', color: T.secondary },
  chosenLabel: { color: T.card },
  pressed: { opacity: 0.7 },
});
