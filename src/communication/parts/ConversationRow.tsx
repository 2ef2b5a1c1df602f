/*
 * Draws the rows of conversation lists: the reader's own conversations, and those between two
 * other people as pairs. Both kinds turn their record into plain props for a shared Line, which
 * alone knows the layout, and both get their preview from usePreview. They differ in what they
 * mark: an own entry counts its unread messages and names the reader as writer, a pair has a dot
 * and its total of messages. A press hands the whole record back to the caller.
 */
import { memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { type ConversationPair, type InboxEntry, sidesOf } from '@/data/conversations';
import { inLine } from '@/i18n/leftToRight';
import { ink, S, T } from '@/theme/tokens';
import { Avatar, Icon, initialsOf, nameOf } from '@/ui';

import { type Face, roleInWords, type useFaces } from '../people';
import { formatInboxTime } from '../times';

type LineProps = {
  face: Pick<Face, 'uri' | 'initials' | 'fit'>;
  /**
   * A node and not a string, since a pair puts an icon between its two names.
   */
  title: ReactNode;
  /**
   * When empty, its whole line is left out, and the note with it.
   */
  role: string;
  /** Before the preview. */
  writer?: string | false;
  preview: string;
  at: string;
  unread: boolean;
  /**
   * Tints the avatar and the role, and the time as well while something is unread.
   */
  color: string;
  /** Beside the role. */
  note?: string;
  /**
   * May be false, which draws nothing and gives the preview the full width.
   */
  badge: ReactNode;
  onPress: () => void;
};

/**
 * Writer and preview are separate texts: the writer keeps its width and only the preview is cut to
 * one line. Both writer and note are tested with !!, so an empty string isn't rendered as a bare
 * child.
 */
const Line = ({
  face,
  title,
  role,
  writer,
  preview,
  at,
  unread,
  color,
  note,
  badge,
  onPress,
}: LineProps) => (
  <Pressable
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [styles.row, pressed && styles.pressed]}
  >
    <Avatar {...face} size={50} borderRadius={16} color={color} />
    <View style={styles.texts}>
      <View style={styles.line}>
        <Text
          ellipsizeMode="middle"
          numberOfLines={1}
          style={[styles.title, unread && styles.bold]}
        >
          {title}
        </Text>
        <Text style={[styles.time, unread && { color: ink(color), fontWeight: '600' }]}>
          {formatInboxTime(at)}
        </Text>
      </View>
      {!!role && (
        <View style={styles.line}>
          <Text numberOfLines={1} style={[styles.role, { color: ink(color) }]}>
            {role}
          </Text>
          {!!note && <Text style={styles.time}>{note}</Text>}
        </View>
      )}
      <View style={styles.line}>
        {/* Apart, so that a message in the other script is still cut at its end. */}
        <View style={styles.message}>
          {!!writer && <Text style={styles.preview}>{writer}</Text>}
          <Text numberOfLines={1} style={[styles.preview, styles.cut, unread && styles.unread]}>
            {preview}
          </Text>
        </View>
        {badge}
      </View>
    </View>
  </Pressable>
);

/**
 * Gives the words for the last message. It calls a hook itself, so rows must call it
 * unconditionally at their top level.
 */
function usePreview({
  last_message_kind,
  last_message,
}: Pick<InboxEntry, 'last_message_kind' | 'last_message'>) {
  const { t } = useTranslation();
  // Deleted messages and attachments get a fixed translated text; for other kinds last_message is
  // shown as it stands.
  if (last_message_kind === 'deleted') return t('messagerie.deletedPlaceholder');
  return last_message_kind === 'attachment' ? t('messagerie.attachmentPlaceholder') : last_message;
}

/**
 * Keeps the badge narrow: 99 stays "99", 100 becomes "99+".
 */
export const countText = (count: number) => (count > 99 ? '99+' : String(count));

