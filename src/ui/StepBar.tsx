/*
 * Puts a back and a forward arrow on either side of whatever the caller shows. It knows nothing of
 * dates: the caller moves the period in each step's `onPress` and says through `atEnd` when to
 * stop.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { IconButton } from './IconButton';

/** Where an arrow leads. */
type Step = { label: string; onPress: () => void };

type Props = {
  back: Step;
  forward: Step;
  /** Beyond here lies the future. */
  atEnd?: boolean;
  children: ReactNode;
};

/** Steps through days, months or years. */
export function StepBar({ back, forward, atEnd = false, children }: Props) {
  // Only the forward arrow is given `off`; the back arrow falls to its default and stays enabled.
  const arrow = (
    icon: 'chevron-back' | 'chevron-forward',
    { label, onPress }: Step,
    off = false,
  ) => (
    <IconButton
      icon={icon}
      label={label}
      size={22}
      disabled={off}
      onPress={onPress}
      style={styles.arrow}
    />
  );
  return (
    <View style={styles.bar}>
      {arrow('chevron-back', back)}
      <View style={styles.middle}>{children}</View>
      {arrow('chevron-forward', forward, atEnd)}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center' },
  arrow: { width: 48, height: 48 },
  middle: { flex: 1, alignItems: 'center' },
});
