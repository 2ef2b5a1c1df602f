import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { AppState } from 'react-native';

/** Calls when the app comes back to the foreground with this screen in sight. */
export const useReturn = (welcome: () => void) =>
  useFocusEffect(
    useCallback(() => {
      let away = false;
      const changes = AppState.addEventListener('change', (state) => {
        if (state === 'active' && away) welcome();
        away = state !== 'active';
      });
      return () => changes.remove();
    }, [welcome]),
  );
