/*
 * Shows a list of tasks as one line whose items roll past, and the same list in full in a bottom
 * sheet. The line is a window one item high over a taller column, and a timer moves that column up
 * step by step. Rolling stops while the sheet is open, the screen is out of focus or the phone
 * asks for less motion. An item's own action runs only from the sheet; a press on the line just
 * opens it.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AccessibilityInfo, StyleSheet, Text, View } from 'react-native';
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import { ink, R, S, T } from '@/theme/tokens';
import { AnimatedPress, BottomSheet, Icon, type IconName } from '@/ui';

import { afterSheet } from './afterSheet';

export type TickerItem = {
  /**
   * Must be unique in the list: it is the React key, and the joined keys tell the rolling column
   * when to begin again.
   */
  key: string;
  icon: IconName;
  /** Six digits, so that a tint can be made of it. */
  color: string;
  title: string;
  subtitle?: string;
  /** A short name of what a press does. */
  cta?: string;
  /**
   * Called by way of afterSheet, once the sheet has been told to close.
   */
  onPress: () => void;
};

type Props = {
  /** In the order in which they are shown. */
  items: readonly TickerItem[];
};

/**
 * Shared by the window, each item in it and the length of a step. If one of them differed, the
 * column would come to rest between two items.
 */
const HEIGHT = 40;
/**
 * Counted from the start of one step to the start of the next, so an item stands still for about
 * 2550 ms. It has to stay longer than the step's duration.
 */
const STEP_EVERY_MS = 3000;
const STEP = {
  duration: 450,
  easing: Easing.bezier(0.65, 0, 0.35, 1),
  // The line itself stands still where the phone asks for less motion.
  reduceMotion: ReduceMotion.Never,
};

/** What there is to do, one thing at a time; a press lists it all. */
export function ReminderTicker({ items }: Props) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  // Stands before the return for an empty list, because hooks must run in the same order on each
  // render. The keys go in as one string, so a new array with the same keys does not start the
  // column over.
  const rolling = useRolling(items.map(({ key }) => key).join(), items.length, open);
  const [first] = items;
  if (!first) return null;

  const several = items.length > 1;
  // A screen reader gets the heading, the number and all the titles at once, since the visible
  // line shows only one item at a time.
  const label = [
    t('home.aFaire'),
    items.length,
    items.map(({ title }) => title).join(t('journal.listSeparator')),
  ];
  return (
    <>
      <AnimatedPress
        accessibilityRole="button"
        accessibilityLabel={label.join(' · ')}
        scaleDown={0.98}
        onPress={() => setOpen(true)}
        style={styles.line}
      >
        <View style={styles.window}>
          <Animated.View style={rolling}>
            {items.map((item) => (
              <LineItem key={item.key} item={item} />
            ))}
            {/* The last step ends on it; the jump back to the top is then not seen. */}
            {several && <LineItem item={first} />}
          </Animated.View>
        </View>
        {several && (
          <Text maxFontSizeMultiplier={1.2} style={styles.count}>
            {items.length}
          </Text>
        )}
        <Icon name="chevron-forward" size={15} color={T.g3} />
      </AnimatedPress>
      <BottomSheet visible={open} onClose={() => setOpen(false)} title={t('home.aFaire')}>
        {items.map((item, index) => (
          <SheetItem
            key={item.key}
            item={item}
            first={index === 0}
            last={index === items.length - 1}
            onPress={() => {
              // The sheet is told to close before the item's action is handed on, as that action
              // may open something of its own.
              setOpen(false);
              afterSheet(item.onPress);
            }}
          />
        ))}
        <Text style={styles.hint}>{t('home.aFaireTri')}</Text>
      </BottomSheet>
    </>
  );
}

/** The column of items that moves up by one every three seconds. */
function useRolling(keys: string, count: number, paused: boolean) {
  const lessMotion = useLessMotion();
  const [focused, setFocused] = useState(true);
  // The callback has to stay the same between renders. A new one each time would make the focus
  // effect clean up and run again, and both of these set state.
  useFocusEffect(
    useCallback(() => {
      setFocused(true);
      return () => setFocused(false);
    }, []),
  );

  const offset = useSharedValue(0);
  const current = useRef(0);
  // A changed list begins at its first item. A mere pause does not come through here, so the
  // column goes on afterwards from where it stood.
  useEffect(() => {
    current.current = 0;
    offset.set(0);
  }, [keys, offset]);

  // A single item has nothing to roll to, and no copy of it is drawn below.
  const runs = count > 1 && focused && !paused && !lessMotion;
  useEffect(() => {
    if (!runs) return;
    const timer = setInterval(() => {
      // With three items the steps go to -40, -80 and -120. At -120 the copy of the first item is
      // in the window, so the index is already 0 again, and the offset follows once the step has
      // ended.
      const next = current.current + 1;
      const round = next >= count;
      current.current = round ? 0 : next;
      offset.set(
        withTiming(-next * HEIGHT, STEP, (finished) => {
          // A step that was cut short, as by the reset for a new list, reports finished as false
          // and must not move the column.
          if (finished && round) offset.set(0);
        }),
      );
    }, STEP_EVERY_MS);
    // Stops further steps only; one that is under way still runs to its end, so a pause leaves no
    // item half shown.
    return () => clearInterval(timer);
  }, [runs, count, offset]);

  return useAnimatedStyle(() => ({ transform: [{ translateY: offset.get() }] }));
}

