import type { ReactNode } from 'react';
import {
  Pressable,
  type StyleProp,
  Switch as PlatformSwitch,
  type SwitchProps,
  View,
  type ViewStyle,
} from 'react-native';

import { T } from '@/theme/tokens';

// A browser has a property of its own for the thumb of a switch that is on.
const inBrowser = { activeThumbColor: T.card };

/** The platform's switch in the app's colours. */
export const Switch = ({
  color = T.green,
  ...props
}: Pick<SwitchProps, 'value' | 'onValueChange' | 'accessibilityLabel' | 'disabled'> & {
  color?: string;
}) => (
  <PlatformSwitch
    {...props}
    {...inBrowser}
    trackColor={{ false: T.g4, true: color }}
    thumbColor={T.card}
  />
);

/** What a switch shows that is being stored as "on" or "off": the press counts at once. */
export const switchedOn = (stored: boolean, doing: string | null | undefined) =>
  doing === 'on' || (doing !== 'off' && stored);

type LineProps = {
  label: string;
  hint?: string;
  value: boolean;
  onChange: (on: boolean) => void;
  color?: string;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** A line with a switch at its end, which answers wherever it is pressed. */
export const SwitchLine = ({ label, hint, value, onChange, color, style, children }: LineProps) => (
  <Pressable
    accessibilityRole="switch"
    aria-checked={value}
    accessibilityLabel={label}
    accessibilityHint={hint}
    onPress={() => onChange(!value)}
    style={style}
  >
    {children}
    <View aria-hidden importantForAccessibility="no-hide-descendants" pointerEvents="none">
      <Switch value={value} color={color} />
    </View>
  </Pressable>
);
