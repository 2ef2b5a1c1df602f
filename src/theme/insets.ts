import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** The room below a bottom bar: the system's navigation area, none while the keyboard covers it. */
export function useAndroidBottomInset() {
  const { bottom } = useSafeAreaInsets();
  const [keyboardShown, setKeyboardShown] = useState(false);
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', () => setKeyboardShown(true));
    const hidden = Keyboard.addListener('keyboardDidHide', () => setKeyboardShown(false));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  return keyboardShown ? 0 : bottom;
}

/**
 * The room at both sides of a phone that lies on its side, with its bar at one of them. The same for both:
 * Android swaps left and right in Arabic.
 */
export function useSideInset() {
  const { left, right } = useSafeAreaInsets();
  return Math.max(left, right);
}

/** Stacked screens stand in a layout that has already left the room below. */
export const useScreenBottomInset = () => 0;
