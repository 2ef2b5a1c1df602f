import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/** Android's back button leaves a step of the screen like the header's does, then the screen. */
export function useBackStep(back: (() => void) | undefined) {
  const navigation = useNavigation();
  const press = useEffectEvent(() => {
    if (!back || !navigation.isFocused()) return false;
    back();
    return true;
  });
  // The latest listener is asked first, so one that stands all the time would hide the app's lock.
  const inside = back !== undefined;
  useEffect(() => {
    if (!inside) return;
    const presses = BackHandler.addEventListener('hardwareBackPress', () => press());
    return () => presses.remove();
  }, [inside]);
}
