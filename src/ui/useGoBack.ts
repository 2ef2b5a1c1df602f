import { useRouter } from 'expo-router';

import { skipSecondTap } from './PressShield';

/** Leaves the screen. One that was opened by a link has nothing behind it. */
export function useGoBack() {
  const router = useRouter();
  return () => {
    skipSecondTap();
    if (router.canGoBack()) router.back();
    else router.replace('/');
  };
}
