import type { Session } from '@supabase/supabase-js';
import { create } from 'zustand';

import { supabase } from '@/data/client';
import { onSignOut, useAuth } from '@/session/useAuth';

/**
 * A recovery link is being taken, or has been and its owner is to choose a new password. Until that is
 * done the session that came with the link leads nowhere else.
 */
export const useRecovery = create<{ stage: 'none' | 'taking' | 'choosing' }>(() => ({
  stage: 'none',
}));

export const useSignedInHome = () =>
  useRecovery(({ stage }) => (stage === 'choosing' ? '/(screens)/reset-password' : '/(tabs)'));

onSignOut(() => {
  if (useRecovery.getState().stage === 'choosing') useRecovery.setState({ stage: 'none' });
});

export const isRecoveryLink = (url: string) =>
  /type=recovery|reset-password/.test(url) && /[?&]code=|[#&]access_token=/.test(url);

/** Whom a token is for. Its signature is checked when the backend takes it. */
function ownerOf(accessToken: string): unknown {
  try {
    const payload = accessToken.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/');
    return JSON.parse(atob(payload)).sub;
  } catch {
    return null;
  }
}

async function sessionOf(url: string): Promise<Session | null> {
  const signedIn = useAuth.getState().session?.user.id;
  if (!url.includes('access_token')) {
    const code = /[?&]code=([^&#]+)/.exec(url)?.[1];
    // Whose code it is shows only when it is used.
    if (!code || signedIn) return null;
    return (await supabase.auth.exchangeCodeForSession(code)).data.session;
  }
  const values = new URLSearchParams(url.split('#')[1] ?? url.split('?')[1]);
  const access_token = values.get('access_token');
  const refresh_token = values.get('refresh_token');
  if (!access_token || !refresh_token) return null;
  // A link that somebody else sent must not swap the person who is signed in.
  if (signedIn && signedIn !== ownerOf(access_token)) return null;
  return (await supabase.auth.setSession({ access_token, refresh_token })).data.session;
}

const startedUp = () =>
  new Promise<void>((resolve) => {
    if (!useAuth.getState().loading) return resolve();
    const stop = useAuth.subscribe(({ loading }) => {
      if (loading) return;
      stop();
      resolve();
    });
  });

/** Signs in with the link of a recovery mail; answers whether a new password is to be chosen now. */
export async function takeRecoveryLink(url: string): Promise<boolean> {
  useRecovery.setState({ stage: 'taking' });
  await startedUp();
  const session = await sessionOf(url).catch(() => null);
  useRecovery.setState({ stage: session ? 'choosing' : 'none' });
  if (session) useAuth.setState({ session });
  return session !== null;
}