/** Follows the phone's setting also while the app runs. */
function useLessMotion() {
  // Motion is allowed until the phone has answered, and stays so if the question fails.
  const [less, setLess] = useState(false);
  useEffect(() => {
    AccessibilityInfo.isReduceMotionEnabled().then(setLess, () => {});
    const setting = AccessibilityInfo.addEventListener('reduceMotionChanged', setLess);
    return () => setting.remove();
  }, []);
  return less;
}

/**
 * The two digits added to the colour are its opacity: hex 16 is 22 of 255, about 9%. A colour in
 * any form but six hex digits would break here.
 */
const Tile = ({ item: { icon, color } }: { item: TickerItem }) => (
  <View style={[styles.tile, { backgroundColor: `${color}16` }]}>
    <Icon name={icon} size={17} color={color} />
  </View>
);

/**
 * Has to fit into the fixed height with enlarged letters too. The two line heights make 32, at
 * most 38.4 with the multiplier of 1.2, and the gap of 1 brings that to 39.4 of 40.
 */
const LineItem = ({ item }: { item: TickerItem }) => (
  <View style={styles.lineItem}>
    <Tile item={item} />
    <View style={styles.texts}>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={1.2}
        style={[styles.lineTitle, { color: ink(item.color) }]}
      >
        {item.title}
      </Text>
      {!!item.subtitle && (
        <Text numberOfLines={1} maxFontSizeMultiplier={1.2} style={styles.lineSubtitle}>
          {item.subtitle}
        </Text>
      )}
    </View>
  </View>
);

/**
 * The first row stands out by a coloured title and a filled button, the last one has no line below
 * it. In a list of one item both are true.
 */
type SheetItemProps = { item: TickerItem; first: boolean; last: boolean; onPress: () => void };

const SheetItem = ({ item, first, last, onPress }: SheetItemProps) => (
  <AnimatedPress
    accessibilityRole="button"
    scaleDown={0.98}
    onPress={onPress}
    style={[styles.row, !last && styles.separated]}
  >
    <Tile item={item} />
    <View style={styles.texts}>
      <Text numberOfLines={2} style={[styles.title, first && { color: ink(item.color) }]}>
        {item.title}
      </Text>
      {!!item.subtitle && (
        <Text numberOfLines={2} style={styles.subtitle}>
          {item.subtitle}
        </Text>
      )}
    </View>
    {item.cta ? (
      <Text
        style={[
          styles.cta,
          first ? [styles.filled, { backgroundColor: item.color }] : { color: ink(item.color) },
        ]}
      >
        {item.cta}
      </Text>
    ) : (
      <Icon name="chevron-forward" size={15} color={T.g3} />
    )}
  </AnimatedPress>
);

/**
 * The window must clip, or the whole column would show. The count and the filled button clip as
 * well, so that their background follows the round corners.
 */
const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginHorizontal: 16,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  window: { flex: 1, height: HEIGHT, overflow: 'hidden' },
  lineItem: { flexDirection: 'row', alignItems: 'center', gap: 10, height: HEIGHT },
  tile: { width: 32, height: 32, borderRadius: 9, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 1 },
  lineTitle: { fontSize: 14, lineHeight: 18, fontWeight: '700' },
  lineSubtitle: { fontSize: 12, lineHeight: 14, color: ink(T.placeholder) },
  count: {
    minWidth: 22,
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 11,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '700',
    textAlign: 'center',
    color: T.secondary,
    backgroundColor: T.g6,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 56, paddingVertical: 10 },
  separated: { borderBottomWidth: S.separator, borderBottomColor: T.separator },
  title: { fontSize: 15, fontWeight: '600', color: T.label },
  subtitle: { fontSize: 13, color: ink(T.placeholder) },
  cta: { flexShrink: 1, maxWidth: '40%', fontSize: 13, fontWeight: '700' },
  filled: {
    paddingHorizontal: 12,
    paddingVertical: 7,
    borderRadius: 16,
    overflow: 'hidden',
    textAlign: 'center',
    color: T.card,
  },
  hint: { marginTop: 12, fontSize: 12, color: ink(T.placeholder), textAlign: 'center' },
});
