/*
 * Draws a row of chips from a list of choices, either wrapping or scrolling sideways. It keeps no
 * choice itself: a press hands the id to `onChange`, and the chip changes its look once the parent
 * passes a new `selected`.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';

import type { Choice } from './choice';
import { Icon } from './Icon';

/**
 * `multi` settles the type of `selected`: a list of ids with it, otherwise one id or nothing. In
 * both cases `onChange` gets just the pressed id, also when that is chosen already, so adding or
 * removing it is up to the parent.
 */
type Props<Id extends string> = {
  items: readonly Choice<Id>[];
  onChange: (id: Id) => void;
  /** One line that scrolls sideways instead of wrapping. */
  scrollable?: boolean;
  /** The chosen one stands out in its full colour. */
  filled?: boolean;
} & ({ multi?: false; selected: Id | null | undefined } | { multi: true; selected: readonly Id[] });

/** Chips of which one or several are chosen. */
export function Pills<Id extends string>(props: Props<Id>) {
  const { items, onChange, scrollable = false, filled = false } = props;
  // Read from `props` itself, so that testing `multi` narrows the type of `selected`.
  const isSelected = (id: Id) =>
    props.multi ? props.selected.includes(id) : props.selected === id;

  const pills = items.map(({ id, label, icon, color = T.blue }) => {
    const selected = isSelected(id);
    // On a filled chip the text needs the card's colour, as its own would vanish in the
    // background. Unfilled, that is the same colour at 24 of 255, about 9 %.
    const onColor = filled ? T.card : color;
    const tone = selected ? onColor : T.placeholder;
    return (
      <Pressable
        key={id}
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityState={{ selected }}
        hitSlop={4}
        onPress={() => onChange(id)}
        style={({ pressed }) => [
          styles.pill,
          selected && { borderColor: color, backgroundColor: filled ? color : `${color}18` },
          pressed && styles.pressed,
        ]}
      >
        {icon && <Icon name={icon} size={15} color={tone} />}
        <Text style={[styles.label, { color: ink(tone) }, selected && styles.chosen]}>{label}</Text>
      </Pressable>
    );
  });

  // Only the scrolling row has an inset of its own, within the content, so chips can slide to the
  // edge.
  if (!scrollable) return <View style={[styles.row, styles.wrapping]}>{pills}</View>;
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      style={styles.scroll}
      contentContainerStyle={[styles.row, styles.inset]}
    >
      {pills}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0 },
  row: { flexDirection: 'row', gap: 8 },
  wrapping: { flexWrap: 'wrap' },
  inset: { paddingHorizontal: 16 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 36,
    paddingHorizontal: 14,
    paddingVertical: 7,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: T.separator,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.7 },
  label: { flexShrink: 1, fontSize: 14 },
  chosen: { fontWeight: '600' },
});
