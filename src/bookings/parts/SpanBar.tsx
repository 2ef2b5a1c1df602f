/*
 * Places a title between two arrows and reports which way was pressed. It knows no dates: the
 * caller names both neighbours, moves the span in `onStep` and passes the new title in.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { StepBar } from '@/ui';

/**
 * Signed, so it can be used as an amount: `WeekBar` hands it straight to `addWeeks`.
 */
export type Direction = 1 | -1;

type Props = {
  title: string;
  /**
   * Both false and '' draw no second line.
   */
  note?: string | false;
  /** What the arrow of that direction leads to. */
  labelOf: (direction: Direction) => string;
  onStep: (direction: Direction) => void;
  /** Back to the present. */
  onTitle?: () => void;
};

/** Names a span of time and leads to its neighbours. */
export function SpanBar({ title, note, labelOf, onStep, onTitle }: Props) {
  const step = (direction: Direction) => ({
    label: labelOf(direction),
    onPress: () => onStep(direction),
  });
  // Without `onTitle` the title is disabled and loses its button role. The live region lets a
  // screen reader announce the new title after a step.
  return (
    <View style={styles.bar}>
      <StepBar back={step(-1)} forward={step(1)}>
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
      </StepBar>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { paddingHorizontal: 8, paddingVertical: 4 },
  pressed: { opacity: 0.5 },
  middle: { alignSelf: 'stretch', minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  title: { fontSize: 17, fontWeight: '700', textAlign: 'center', color: T.label },
  note: { fontSize: 13, color: ink(T.placeholder) },
});
