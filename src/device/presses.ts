import type { GestureResponderEvent } from 'react-native';

type Place = { pageX: number; pageY: number };
export type Area = { left: number; top: number; width: number; height: number };

/** Only a browser has something to lay over it. */
export const coverArea = (_area: Area | null) => {};

/**
 * For the view round the whole app: a press that `refuses` is true of reaches no button, in no layer
 * either. A drag that begins there scrolls all the same: that is the phone's own.
 */
export const refusePresses = (refuses: (place: Place) => boolean, onRefused: () => void) => ({
  onStartShouldSetResponderCapture: ({ nativeEvent }: GestureResponderEvent) =>
    refuses(nativeEvent),
  onResponderRelease: onRefused,
});
