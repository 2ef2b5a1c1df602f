/*
 * Draws a labelled button with an optional icon and a spinner while something is under way. Being
 * busy and being disabled both block the press and are both told to screen readers, but only being
 * disabled makes the button paler.
 */
import {
  ActivityIndicator,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type ViewStyle,
} from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import { Icon, type IconName } from './Icon';

type Props = {
  label: string;
  onPress: () => void;
  icon?: IconName;
  color?: string;
  /**
   * Icon and spinner take this colour as it is, while the label's goes through ink first.
   */
  textColor?: string;
  /** Takes no press and shows a spinner: over the label, whose room it keeps, or beside it. */
  loading?: boolean | 'beside';
  disabled?: boolean;
  /** "link" when it leaves the app. */
  role?: 'button' | 'link';
  style?: StyleProp<ViewStyle>;
};

/**
 * With loading set to true, icon and label turn transparent instead of being left out, so the
 * button keeps its width under the spinner. With "beside" the spinner takes the icon's place and
 * the label stays readable. The caller's style comes last and wins over the button's own.
 */
export const Button = ({
  label,
  onPress,
  icon,
  color = T.blue,
  textColor = T.card,
  loading = false,
  disabled = false,
  role = 'button',
  style,
}: Props) => (
  <Pressable
    accessibilityRole={role}
    accessibilityLabel={label}
    accessibilityState={{ busy: !!loading, disabled: disabled || !!loading }}
    disabled={disabled || !!loading}
    onPress={onPress}
    style={({ pressed }) => [
      styles.button,
      { backgroundColor: color },
      pressed && styles.pressed,
      disabled && styles.disabled,
      style,
    ]}
  >
    {loading === 'beside' ? (
      <ActivityIndicator size={16} color={textColor} />
    ) : (
      icon && <Icon name={icon} size={16} color={loading ? 'transparent' : textColor} />
    )}
    <Text style={[styles.label, { color: loading === true ? 'transparent' : ink(textColor) }]}>
      {label}
    </Text>
    {loading === true && (
      <ActivityIndicator size="small" color={textColor} style={StyleSheet.absoluteFill} />
    )}
  </Pressable>
);

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 48,
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderRadius: R.cell,
  },
  pressed: { opacity: 0.8 },
  disabled: { opacity: 0.5 },
  label: { flexShrink: 1, fontSize: 15, fontWeight: '600', textAlign: 'center' },
});
