/*
 * Draws one notification as a pressable row that can be dragged left to uncover a delete button.
 * The notification's module gives the icon and colour, while its unread flag strengthens the
 * title, tint and time and adds a dot. A press is passed on as an opening unless a drag has begun
 * and the row has not closed since; a ref carries that between the swipe callbacks and the press.
 * The swipe position reaches the delete button as a shared value, which drives its scale.
 */
import { memo, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import ReanimatedSwipeable from 'react-native-gesture-handler/ReanimatedSwipeable';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

import { ink, R, S, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

import { type AppNotification, notificationLook, notificationTime } from '../notification';

/**
 * Used for the button's width, the range of its growth and the opening threshold (80 / 2 = 40). If
 * the width and the range differed, the content would reach full size before or after the button
 * is fully uncovered.
 */
const ACTION_WIDTH = 80;

type Props = {
  notification: AppNotification;
  /**
   * Handed in and not read here, so under memo a new day reaches the written time as a changed
   * prop.
   */
  today: string;
  /**
   * Both handlers receive the notification, so a list can give the same function to all rows and
   * memo can skip those that did not change.
   */
  onOpen: (notification: AppNotification) => void;
  onDelete: (notification: AppNotification) => void;
};

/** A tap opens what the notification is about; dragged to the left, it can be deleted. */
export const NotificationRow = memo(function NotificationRow({
  notification,
  today,
  onOpen,
  onDelete,
}: Props) {
  const { t } = useTranslation();
  const { title, body, module, is_read, is_urgent, created_at } = notification;
  // The colour must be a six-digit hex value, because two alpha digits are appended to it below:
  // 0A is 10/255, about 4 %, behind an unread row, and 20 is 32/255, about 13 %, behind its icon.
  const { icon, color } = notificationLook(module);
  // Serves both the uncovered button and the accessibility action, so a screen reader can delete
  // without the swipe.
  const remove = () => onDelete(notification);
  // A browser's mouse ends a drag with a press.
  const dragged = useRef(false);
  return (
    <ReanimatedSwipeable
      friction={2}
      rightThreshold={ACTION_WIDTH / 2}
      overshootRight={false}
      onSwipeableOpenStartDrag={() => {
        // A ref and not state: the press handler reads it when pressed, and nothing drawn depends
        // on it.
        dragged.current = true;
      }}
      onSwipeableClose={() => {
        // Until the row has closed, a press on it opens nothing.
        dragged.current = false;
      }}
      renderRightActions={(_, offset) => <DeleteAction offset={offset} onPress={remove} />}
    >
      <View style={styles.cover}>
        <AnimatedPress
          accessibilityRole="button"
          accessibilityActions={[{ name: 'delete', label: t('common.delete') }]}
          onAccessibilityAction={remove}
          scaleDown={0.98}
          onPress={() => !dragged.current && onOpen(notification)}
          style={[styles.row, !is_read && { backgroundColor: `${color}0A` }]}
        >
          <View style={[styles.tile, { backgroundColor: color + (is_read ? '12' : '20') }]}>
            <Icon name={icon} size={20} color={color} />
          </View>
          <View style={styles.texts}>
            <View style={styles.heading}>
              <Text numberOfLines={1} style={[styles.title, !is_read && styles.unread]}>
                {title}
              </Text>
              {is_urgent && <Text style={styles.urgent}>{t('notif.urgent')}</Text>}
            </View>
            <Text numberOfLines={2} style={styles.body}>
              {body}
            </Text>
          </View>
          <View style={styles.end}>
            <Text style={[styles.time, !is_read && { color: ink(color) }]}>
              {notificationTime(created_at, today, t)}
            </Text>
            {!is_read && <View style={[styles.dot, { backgroundColor: color }]} />}
          </View>
        </AnimatedPress>
      </View>
    </ReanimatedSwipeable>
  );
});

type DeleteActionProps = { offset: SharedValue<number>; onPress: () => void };

/**
 * A component of its own because it calls hooks, which the renderRightActions callback may not do.
 */
function DeleteAction({ offset, onPress }: DeleteActionProps) {
  const { t } = useTranslation();
  // The offset turns negative as the row moves left, hence the minus sign. At -40 the scale is
  // 0.75, at -80 it is 1, and the clamp keeps it from growing further.
  const growing = useAnimatedStyle(() => ({
    transform: [{ scale: interpolate(-offset.get(), [0, ACTION_WIDTH], [0.5, 1], 'clamp') }],
  }));
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={styles.delete}>
      <Animated.View style={[styles.deleteContent, growing]}>
        <Icon name="trash-outline" size={20} color={T.card} />
        <Text maxFontSizeMultiplier={1.3} style={styles.deleteText}>
          {t('common.delete')}
        </Text>
      </Animated.View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  // Hides the action while the row is closed.
  cover: { backgroundColor: T.bg, borderBottomWidth: S.separator, borderBottomColor: T.g5 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 72,
    paddingHorizontal: 16,
    paddingVertical: 12,
  },
  tile: {
    width: 40,
    height: 40,
    borderRadius: R.cell,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1, gap: 2 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontSize: 15, fontWeight: '500', color: T.label },
  unread: { fontWeight: '700' },
  urgent: {
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 11,
    fontWeight: '700',
    color: T.card,
    backgroundColor: T.red,
  },
  body: { fontSize: 14, lineHeight: 19, color: T.secondary },
  end: { alignSelf: 'stretch', alignItems: 'flex-end', gap: 8, paddingTop: 2 },
  time: { fontSize: 12, color: ink(T.placeholder) },
  dot: { width: 9, height: 9, borderRadius: 5 },
  delete: {
    width: ACTION_WIDTH,
    // Else it shines through where a row's height is no whole pixel.
    marginVertical: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.red,
  },
  deleteContent: { alignItems: 'center', gap: 4 },
  deleteText: { fontSize: 12, fontWeight: '600', color: T.card },
});
