import { type ReactNode, useLayoutEffect, useRef } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

const ENTRANCE = 300;
/** Those behind this place come in with the first one. */
const LAST = 20;
const WHOLE = ENTRANCE + LAST * 50;

/**
 * Milliseconds since the last answer. One clock for a whole list, so that a row scrolled into sight
 * later stands there at once. With `early`, what was drawn before the first answer stays.
 */
export function useEntrance(answer: unknown, early = false) {
  const clock = useSharedValue(0);
  const before = useRef<unknown>(null);
  useLayoutEffect(() => {
    const stands = early && before.current === undefined;
    before.current = answer;
    if (stands) return;
    clock.set(0);
    clock.set(withTiming(WHOLE, { duration: WHOLE, easing: Easing.linear }));
  }, [answer, clock, early]);
  return clock;
}

type Props = {
  clock: SharedValue<number>;
  index: number;
  /** Milliseconds after the one before. */
  apart?: number;
  /** How far it rises, in points. */
  rise: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** Fades in while it rises into its place, a little after the one before. */
export function Entering({ clock, index, apart = 40, rise, style, children }: Props) {
  const start = (index < LAST ? index : 0) * apart;
  const entrance = useAnimatedStyle(() => {
    const shown = Math.min(1, Math.max(0, (clock.get() - start) / ENTRANCE));
    return { opacity: shown, transform: [{ translateY: rise * (1 - shown) }] };
  });
  return <Animated.View style={[style, entrance]}>{children}</Animated.View>;
}
