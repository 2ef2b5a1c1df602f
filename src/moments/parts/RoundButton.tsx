/*
 * A round icon button that swaps its icon for a spinner and ignores presses while `busy`. The
 * circle is 36 across, and `hitSlop` widens the touch area to 42 by 48.
 */
import { ActivityIndicator, Pressable, StyleSheet } from 'react-native';

import { Icon, type IconName } from '@/ui';

type Props = {
  icon: IconName;
  /**
   * Must be a six-digit hex colour, because two alpha digits are appended for the background: hex
   * 15 is 21 of 255, about 8 percent. A colour name or `rgba()` would break there.
   */
  color: string;
  label: string;
  busy?: boolean;
  onPress: () => void;
};

/** One of the actions at the end of a screen's header. */
export const RoundButton = ({ icon, color, label, busy = false, onPress }: Props) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    accessibilityState={{ busy }}
    disabled={busy}
    hitSlop={{ top: 6, bottom: 6, left: 3, right: 3 }}
    onPress={onPress}
    style={({ pressed }) => [
      styles.button,
      { backgroundColor: `${color}15` },
      pressed && styles.pressed,
    ]}
  >
    {busy ? (
      <ActivityIndicator size="small" color={color} />
    ) : (
      <Icon name={icon} size={20} color={color} />
    )}
  </Pressable>
);

const styles = StyleSheet.create({
  button: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.6 },
});
