/*
 * Draws one picture whose scale and shift follow pinch, pan and double tap, all running as
 * worklets. The live values drive the transform, while `settled` remembers where the last gesture
 * ended, so that the next one adds to it instead of starting from rest. Scale and shift are kept
 * within limits during a gesture, and a picture left near life size glides back to rest.
 */
import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';
import {
  GestureDetector,
  GestureStateManager,
  usePanGesture,
  usePinchGesture,
  useSimultaneousGestures,
  useTapGesture,
} from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { galleryPicture } from '@/data/gallery';

import { clampShift, clampZoom, isZoomed, TAP_ZOOM } from './zoom';

type Props = { uri: string; width: number; height: number };

/** A picture that fits its box and can be pinched, moved and double-tapped. */
export function ZoomableImage({ uri, width, height }: Props) {
  const scale = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  // Where the next gesture starts from.
  const settled = useSharedValue({ scale: 1, x: 0, y: 0 });

  // Clamps with the current scale, so a new scale has to be set before this is called. At scale 1
  // the result is no shift at all.
  const moveTo = (toX: number, toY: number) => {
    'worklet';
    x.set(clampShift(toX, width, scale.get()));
    y.set(clampShift(toY, height, scale.get()));
  };
  const settle = () => {
    'worklet';
    settled.set({ scale: scale.get(), x: x.get(), y: y.get() });
  };
  const reset = () => {
    'worklet';
    scale.set(withTiming(1));
    x.set(withTiming(0));
    y.set(withTiming(0));
    // Stored at once, without waiting for the animation, so a gesture that starts meanwhile counts
    // from rest.
    settled.set({ scale: 1, x: 0, y: 0 });
  };

  const pinch = usePinchGesture({
    onUpdate: (event) => {
      'worklet';
      // `event.scale` is relative to the start of the pinch: settled at 2, a pinch of 1.5 gives 3.
      scale.set(clampZoom(settled.get().scale * event.scale));
      // Shrinking lowers the permitted shift, so the old position is clamped again to keep the
      // frame covered.
      moveTo(x.get(), y.get());
    },
    onDeactivate: () => {
      'worklet';
      if (isZoomed(scale.get())) settle();
      else reset();
    },
  });

  const pan = usePanGesture({
    averageTouches: true,
    manualActivation: true,
    // At rest a drag belongs to the pager underneath.
    onTouchesMove: ({ handlerTag }) => {
      'worklet';
      // The settled scale covers the moment after a double tap, when the animation has hardly
      // begun; the live one covers a pinch that has not ended yet.
      if (isZoomed(settled.get().scale) || isZoomed(scale.get())) {
        GestureStateManager.activate(handlerTag);
      } else {
        GestureStateManager.fail(handlerTag);
      }
    },
    onUpdate: (event) => {
      'worklet';
      const { x: fromX, y: fromY } = settled.get();
      moveTo(fromX + event.translationX, fromY + event.translationY);
    },
    onDeactivate: () => {
      'worklet';
      // Stores the position alone, as the pinch may still be running and settles the scale itself.
      settled.set({ ...settled.get(), x: x.get(), y: y.get() });
    },
  });

  const doubleTap = useTapGesture({
    numberOfTaps: 2,
    onDeactivate: (event) => {
      'worklet';
      if (event.canceled) return;
      if (isZoomed(scale.get())) return reset();
      scale.set(withTiming(TAP_ZOOM));
      // Holds the target scale, not the live one, which is still on its way there.
      settled.set({ scale: TAP_ZOOM, x: x.get(), y: y.get() });
    },
  });

  const gestures = useSimultaneousGestures(pinch, pan, doubleTap);
  const placed = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { translateY: y.get() }, { scale: scale.get() }],
  }));
  return (
    <GestureDetector gesture={gestures}>
      <Animated.View style={[{ width, height }, placed]}>
        <Image
          accessibilityLabel=""
          source={galleryPicture(uri)}
          contentFit="contain"
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
    </GestureDetector>
  );
}
