import type { ComponentProps } from 'react';
import { Pressable } from 'react-native';

import { AnimatedPress } from './AnimatedPress';

type Props = ComponentProps<typeof AnimatedPress> & {
  variant: 'default' | 'journal';
  /** While pressed, in the default look. */
  opacity: number;
};

/** Shrinks under the thumb in the journal's look and pales in the default one. */
export const VariantPress = ({ variant, opacity, scaleDown, style, ...press }: Props) =>
  variant === 'journal' ? (
    <AnimatedPress {...press} scaleDown={scaleDown} style={style} />
  ) : (
    <Pressable {...press} style={({ pressed }) => [style, pressed && { opacity }]} />
  );
