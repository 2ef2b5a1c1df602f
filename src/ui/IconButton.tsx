/*
 * Draws one icon as a button and gives its label to screen readers. The caller's press props are
 * spread first, so the role, label and styles set here stay in force.
 */
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';

import { T } from '@/theme/tokens';

import { Icon, type IconName } from './Icon';

type Props = Pick<PressableProps, 'onPress' | 'disabled' | 'hitSlop'> & {
  icon: IconName;
  /** Read aloud. */
  label: string;
  size?: number;
  color?: string;
  /** The box of the button; else it is as small as its icon and takes presses around it. */
  style?: StyleProp<ViewStyle>;
};

/**
 * Without a `style`, the press area grows to 48 points: an icon of 24 gets (48 - 24) / 2 = 12 on
 * each side. A `hitSlop` from the caller replaces this default.
 */
export const IconButton = ({
  icon,
  label,
  size = 24,
  color = T.blue,
  style,
  hitSlop = style ? undefined : (48 - size) / 2,
  ...press
}: Props) => (
  <Pressable
    {...press}
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={hitSlop}
    style={({ pressed }) => [
      styles.button,
      style,
      press.disabled && styles.disabled,
      pressed && styles.pressed,
    ]}
  >
    <Icon name={icon} size={size} color={color} />
  </Pressable>
);

const styles = StyleSheet.create({
  button: { alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.4 },
  pressed: { opacity: 0.5 },
});
