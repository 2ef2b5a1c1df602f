/*
 * A round search button that keeps pulsing and rocking to draw the eye. Two endless swings between
 * 0 and 1 feed two animated styles, one for the size of the circle and one for the tilt of the
 * icon inside it.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

import { T } from '@/theme/tokens';

import { Icon } from '../Icon';

/** Between 0 and 1 and back, without end. */
function useSwing(duration: number) {
  const swing = useSharedValue(0);
  useEffect(() => {
    const there = withTiming(1, { duration, easing: Easing.inOut(Easing.ease) });
    // -1 repeats without end, and `true` runs each second round backwards, so the value glides
    // back instead of jumping to 0.
    swing.set(withRepeat(there, -1, true));
  }, [swing, duration]);
  return swing;
}

/** Opens the search palette. */
export function SearchButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  // The two durations differ, so pulse and tilt drift apart and do not move in step.
  const pulse = useSwing(1600);
  const sway = useSwing(1400);
  const circle = useAnimatedStyle(() => ({ transform: [{ scale: 1 + 0.09 * pulse.get() }] }));
  // Maps 0 to 1 onto -12 to 12 degrees; halfway, at 0.5, the icon stands upright.
  const icon = useAnimatedStyle(() => ({
    transform: [{ rotate: `${(2 * sway.get() - 1) * 12}deg` }],
  }));
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('search.placeholder')}
      hitSlop={10}
      onPress={onPress}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <Animated.View style={[styles.circle, circle]}>
        <Animated.View style={icon}>
          <Icon name="search" size={18} color={T.card} />
        </Animated.View>
      </Animated.View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pressed: { opacity: 0.7 },
  circle: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.purple,
  },
});
