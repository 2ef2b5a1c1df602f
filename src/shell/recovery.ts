import { isAuthRetryableFetchError, type Session } from '@supabase/supabase-js';
import { create } from 'zustand';

import { claimsOf, supabase } from '@/data/client';
import { onSignOut, useAuth } from '@/session/useAuth';

import { forgetOpened, openedBefore } from './openedBefore';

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

/** Throws when there was no answer. */
function answered({
  data,
  error,
}: {
  data: { session: Session | null };
  error: unknown;
}): Session | null {
  if (isAuthRetryableFetchError(error)) throw error;
  return data.session;
}

async function sessionOf(url: string): Promise<Session | null> {
  const signedIn = useAuth.getState().session?.user.id;
  if (!url.includes('access_token')) {
    const code = /[?&]code=([^&#]+)/.exec(url)?.[1];
    // Whose code it is shows only when it is used.
    if (!code || signedIn) return null;
    return answered(await supabase.auth.exchangeCodeForSession(code));
  }
  const values = new URLSearchParams(url.split('#')[1] ?? url.split('?')[1]);
  const access_token = values.get('access_token');
  const refresh_token = values.get('refresh_token');
  if (!access_token || !refresh_token) return null;
  // A link that somebody else sent must not swap the person who is signed in, whoever its token says it is for: the
  // client shows the backend none that looks expired.
  if (signedIn) {
    if (signedIn !== claimsOf(access_token).sub) return null;
    const { error } = await supabase.auth.getUser(access_token);
    if (isAuthRetryableFetchError(error)) throw error;
    if (error) return null;
  }
  return answered(await supabase.auth.setSession({ access_token, refresh_token }));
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

/**
 * Signs in with the link of a recovery mail, to choose a new password. Answers whether its owner was signed
 * in already, and is to be led there. The dead tokens of a link that started the app once before would end
 * the session of today.
 */
export async function takeRecoveryLink(url: string, startedApp: boolean): Promise<boolean> {
  useRecovery.setState({ stage: 'taking' });
  const old = (await openedBefore('link', url)) && startedApp;
  await startedUp();
  const session = old
    ? null
    : await sessionOf(url).catch(async () => {
        await forgetOpened('link', url);
        return null;
      });
  const wasSignedIn = useAuth.getState().session !== null;
  useRecovery.setState({ stage: session ? 'choosing' : 'none' });
  if (session) useAuth.setState({ session });
  return session !== null && wasSignedIn;
}
