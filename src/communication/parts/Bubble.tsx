/*
 * Draws one message of a thread, on the reader's side or the other, with photos, text, time and
 * sending progress. The message's state steers it all: a deleted one shows a placeholder, a
 * pending one can't be held, and a failed one turns a tap into a retry. The hold and retry
 * handlers are worked out once and shared by the bubble and its photos, so both react alike.
 * Nothing is kept here; changes arrive as a new message prop.
 */
import { Image } from 'expo-image';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { galleryPicture, resolveGalleryUrl } from '@/data/gallery';
import { ink, T } from '@/theme/tokens';
import { Icon } from '@/ui';

import type { ThreadMessage } from '../thread';
import { formatTime } from '../times';

import { WrittenText } from './WrittenText';

/**
 * Tint of the check marks once the message has been read.
 */
const READ = '#82CFFF';
/**
 * The time on a coloured bubble. A deleted message has a grey one, so there the darker default
 * stays.
 */
const ON_COLOR = 'rgba(255,255,255,0.75)';

/**
 * A value that can't be resolved is kept as it is, so the result has the length and order of
 * attachment_urls and an index means the same in both. Null gives an empty list.
 */
export const photosOf = ({ attachment_urls }: ThreadMessage): string[] =>
  (attachment_urls ?? []).map((value) => resolveGalleryUrl(value) ?? value);

type Props = {
  message: ThreadMessage;
  own: boolean;
  /**
   * Gives the bubble its tail, one bottom corner of radius 5 instead of 18, and a gap of 6 instead
   * of 2 below it.
   */
  lastOfGroup: boolean;
  color: string;
  /**
   * The index counts within the photos drawn here, which for a message without _photo is the list
   * photosOf returns.
   */
  onPhoto: (message: ThreadMessage, index: number) => void;
  onHold?: (message: ThreadMessage) => void;
  onRetry?: (message: ThreadMessage) => void;
};

export const Bubble = memo(function Bubble({
  message,
  own,
  lastOfGroup,
  color,
  onPhoto,
  onHold,
  onRetry,
}: Props) {
  const { t } = useTranslation();
  const { body, deleted_at, _pending, _error, _photo } = message;
  // A _photo takes the place of the attachments and is then the only picture drawn.
  const sent = _photo ? [_photo] : photosOf(message);
  // Deletion wins over whatever attachments the message still carries.
  const photos = deleted_at ? [] : sent;
  // The other side's photo without a word has no action.
  const holds = onHold && !_pending && !deleted_at && (own || body !== '');
  // Undefined rather than a function that does nothing, because its presence also decides on the
  // accessibility action and the pressed look. For a photo with body '' it is set when the message
  // is the reader's own and undefined when it is the other side's.
  const hold = holds ? () => onHold(message) : undefined;
  // Exists only after a failure, and then also replaces the opening of a photo.
  const retry = _error ? () => onRetry?.(message) : undefined;

  // The order of the styles matters: deleted comes after the own colour, so its grey wins. A photo
  // is a Pressable inside the bubble's and takes the touch for itself, which is why hold and retry
  // are handed to it again. While the message is pending its photos are disabled and covered by a
  // spinner.
  return (
    <View style={[styles.row, own ? styles.end : styles.start, lastOfGroup && styles.last]}>
      <Pressable
        accessibilityActions={hold && [{ name: 'longpress' }]}
        onAccessibilityAction={hold}
        delayLongPress={250}
        onLongPress={hold}
        onPress={retry}
        style={({ pressed }) => [
          styles.bubble,
          own ? { backgroundColor: color } : styles.theirs,
          lastOfGroup && (own ? styles.ownTail : styles.theirTail),
          photos.length > 0 && styles.framed,
          deleted_at && styles.deleted,
          pressed && (hold || retry) && styles.pressed,
        ]}
      >
        {photos.map((uri, index) => (
          <Pressable
            key={uri}
            disabled={_pending}
            accessibilityRole="button"
            accessibilityLabel={t('messagerie.attachmentPlaceholder')}
            delayLongPress={250}
            onLongPress={hold}
            onPress={retry ?? (() => onPhoto(message, index))}
          >
            <Image
              accessibilityLabel=""
              source={galleryPicture(uri)}
              contentFit="cover"
              style={styles.photo}
            />
            {_pending && (
              <View style={styles.sending}>
                <ActivityIndicator color={T.card} />
              </View>
            )}
          </Pressable>
        ))}
        <View style={styles.words}>
          {deleted_at ? (
            <Text style={[styles.text, styles.deletedText]}>
              {t('messagerie.deletedPlaceholder')}
            </Text>
          ) : (
            !!body && <WrittenText style={[styles.text, own && styles.ownText]}>{body}</WrittenText>
          )}
          <View style={styles.footer}>
            <Text style={[styles.time, own && !deleted_at && styles.ownTime]}>
              {formatTime(message.created_at)}
            </Text>
            {own && !deleted_at && !_error && <Progress message={message} />}
          </View>
        </View>
      </Pressable>
      {_error && (
        <Pressable
          accessibilityRole="button"
          hitSlop={10}
          onPress={retry}
          style={({ pressed }) => [styles.failure, pressed && styles.pressed]}
        >
          <Icon name="alert-circle" size={16} color={T.red} />
          <Text style={styles.retry}>{t('common.retry')}</Text>
        </Pressable>
      )}
    </View>
  );
});

