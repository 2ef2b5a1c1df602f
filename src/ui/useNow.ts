import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

const TICK_MS = 20_000;

function subscribe(tick: () => void) {
  const timer = setInterval(tick, TICK_MS);
  // Timers stand still while the phone sleeps.
  const woken = AppState.addEventListener('change', tick);
  return () => {
    clearInterval(timer);
    woken.remove();
  };
}

/**
 * What `read` makes of the present moment; draws anew only when that has changed.
 *
 *     const today = useNow(localDay);
 */
export const useNow = <T extends string | number>(read: () => T): T =>
  useSyncExternalStore(subscribe, () => read());
