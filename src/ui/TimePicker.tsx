/*
 * Shows a time between a minus and a plus button and keeps no state of its own. On each render
 * `timeSteps` works out, from the value, the present minute of the day and the allowed past, where
 * either button would lead. A press only hands that ready result to `onChange`, and the parent
 * must pass it back as `value` for the display to move.
 */
import { StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';
import { Icon } from './Icon';
import { timeSteps, toMinutes } from './timeSteps';

type Props = {
  /** "09:05" */
  value: string;
  onChange: (value: string) => void;
  maxPastMinutes?: number;
};

/** Moves a time of today by five minutes, never into the future. */
export function TimePicker({ value, onChange, maxPastMinutes = 30 }: Props) {
  // Read on rendering, not by a timer: the limits stay as they are until something renders the
  // picker again.
  const now = new Date();
  const steps = timeSteps(value, toMinutes(now.getHours(), now.getMinutes()), maxPastMinutes);

  const button = (sign: '-' | '+', { enabled, result }: typeof steps.minus) => (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityLabel={`${sign}5 min`}
      accessibilityState={{ disabled: !enabled }}
      disabled={!enabled}
      scaleDown={0.9}
      onPress={() => {
        // The type lets a step have no result, so null is kept from the parent.
        if (result !== null) onChange(result);
      }}
      style={styles.button}
    >
      <Icon name={sign === '+' ? 'add' : 'remove'} size={22} color={enabled ? T.blue : T.g3} />
    </AnimatedPress>
  );

  return (
    <View style={styles.bar}>
      {button('-', steps.minus)}
      <View style={styles.time}>
        <Icon name="time-outline" size={18} color={T.placeholder} />
        <Text style={styles.text}>{value}</Text>
      </View>
      {button('+', steps.plus)}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 52,
    paddingHorizontal: 6,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  time: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  text: { fontSize: 20, fontWeight: '600', fontVariant: ['tabular-nums'], color: T.label },
});
