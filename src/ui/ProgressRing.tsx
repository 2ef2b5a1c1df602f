/*
 * Draws a gauge from a faint full circle with a coloured arc over it, and an icon and figure in
 * the middle. The clamped `progress` is animated in a shared value, from which the arc's dash
 * offset is worked out without a render for every frame. The figure arrives ready-made in `value`,
 * so the caller must keep it in agreement with `progress`.
 */
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedProps,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle } from 'react-native-svg';

import { ink, T } from '@/theme/tokens';

import { Icon, type IconName } from './Icon';

type Props = {
  size?: number;
  strokeWidth?: number;
  /** From 0 to 1. */
  progress: number;
  /**
   * A hex colour of six digits, as two more are appended to it for the alpha of the track.
   */
  color: string;
  icon: IconName;
  value: string;
  label: string;
};

const Arc = Animated.createAnimatedComponent(Circle);
const FILL = { duration: 800, easing: Easing.out(Easing.cubic) };

/** A round gauge that fills from empty, then glides from figure to figure. */
export function ProgressRing({
  size = 68,
  strokeWidth = 5,
  progress,
  color,
  icon,
  value,
  label,
}: Props) {
  const shown = Math.min(Math.max(progress, 0), 1);
  const filled = useSharedValue(0);
  useEffect(() => filled.set(withTiming(shown, FILL)), [filled, shown]);

  const centre = size / 2;
  // Half the stroke lies outside the radius, so it is taken off here: 68 wide with a stroke of 5
  // gives 31.5, and the outer edge ends exactly at 34.
  const radius = (size - strokeWidth) / 2;
  const length = 2 * Math.PI * radius;
  // The arc is one dash as long as the circle, pushed back by the part that is not filled. With a
  // length of about 198, a fill of 0.25 gives an offset of about 148 and leaves a quarter visible.
  const arc = useAnimatedProps(() => ({
    strokeDashoffset: length * (1 - filled.get()),
    // A round end would leave a dot on an empty ring.
    strokeOpacity: filled.get() > 0 ? 1 : 0,
  }));
  const circle = { cx: centre, cy: centre, r: radius, fill: 'none', strokeWidth };

  return (
    <View accessible accessibilityLabel={`${label}, ${value}`} style={styles.column}>
      <View style={[styles.ring, { width: size, height: size }]}>
        <Svg width={size} height={size} style={StyleSheet.absoluteFill}>
          <Circle {...circle} stroke={`${color}15`} />
          <Arc
            {...circle}
            stroke={color}
            strokeLinecap="round"
            strokeDasharray={`${length} ${length}`}
            transform={`rotate(-90 ${centre} ${centre})`}
            animatedProps={arc}
          />
        </Svg>
        <Icon name={icon} size={16} color={color} />
        <Text maxFontSizeMultiplier={1.3} style={[styles.value, { color: ink(color) }]}>
          {value}
        </Text>
      </View>
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { alignItems: 'center', gap: 4 },
  ring: { alignItems: 'center', justifyContent: 'center' },
  value: { fontSize: 14, fontWeight: '700' },
  label: { fontSize: 10, fontWeight: '500', color: ink(T.placeholder) },
});
