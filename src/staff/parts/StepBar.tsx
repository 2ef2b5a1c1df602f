/*
 * Puts a back and a forward arrow on either side of whatever the caller shows as the current step.
 * It keeps no position itself: the caller supplies the handlers, the labels and the end.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

/** Where an arrow leads. */
type Step = { label: string; onPress: () => void };

type Props = {
  back: Step;
  forward: Step;
  /** Beyond here lies the future. */
  atEnd: boolean;
  children: ReactNode;
};

/** Steps through days, months or years. */
export function StepBar({ back, forward, atEnd, children }: Props) {
  // `off` defaults to false and only the forward arrow passes it, so going back is never barred.
  // The label is for screen readers, as the icon has no text.
  const arrow = (
    icon: 'chevron-back' | 'chevron-forward',
    { label, onPress }: Step,
    off = false,
  ) => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled: off }}
      disabled={off}
      onPress={onPress}
      style={({ pressed }) => [styles.arrow, (pressed || off) && styles.faint]}
    >
      <Icon name={icon} size={22} color={T.blue} />
    </Pressable>
  );
  return (
    <View style={styles.bar}>
      {arrow('chevron-back', back)}
      <View style={styles.middle}>{children}</View>
      {arrow('chevron-forward', forward, atEnd)}
    </View>
  );
}

/**
 * Arrows of equal width keep the middle centred.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center' },
  arrow: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  faint: { opacity: 0.3 },
  middle: { flex: 1, alignItems: 'center' },
});