/**
 * Drawn only on the reader's own bubble, hence the translucent whites. Pending is tested first and
 * shows the clock; after that the icon stays the same and just its colour tells whether the
 * message was read.
 */
const Progress = ({ message: { _pending, is_read } }: { message: ThreadMessage }) =>
  _pending ? (
    <Icon name="time-outline" size={14} color="rgba(255,255,255,0.5)" />
  ) : (
    <Icon name="checkmark-done" size={15} color={is_read ? READ : 'rgba(255,255,255,0.6)'} />
  );

/**
 * The measures depend on each other: framed is 226 because a photo of 220 has the bubble's padding
 * of 3 on both sides, and the photo's radius of 15 is the bubble's 18 less that padding. Change
 * them together.
 */
const styles = StyleSheet.create({
  row: { maxWidth: '82%', marginBottom: 2 },
  start: { alignSelf: 'flex-start', alignItems: 'flex-start' },
  end: { alignSelf: 'flex-end', alignItems: 'flex-end' },
  last: { marginBottom: 6 },
  bubble: { maxWidth: '100%', padding: 3, borderRadius: 18, overflow: 'hidden' },
  theirs: { backgroundColor: T.card },
  ownTail: { borderBottomEndRadius: 5 },
  theirTail: { borderBottomStartRadius: 5 },
  deleted: { backgroundColor: T.g5 },
  pressed: { opacity: 0.7 },
  framed: { width: 226 },
  photo: { width: 220, height: 220, marginBottom: 2, borderRadius: 15, backgroundColor: T.g5 },
  sending: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.25)',
    borderRadius: 15,
  },
  // The time stands beside the last words where there is room, else below them.
  words: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'flex-end',
    justifyContent: 'flex-end',
    columnGap: 8,
    paddingHorizontal: 10,
    paddingVertical: 5,
  },
  // In a browser a long link would else push the words before it out of the bubble.
  text: { flexGrow: 1, maxWidth: '100%', fontSize: 16, lineHeight: 22, color: T.label },
  ownText: { color: T.card },
  deletedText: { fontStyle: 'italic', color: ink(T.placeholder) },
  footer: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  time: { fontSize: 11, fontVariant: ['tabular-nums'], color: ink(T.placeholder) },
  ownTime: { color: ON_COLOR },
  failure: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingVertical: 4 },
  retry: { fontSize: 13, fontWeight: '600', color: ink(T.red) },
});
