import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps } from 'react';
import type { ColorValue } from 'react-native';

import { isRTL } from '@/device/direction';

export type IconName = ComponentProps<typeof Ionicons>['name'];

type Props = { name: IconName; size?: number; color?: ColorValue };

const POINTS_ALONG_THE_TEXT =
  /^(chevron|arrow|caret|play)-(back|forward)|^(return|enter|exit|log|send|arrow-(undo|redo))\b/;
const TURNED = { transform: [{ scaleX: -1 }] };

/** A glyph of the icon font. Arrows that mean "back" or "on" turn by themselves from right to left. */
export const Icon = ({ name, size, color }: Props) => (
  <Ionicons
    name={name}
    size={size}
    // The icon package does not know React Native's own colour type.
    color={color as string | undefined}
    style={isRTL && POINTS_ALONG_THE_TEXT.test(name) && TURNED}
  />
);
