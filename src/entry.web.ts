// Without it no code can be imported late.
import 'expo';

import { SESSION_KEY } from '@/data/client';
import { storage } from '@/device/storage';
// Modules run when they are first used, and the first component needs its texts.
import '@/i18n';

async function fetchFirstScreen() {
  const signedIn = await storage.getItem(SESSION_KEY);
  await Promise.allSettled([
    import('@/routes/_layout'),
    import('@/routes/index'),
    ...(signedIn
      ? [import('@/routes/(tabs)/_layout'), import('@/routes/(tabs)/index')]
      : [import('@/routes/login')]),
  ]);
}

// eslint-disable-next-line @typescript-eslint/no-require-imports
const draw = () => require('expo-router/entry');

// In a browser the code of a screen comes when the screen is drawn, and React holds back for 300 ms
// whatever was missing: what the first screen needs is there before anything is drawn.
void fetchFirstScreen().then(draw, draw);
