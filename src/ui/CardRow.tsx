import type { ReactNode } from 'react';
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';

import { R, S, T } from '@/theme/tokens';

type Props = Pick<PressableProps, 'accessibilityLabel' | 'accessibilityState'> & {
  first: boolean;
  last: boolean;
  /** Without it the row takes no press. */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** A row of a long list whose rows together look like one rounded card. */
export const CardRow = ({ first, last, onPress, style, children, ...spoken }: Props) => (
  <Pressable
    {...spoken}
    accessible={!!onPress}
    accessibilityRole={onPress && 'button'}
    disabled={!onPress}
    onPress={onPress}
    style={({ pressed }) => [
      styles.row,
      first && styles.first,
      last ? styles.last : styles.parted,
      style,
      pressed && styles.pressed,
    ]}
  >
    {children}
  </Pressable>
);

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
