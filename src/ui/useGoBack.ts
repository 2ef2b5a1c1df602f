import { useRouter } from 'expo-router';

import { shieldFinger, skipSecondTap } from './PressShield';

/** Leaves the screen. One that was opened by a link has nothing behind it. */
export function useGoBack() {
  const router = useRouter();
  return () => {
    skipSecondTap();
    // Whoever came here by mistake presses the next row at once.
    shieldFinger(null);
    if (router.canGoBack()) router.back();
    else router.replace('/');
  };
}
