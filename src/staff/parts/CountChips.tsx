/*
 * Draws a sideways-scrolling row of filter chips: a label and, once it is known, a count in a
 * badge. No state is held here. A tap hands the chip's id to onChoose, and the highlight moves
 * when the caller renders again with a new chosen. The Id parameter ties chips, chosen and
 * onChoose together, so a caller with a union of ids gets that same union back.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { AnimatedPress } from '@/ui';

type Chip<Id extends string> = {
  id: Id;
  label: string;
  /** None yet: the label stands alone. */
  count: number | string | undefined;
  /**
   * A six-digit hex colour, because two alpha digits are glued on for the unselected badge:
   * '#112233' becomes '#11223315', about 8% opaque. A named or rgb() colour would turn into an
   * invalid string.
   */
  color: string;
};

type Props<Id extends string> = {
  chips: readonly Chip<Id>[];
  chosen: Id;
  onChoose: (id: Id) => void;
};

/** Filters that tell how many each of them lets through. */
export const CountChips = <Id extends string>({ chips, chosen, onChoose }: Props<Id>) => (
  <ScrollView
    horizontal
    keyboardShouldPersistTaps="handled"
    showsHorizontalScrollIndicator={false}
    style={styles.scroll}
    contentContainerStyle={styles.row}
  >
    {chips.map(({ id, label, count, color }) => {
      // The id is also the React key, so it has to be unique in the row. A chosen id that matches
      // no chip leaves the whole row unfilled.
      const selected = id === chosen;
      return (
        <AnimatedPress
          key={id}
          accessibilityRole="button"
          accessibilityLabel={count === undefined ? label : `${label} ${count}`}
          accessibilityState={{ selected }}
          hitSlop={4}
          scaleDown={0.95}
          onPress={() => onChoose(id)}
          style={[
            styles.chip,
            count === undefined && styles.alone,
            selected && { backgroundColor: color },
          ]}
        >
          <Text style={[styles.label, selected && styles.onColor]}>{label}</Text>
          {count !== undefined && (
            <View
              style={[styles.badge, { backgroundColor: selected ? `${T.card}40` : `${color}15` }]}
            >
              <Text style={[styles.count, { color: ink(selected ? T.card : color) }]}>{count}</Text>
            </View>
          )}
        </AnimatedPress>
      );
    })}
  </ScrollView>
);

/**
 * The end padding is 8 beside a badge and 14 without one: alone comes after chip in the style
 * array and overrides it. flexGrow 0 stops the ScrollView from taking the spare height of a
 * column.
 */
const styles = StyleSheet.create({
  scroll: { flexGrow: 0 },
  row: { gap: 8, paddingHorizontal: 16 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 38,
    paddingStart: 14,
    paddingEnd: 8,
    borderRadius: 19,
    backgroundColor: T.card,
  },
  alone: { paddingEnd: 14 },
  label: { fontSize: 14, fontWeight: '600', color: T.secondary },
  onColor: { color: T.card },
  badge: {
    minWidth: 24,
    alignItems: 'center',
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 11,
  },
  count: { fontSize: 12, fontWeight: '700', fontVariant: ['tabular-nums'] },
});
