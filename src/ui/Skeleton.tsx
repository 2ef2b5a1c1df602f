/*
 * Draws grey placeholder blocks that fade in and out. The provider keeps the opacity in a shared
 * value and hands it down by context, where the blocks read it in animated styles, without
 * rendering again on every frame.
 */
import { createContext, type ReactNode, useContext, useEffect } from 'react';
import type { DimensionValue, StyleProp, ViewStyle } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

import { T } from '@/theme/tokens';

const Pulse = createContext<SharedValue<number> | null>(null);

/** Lets all blocks below it pulse in step, on one animation. */
export function SkeletonProvider({ children }: { children?: ReactNode }) {
  const pulse = useSharedValue(0.3);
  useEffect(() => {
    const beat = { duration: 900 };
    // One round takes 1.8 seconds, 900 ms up and 900 ms down. It ends at the 0.3 it began with, so
    // the endless repeat shows no jump.
    pulse.set(withRepeat(withSequence(withTiming(0.8, beat), withTiming(0.3, beat)), -1));
  }, [pulse]);
  return <Pulse value={pulse}>{children}</Pulse>;
}

export const Skeleton = SkeletonProvider;

type BoxProps = {
  width?: DimensionValue;
  height?: number;
  borderRadius?: number;
  style?: StyleProp<ViewStyle>;
};

/** A grey block in the place of an icon, a text or a picture. */
export function SkeletonBox(props: BoxProps) {
  const pulse = useContext(Pulse);
  // A box with no provider above it wraps itself in one; the inner box then finds the pulse, which
  // ends the recursion.
  if (pulse) return <Block {...props} pulse={pulse} />;
  return (
    <SkeletonProvider>
      <SkeletonBox {...props} />
    </SkeletonProvider>
  );
}

type BlockProps = BoxProps & { pulse: SharedValue<number> };

function Block({ width = '100%', height = 16, borderRadius = 8, style, pulse }: BlockProps) {
  const pulsing = useAnimatedStyle(() => ({ opacity: pulse.get() }));
  return (
    <Animated.View
      style={[{ width, height, borderRadius, backgroundColor: T.g5 }, style, pulsing]}
    />
  );
}
