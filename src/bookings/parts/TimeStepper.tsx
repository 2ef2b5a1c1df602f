/*
 * Shows a time as two wheels, each with an arrow above and below its number. A press sends the
 * current `value`, the unit and the direction through `turnTime` and hands the result to
 * `onChange`. No time is kept here, so the wheels move only when the caller passes the new value
 * back.
 */
import { StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

import { turnTime } from '../gardeSlot';

type Props = {
  /** Names the buttons. */
  label: string;
  /** "16:30" */
  value: string;
  /**
   * Gets the whole time, not just the part that was turned.
   */
  onChange: (value: string) => void;
};

/** A time that is turned like two wheels, never typed. */
export function TimeStepper({ label, value, onChange }: Props) {
  const wheel = (unit: 'hours' | 'minutes', text: string) => {
    // The spoken steps of 1 h and 5 min are written out here and must match what `turnTime` does.
    const turn = (direction: 1 | -1) => (
      <AnimatedPress
        accessibilityRole="button"
        accessibilityLabel={`${label} ${direction === 1 ? '+' : '−'}${unit === 'hours' ? '1 h' : '5 min'}`}
        scaleDown={0.9}
        onPress={() => onChange(turnTime(value, unit, direction))}
        style={styles.turn}
      >
        <Icon name={direction === 1 ? 'chevron-up' : 'chevron-down'} size={22} color={T.blue} />
      </AnimatedPress>
    );
    return (
      <View style={styles.wheel}>
        {turn(1)}
        <Text maxFontSizeMultiplier={1.2} style={styles.number}>
          {text}
        </Text>
        {turn(-1)}
      </View>
    );
  };
  // "16:30" gives "16" and "30"; a value without a colon leaves the minutes empty instead of
  // undefined.
  const [hours = '', minutes = ''] = value.split(':');
  return (
    <View style={styles.box}>
      {wheel('hours', hours)}
      <Text style={styles.number}>:</Text>
      {wheel('minutes', minutes)}
    </View>
  );
}

const styles = StyleSheet.create({
  // Clocks are read from the left in Arabic too.
  box: {
    direction: 'ltr',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  wheel: { alignItems: 'center' },
  turn: { width: 56, height: 44, alignItems: 'center', justifyContent: 'center' },
  number: { fontSize: 26, fontWeight: '700', fontVariant: ['tabular-nums'], color: T.label },
});
