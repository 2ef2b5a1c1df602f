import { SESSION_KEY } from '@/data/client';
import { storage } from '@/device/storage';

/**
 * In a browser the code of a screen comes when the screen is drawn, and React holds back whatever
 * replaces a spinner for 300 ms: the way to the first screen is fetched while the app starts.
 */
export async function fetchStartCode() {
  const signedIn = await storage.getItem(SESSION_KEY);
  await Promise.allSettled([
    import('@/routes/index'),
    ...(signedIn
      ? [import('@/routes/(tabs)/_layout'), import('@/routes/(tabs)/index')]
      : [import('@/routes/login')]),
  ]);
}