type EntryProps = {
  entry: InboxEntry;
  /**
   * Should keep its identity while the faces are unchanged, as a new function on each render would
   * defeat the memo of every row.
   */
  faceOf: ReturnType<typeof useFaces>;
  meId: string;
  color?: string;
  onOpen: (entry: InboxEntry) => void;
};

/** One of the reader's own conversations. */
export const EntryRow = memo(function EntryRow({
  entry,
  faceOf,
  meId,
  color = T.blue,
  onOpen,
}: EntryProps) {
  const { t } = useTranslation();
  const preview = usePreview(entry);
  const face = faceOf(entry);
  // A boolean, so that a count of 0 gives a badge of false, which draws nothing, and not the
  // number 0.
  const unread = entry.unread_count > 0;
  // The writer is named only when the last message is the reader's own; otherwise the comparison
  // passes false and the preview stands alone.
  return (
    <Line
      face={face}
      title={face.name}
      role={face.role}
      writer={entry.last_sender_id === meId && `${t('messagerie.you')}:`}
      preview={preview}
      at={entry.last_message_at}
      unread={unread}
      color={color}
      badge={
        unread && (
          <Text style={[styles.count, { backgroundColor: color }]}>
            {countText(entry.unread_count)}
          </Text>
        )
      }
      onPress={() => onOpen(entry)}
    />
  );
});

type PairProps = { pair: ConversationPair; onOpen: (pair: ConversationPair) => void };

/** A conversation between two people of the school. */
export const PairRow = memo(function PairRow({ pair, onOpen }: PairProps) {
  const { t } = useTranslation();
  const preview = usePreview(pair);
  // The parent leads the row, giving the avatar and the name from nameOf; the other side adds just
  // a first name. Both roles follow in the same order.
  const { parent, other } = sidesOf(pair);
  // The record tells only whether something is unread, not how much, so the badge is a dot instead
  // of a count.
  return (
    <Line
      face={{ uri: parent.avatar_url, initials: initialsOf(parent).toUpperCase(), fit: 'cover' }}
      title={
        <>
          {nameOf(parent)} <Icon name="swap-horizontal" size={14} color={T.placeholder} />{' '}
          {other.first_name}
        </>
      }
      role={inLine(...[parent, other].map(({ role_name }) => roleInWords(role_name)))}
      note={t('messagerie.nbMessages', { count: pair.total_messages })}
      preview={preview}
      at={pair.last_message_at}
      unread={pair.has_unread}
      color={T.purple}
      badge={pair.has_unread && <View style={styles.dot} />}
      onPress={() => onOpen(pair)}
    />
  );
});

/**
 * The line is inset, so the view around it carries the card colour; without it the list's
 * background would show in the gap.
 */
export const RowSeparator = () => (
  <View style={styles.ground}>
    <View style={styles.separator} />
  </View>
);

/**
 * The separator's margin of 78 is the row's padding of 16, the avatar's 50 and the gap of 12, so
 * the line begins under the text. It has to follow if one of them changes.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 76,
    paddingHorizontal: 16,
    paddingVertical: 10,
    backgroundColor: T.card,
  },
  pressed: { backgroundColor: T.g5 },
  texts: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1, fontSize: 16, fontWeight: '500', color: T.label },
  bold: { fontWeight: '700' },
  time: { fontSize: 12, color: ink(T.placeholder) },
  role: { flex: 1, fontSize: 13 },
  message: { flex: 1, flexDirection: 'row', gap: 4 },
  preview: { fontSize: 14, lineHeight: 20, color: ink(T.placeholder) },
  cut: { flex: 1 },
  unread: { fontWeight: '600', color: T.label },
  count: {
    minWidth: 20,
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 10,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '700',
    textAlign: 'center',
    color: T.card,
  },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: T.purple },
  ground: { backgroundColor: T.card },
  separator: { height: S.separator, marginStart: 78, backgroundColor: T.g4 },
});
