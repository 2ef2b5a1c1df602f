/*
 * Runs against a real backend with two existing accounts: one is signed in to the app, the other
 * supplies the refresh token for a link that must be refused.
 */
import { createClient } from '@supabase/supabase-js';

import { supabase } from '@/data/client';
import { signIn, signOut, useAuth } from '@/session/useAuth';

import { takeRecoveryLink } from './recovery';

afterEach(() => signOut());

test('a link that only says to be for the person signed in does not swap them', async () => {
  const password = 'Ecole2027';
  // A client of its own, with no stored session, so that this sign-in leaves the app's session
  // alone.
  const stranger = createClient(process.env.SUPABASE_URL!, process.env.SUPABASE_ANON_KEY!, {
    auth: { persistSession: false, storageKey: 'stranger' },
  });
  const { data } = await stranger.auth.signInWithPassword({ email: 'parent@ecole.test', password });
  await signIn('directrice@ecole.test', password);
  // The matching sub gets past the comparison of ids in sessionOf, and exp 1 makes the token look
  // long expired. The refusal has to come from asking the backend about it.
  const claims = { sub: useAuth.getState().session!.user.id, exp: 1 };
  const token = [{}, claims, {}].map((part) =>
    Buffer.from(JSON.stringify(part)).toString('base64url'),
  );
  const link = `norvela://reset-password#access_token=${token.join('.')}&refresh_token=${data.session!.refresh_token}`;
  expect(await takeRecoveryLink(link, false)).toBe(false);
  expect((await supabase.auth.getSession()).data.session?.user.id).toBe(claims.sub);
});
