/*
 * Lets a number be raised or lowered by a fixed step, in a compact look or a wide one. The number
 * belongs to the caller: a press computes the next value from the current prop and reports it, and
 * the display follows when the new prop arrives.
 */
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';
import { Icon } from './Icon';

type Props = {
  value: number;
  onChange: (value: number) => void;
  min?: number;
  max?: number;
  step?: number;
  /** Such as "ml". */
  unit?: string;
  variant?: 'default' | 'journal';
};

/** A number between two buttons. `min` and `max` lie whole steps apart. */
export function Stepper({
  value,
  onChange,
  min = 0,
  max = 999,
  step = 1,
  unit,
  variant = 'default',
}: Props) {
  // The journal look stretches across its parent and sets the unit smaller than the figure. It
  // marks a blocked button by the icon's colour alone, where the default look also fades the
  // button.
  const journal = variant === 'journal';

  // `allowed` compares the value before the step, and the result is not clamped. With a step of 5
  // and a maximum of 10, 5 goes to 10 and stops there, but 8 would go to 13, so the value must
  // also lie whole steps from the limits.
  const button = (sign: '-' | '+', allowed: boolean) => (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityLabel={`${sign}${step}${unit ? ` ${unit}` : ''}`}
      accessibilityState={{ disabled: !allowed }}
      disabled={!allowed}
      scaleDown={0.9}
      onPress={() => onChange(sign === '+' ? value + step : value - step)}
      style={[styles.button, !journal && !allowed && styles.faint]}
    >
      <Icon
        name={sign === '+' ? 'add' : 'remove'}
        size={22}
        color={allowed ? T.blue : journal ? T.g3 : T.g4}
      />
    </AnimatedPress>
  );

  return (
    <View style={[styles.box, journal && styles.bar]}>
      {button('-', value > min)}
      {journal ? (
        <Text style={styles.figure}>
          {value}
          {unit && <Text style={styles.unit}> {unit}</Text>}
        </Text>
      ) : (
        <Text style={styles.value}>{unit ? `${value} ${unit}` : value}</Text>
      )}
      {button('+', value < max)}
    </View>
  );
}

/**
 * Digits of equal width and the minimum of 70 points keep the buttons in place when, say, 9
 * becomes 10.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  bar: {
    alignSelf: 'stretch',
    justifyContent: 'space-between',
    minHeight: 56,
    paddingHorizontal: 6,
  },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  faint: { opacity: 0.4 },
  value: {
    minWidth: 70,
    fontSize: 18,
    fontWeight: '600',
    fontVariant: ['tabular-nums'],
    textAlign: 'center',
    color: T.label,
  },
  figure: { fontSize: 24, fontWeight: '700', fontVariant: ['tabular-nums'], color: T.label },
  unit: { fontSize: 16, fontWeight: '400', color: ink(T.placeholder) },
});
