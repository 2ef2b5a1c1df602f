/*
 * Draws one row at a time, so that a long list can still look like a single card: the outer rows
 * bring the rounded corners, and each row but the last brings the line below it. The caller has to
 * say where a row stands.
 */
import type { ReactNode } from 'react';
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';

import { R, S, T } from '@/theme/tokens';

type Props = Pick<PressableProps, 'accessibilityLabel' | 'accessibilityState'> & {
  /**
   * A lone row is both first and last: it gets all four corners and no line.
   */
  first: boolean;
  last: boolean;
  /** Without it the row takes no press; what stands in it may. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** A row of a long list whose rows together look like one rounded card. */
export function CardRow({ first, last, onPress, style, children, ...spoken }: Props) {
  // The caller's style comes after the row's own and can override it.
  const look = [styles.row, first && styles.first, last ? styles.last : styles.parted, style];
  // A plain view here, so the accessibility label and state are not passed on.
  if (!onPress) return <View style={look}>{children}</View>;
  return (
    <Pressable
      {...spoken}
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [look, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    marginHorizontal: 16,
    paddingHorizontal: 14,
    paddingVertical: 10,
    backgroundColor: T.card,
  },
  first: { borderTopStartRadius: R.card, borderTopEndRadius: R.card },
  last: { borderBottomStartRadius: R.card, borderBottomEndRadius: R.card },
  parted: { borderBottomWidth: S.separator, borderBottomColor: T.separator },
  pressed: { opacity: 0.6 },
});
