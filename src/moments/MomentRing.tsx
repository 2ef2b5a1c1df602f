/*
 * Draws a ring around whatever children it is given: a colour gradient for "unseen", a thinner
 * grey line for "seen", nothing for "none". The ring lies on its own layer filling the box behind
 * the picture, so it can turn while the picture and the count badge stand still. A shared angle,
 * looped in an effect, drives that layer through an animated style. The outer box measures size in
 * each state; what the ring takes is subtracted from the room left for the children.
 */
import { type ReactNode, useEffect, useId } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

import { MOMENT_RING_COLORS, T } from '@/theme/tokens';

type Props = {
  state: 'none' | 'unseen' | 'seen';
  size: number;
  /** Of the corners of a square picture; a round one by default. */
  radius?: number;
  /** How many are new. */
  count?: number;
  loading?: boolean;
  ringWidth?: number;
  gap?: number;
  children: ReactNode;
};

const TURN_MS = 700;
/**
 * Matched by index to MOMENT_RING_COLORS, so the two lists must keep the same length.
 */
const STOPS = ['0%', '55%', '100%'];

/** Turns while something is awaited, unless the person wants less motion. */
function useTurning(turning: boolean) {
  const still = useReducedMotion();
  const angle = useSharedValue(0);
  useEffect(() => {
    // Leaving here registers no cleanup, and none is needed: the cleanup of the turn before has
    // already put the angle back to 0.
    if (!turning || still) return;
    // The count of -1 repeats without end. Each round jumps from 360 back to 0, which looks the
    // same, and the linear easing keeps the speed even across that jump.
    angle.set(withRepeat(withTiming(360, { duration: TURN_MS, easing: Easing.linear }), -1));
    return () => {
      cancelAnimation(angle);
      angle.set(0);
    };
  }, [turning, still, angle]);
  return useAnimatedStyle(() => ({ transform: [{ rotate: `${angle.get()}deg` }] }));
}

/** Around a child's picture: coloured while there are new Moments, grey when all were seen. */
export function MomentRing({
  state,
  size,
  radius,
  count = 0,
  loading = false,
  ringWidth = 2.5,
  gap = 2.5,
  children,
}: Props) {
  // Several rings can be on screen, so each needs a gradient id of its own. What useId returns may
  // hold characters that would break url(#...), hence letters and digits alone.
  const gradient = `mr${useId().replace(/[^a-zA-Z0-9]/g, '')}`;
  const round = radius === undefined;
  // A square ring stays still even while loading, since turning it would swing its corners out of
  // the box.
  const turned = useTurning(loading && round);
  const unseen = state === 'unseen';
  const stroke = {
    fill: 'none',
    stroke: unseen ? `url(#${gradient})` : T.g3,
    strokeWidth: unseen ? ringWidth : Math.max(1, ringWidth - 1),
  };
  // With size 60 and the defaults, 60 - 2 * (2.5 + 2.5) leaves 50 for the picture. The thinner
  // grey line of 1.5 changes nothing here, so the picture keeps its size when "unseen" becomes
  // "seen".
  const inner = state === 'none' ? size : size - 2 * (ringWidth + gap);
  // A stroke is centred on its path, so the shapes are drawn half a ringWidth inside the box: at
  // size 60 the circle has radius 28.75 and its outer edge reaches 30. The corner radius of the
  // square one grows by the gap and half the stroke, to stay parallel to the picture's corners.
  return (
    <View style={[styles.centred, { width: size, height: size }]}>
      {state !== 'none' && (
        <Animated.View style={[StyleSheet.absoluteFill, turned]}>
          <Svg width={size} height={size}>
            <Defs>
              <LinearGradient id={gradient} x1="0%" y1="100%" x2="100%" y2="0%">
                {MOMENT_RING_COLORS.map((color, index) => (
                  <Stop key={color} offset={STOPS[index]} stopColor={color} />
                ))}
              </LinearGradient>
            </Defs>
            {round ? (
              <Circle cx={size / 2} cy={size / 2} r={(size - ringWidth) / 2} {...stroke} />
            ) : (
              <Rect
                x={ringWidth / 2}
                y={ringWidth / 2}
                width={size - ringWidth}
                height={size - ringWidth}
                rx={radius + ringWidth / 2 + gap}
                {...stroke}
              />
            )}
          </Svg>
        </Animated.View>
      )}
      <View style={[styles.centred, { width: inner, height: inner }]}>{children}</View>
      {unseen && count > 0 && (
        <View pointerEvents="none" style={styles.badgeRow}>
          <View style={styles.badge}>
            <Text style={styles.count}>{count > 99 ? '99+' : count}</Text>
          </View>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  badgeRow: { position: 'absolute', start: 0, end: 0, bottom: -6, alignItems: 'center' },
  badge: {
    minWidth: 20,
    height: 18,
    paddingHorizontal: 5,
    borderRadius: 9,
    borderWidth: 2,
    borderColor: T.card,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.pink,
  },
  count: {
    fontSize: 10,
    lineHeight: 14,
    fontWeight: '800',
    fontVariant: ['tabular-nums'],
    color: T.card,
  },
});
