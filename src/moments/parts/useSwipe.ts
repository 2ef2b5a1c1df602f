import { useEffect, useRef, useState } from 'react';
import { PanResponder } from 'react-native';
import { interpolate, useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';

const SPRING = { damping: 18, stiffness: 220 };

/** Drags a whole screen away downwards; upwards it stays and goes on to something else. */
export function useSwipe(onDown: () => void, onUp: () => void) {
  const offset = useSharedValue(0);
  const actions = useRef({ onDown, onUp });
  useEffect(() => {
    actions.current = { onDown, onUp };
  });

  // One for the whole life: it counts from where the finger began.
  // eslint-disable-next-line react-hooks/refs -- read when the finger leaves, not while drawing
  const [{ panHandlers }] = useState(() =>
    PanResponder.create({
      onMoveShouldSetPanResponder: (_, { dx, dy }) =>
        Math.abs(dy) > 14 && Math.abs(dy) > 1.3 * Math.abs(dx),
      onPanResponderMove: (_, { dy }) => offset.set(Math.max(0, dy)),
      onPanResponderRelease: (_, { dy, vy }) => {
        if (dy > 110 || vy > 1.2) {
          offset.set(0);
          actions.current.onDown();
          return;
        }
        offset.set(withSpring(0, SPRING));
        if (dy < -70) actions.current.onUp();
      },
      onPanResponderTerminate: () => offset.set(withSpring(0)),
    }),
  );

  const dragged = useAnimatedStyle(() => {
    const distance = offset.get();
    return {
      opacity: interpolate(distance, [0, 300], [1, 0.6], 'clamp'),
      transform: [
        { translateY: distance },
        { scale: interpolate(distance, [0, 400], [1, 0.92], 'clamp') },
      ],
    };
  });
  return { panHandlers, dragged };
}
