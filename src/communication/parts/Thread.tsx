/*
 * Shows a conversation in an inverted list, where offset 0 is the bottom of the screen and
 * reaching the end asks for older messages. Messages are expected oldest first, since the newest
 * is read from the end of the array; threadRows turns them into day headings and bubbles.
 * Scrolling away from the newest sets leftAt, which brings up the button that leads back. Photos
 * from the bubbles open in one shared viewer.
 */
import {
  type ComponentProps,
  type ReactNode,
  useCallback,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Icon, NextPage, PhotoViewer } from '@/ui';

import { type ThreadMessage, type ThreadRow, threadRows } from '../thread';
import { formatDateSeparator } from '../times';
import { Bubble, photosOf } from './Bubble';

type Props = {
  messages: readonly ThreadMessage[];
  /** What was written before them. */
  older: ComponentProps<typeof NextPage>;
  /** Whose messages stand at the end side. */
  writerId: string;
  /**
   * Used for the bubbles, the button that leads down and its dot.
   */
  color?: string;
  onHold?: (message: ThreadMessage) => void;
  onRetry?: (message: ThreadMessage) => void;
  /** Above the first message. */
  children?: ReactNode;
};

const keyOf = ({ key }: ThreadRow) => key;
/** How far the newest message may have slid away and still be followed. */
const NEAR = 120;
// A new message moves nothing for somebody who reads further up.
const STAY = { minIndexForVisible: 0, autoscrollToTopThreshold: NEAR };

/** The messages of a conversation, opened at the newest. */
export function Thread({
  messages,
  older,
  writerId,
  color = T.blue,
  onHold,
  onRetry,
  children,
}: Props) {
  const { t } = useTranslation();
  const list = useRef<FlatList<ThreadRow>>(null);
  // Rebuilt only when the array itself is replaced, not on the renders that scrolling or the
  // viewer cause. Messages pushed into the same array would not appear.
  const rows = useMemo(() => threadRows(messages), [messages]);
  /** The newest message when the reader went up; null for whoever is there. */
  const [leftAt, setLeftAt] = useState<string | null>(null);
  // Closing changes only `visible`, so the photos and index stay in place while the viewer goes
  // away.
  const [viewed, setViewed] = useState({ photos: [] as string[], index: 0, visible: false });

  const toNewest = () => list.current?.scrollToOffset({ offset: 0, animated: true });
  const newest = messages.at(-1);
  // Holds an id only while the newest message is pending. When it is confirmed this becomes
  // undefined and the effect below does nothing; the next pending message brings another id and
  // scrolls again.
  const justWritten = newest?._pending ? newest.id : undefined;
  // STAY keeps the position of a reader who is far up, so a message that is just being sent needs
  // this explicit scroll to come into view.
  useEffect(() => {
    if (justWritten) toNewest();
  }, [justWritten]);

  // Keeps one identity across renders, so the bubbles do not get a new onPhoto each time.
  const view = useCallback(
    (message: ThreadMessage, index: number) =>
      setViewed({ photos: photosOf(message), index, visible: true }),
    [],
  );

  return (
    <View style={styles.page}>
      <FlatList
        ref={list}
        inverted
        data={rows}
        keyExtractor={keyOf}
        renderItem={({ item }) =>
          'day' in item ? (
            <Text accessibilityRole="header" style={styles.day}>
              {formatDateSeparator(item.day)}
            </Text>
          ) : (
            <Bubble
              message={item.message}
              own={item.message.sender_id === writerId}
              lastOfGroup={item.lastOfGroup}
              color={color}
              onPhoto={view}
              onHold={onHold}
              onRetry={onRetry}
            />
          )
        }
        maintainVisibleContentPosition={STAY}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={50}
        onScroll={({ nativeEvent }) => {
          // In an inverted list the offset grows towards the older messages: 120 still counts as
          // near, 121 as away.
          const away = nativeEvent.contentOffset.y > NEAR;
          // Sets state only when the limit is crossed, not on each scroll event. Leaving while
          // "m7" is newest stores "m7"; once "m8" arrives the ids differ and the dot appears.
          // Coming back within the limit resets to null. The empty string stands for a list
          // without messages, because null already means that the reader is at the newest.
          if (away !== (leftAt !== null)) setLeftAt(away ? (newest?.id ?? '') : null);
        }}
        onEndReached={older.loadMore}
        ListFooterComponent={
          <>
            {children}
            <NextPage {...older} />
          </>
        }
        initialNumToRender={20}
        contentContainerStyle={styles.content}
      />
      {leftAt !== null && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('messagerie.allerAuDernier')}
          hitSlop={6}
          onPress={toNewest}
          style={({ pressed }) => [styles.down, pressed && styles.pressed]}
        >
          <Icon name="chevron-down" size={22} color={color} />
          {newest?.id !== leftAt && <View style={[styles.dot, { backgroundColor: color }]} />}
        </Pressable>
      )}
      <PhotoViewer
        zoomable
        visible={viewed.visible}
        photos={viewed.photos}
        initialIndex={viewed.index}
        onClose={() => setViewed((now) => ({ ...now, visible: false }))}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { paddingHorizontal: 12, paddingVertical: 10 },
  day: {
    alignSelf: 'center',
    marginTop: 14,
    marginBottom: 8,
    fontSize: 12,
    fontWeight: '600',
    color: ink(T.placeholder),
  },
  down: {
    position: 'absolute',
    end: 12,
    bottom: 12,
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.card,
    boxShadow: '0 2px 8px rgba(0,0,0,0.16)',
  },
  dot: { position: 'absolute', top: 0, end: 0, width: 11, height: 11, borderRadius: 6 },
  pressed: { opacity: 0.6 },
});
