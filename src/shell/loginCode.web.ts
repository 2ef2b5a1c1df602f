import { SESSION_KEY } from '@/data/client';
import { storage } from '@/device/storage';

/**
 * In a browser the code of a screen comes when the screen is drawn, and React holds back whatever
 * replaces a spinner for 300 ms: the way to the login is fetched while the app starts.
 */
export async function fetchLoginCode() {
  if (await storage.getItem(SESSION_KEY)) return;
  await Promise.allSettled([import('@/routes/index'), import('@/routes/login')]);
}
