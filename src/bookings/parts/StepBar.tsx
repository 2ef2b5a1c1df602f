/*
 * Draws a title between two arrow buttons and reports the pressed direction. The span itself
 * belongs to the caller, who moves it in `onStep` and then passes a new title and note.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { IconButton } from '@/ui';

/**
 * Forward is 1, back is -1, so the value can be added to a position as it is.
 */
export type Direction = 1 | -1;

type Props = {
  title: string;
  /**
   * False is allowed so that a condition can be written in place; like '', it draws nothing.
   */
  note?: string | false;
  /** What the arrow of that direction leads to. */
  nameOf: (direction: Direction) => string;
  onStep: (direction: Direction) => void;
  /** Back to the present. */
  onTitle?: () => void;
};

/** Names a span of time and leads to its neighbours. */
export function StepBar({ title, note, nameOf, onStep, onTitle }: Props) {
  // Builds both arrows, so icon, spoken name and reported step come from one value and cannot
  // disagree.
  const arrow = (direction: Direction) => (
    <IconButton
      icon={direction === 1 ? 'chevron-forward' : 'chevron-back'}
      label={nameOf(direction)}
      size={22}
      onPress={() => onStep(direction)}
      style={styles.arrow}
    />
  );
  // The title acts as a button only when `onTitle` is given; otherwise it is disabled and has no
  // role.
  return (
    <View style={styles.bar}>
      {arrow(-1)}
      <Pressable
        accessibilityRole={onTitle && 'button'}
        disabled={!onTitle}
        onPress={onTitle}
        style={({ pressed }) => [styles.middle, pressed && styles.pressed]}
      >
        <Text accessibilityLiveRegion="polite" style={styles.title}>
          {title}
        </Text>
        {!!note && <Text style={styles.note}>{note}</Text>}
      </Pressable>
      {arrow(1)}
    </View>
  );
}

/**
 * `middle` takes the width left between the two arrows of 48, which keeps the title centred.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 8, paddingVertical: 4 },
  arrow: { width: 48, height: 48 },
  pressed: { opacity: 0.5 },
  middle: { flex: 1, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 17, fontWeight: '700', textAlign: 'center', color: T.label },
  note: { fontSize: 13, color: ink(T.placeholder) },
});
