import { Switch as PlatformSwitch, type SwitchProps } from 'react-native';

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
