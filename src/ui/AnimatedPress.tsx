/*
 * Wraps a `Pressable` whose scale springs down on press and back on release, driven by a shared
 * value, so that the animation needs no React render.
 */
import type { ReactNode } from 'react';
import { Pressable, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';

type Props = {
  onPress: () => void;
  onLongPress?: () => void;
  style?: StyleProp<ViewStyle>;
  disabled?: boolean;
  scaleDown?: number;
  hitSlop?: PressableProps['hitSlop'];
  children?: ReactNode;
} & Pick<
  PressableProps,
  | 'accessibilityRole'
  | 'accessibilityLabel'
  | 'accessibilityState'
  | 'aria-checked'
  | 'accessibilityActions'
  | 'onAccessibilityAction'
>;

/**
 * Created once, outside the component: made during a render, it would be a new type each time and
 * remount its children.
 */
const Target = Animated.createAnimatedComponent(Pressable);
const SPRING = { damping: 15, stiffness: 200, mass: 1 };

/** A press target that shrinks while it is held. */
export function AnimatedPress({ style, scaleDown = 0.97, ...press }: Props) {
  const scale = useSharedValue(1);
  const scaled = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  // `scaled` comes last, so its transform replaces one given in `style`.
  return (
    <Target
      {...press}
      style={[style, scaled]}
      onPressIn={() => scale.set(withSpring(scaleDown, SPRING))}
      onPressOut={() => scale.set(withSpring(1, SPRING))}
    />
  );
}

export default AnimatedPress;
