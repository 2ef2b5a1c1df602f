/*
 * Runs the app's session code against a Supabase backend taken from the environment, using
 * accounts that must already exist there with one common password. The app under test is the
 * shared client and the useAuth store; a second client plays another device or the school's
 * direction. Failures are staged by replacing global.fetch, which has to be restored before later
 * steps need the backend. Several tests change rows or passwords that outlive them and set them
 * back at their end, so the order of steps within a test matters.
 */
import { createClient } from '@supabase/supabase-js';

import { supabase } from '@/data/client';
import { errorText } from '@/data/errors';
import { cachedGalleryUrl, signGalleryUrl } from '@/data/gallery';
import { fetchMomentLinks } from '@/data/moments';
import { wrap } from '@/data/result';
import { uploadFromUri } from '@/data/uploadFromUri';
import { changePassword } from '@/data/users';
import { storage } from '@/device/storage';

import {
  getRole,
  getSchoolId,
  getUserId,
  loadSession,
  refreshProfile,
  signIn,
  signOut,
  useAuth,
} from './useAuth';

// Uploads use the global fetch here, looked up at each call, so a test that replaces it can refuse
// and count them like other requests.
jest.mock('@/device/fileTransfer', () => ({
  async sendFile(url: string, body: string, headers: Record<string, string>) {
    const reply = await fetch(url, { method: 'POST', headers, body });
    return { status: reply.status, body: await reply.text() };
  },
}));

const PASSWORD = 'Ecole2027';

// Client and store are shared by the tests, so each one starts signed out. The afterEach of an
// inner describe runs first, which means the real fetch is back by now.
afterEach(() => signOut());

test('each account is known by its role and family', async () => {
  const roles: Record<string, [string, boolean]> = {
    'directrice@ecole.test': ['directrice', false],
    'secretaire@ecole.test': ['secretaire', false],
    'enseignante@ecole.test': ['enseignant', false],
    'parent@ecole.test': ['parent', true],
  };
  // One account after the other, because there is a single store to sign in to.
  for (const [email, [role, hasFamily]] of Object.entries(roles)) {
    await signIn(email, PASSWORD);
    const { profile, profileFresh, loading } = useAuth.getState();
    // family_id is filled for a parent with exactly one family and null for other roles.
    expect({ role: getRole(), hasFamily: Boolean(profile?.family_id) }).toEqual({
      role,
      hasFamily,
    });
    expect({ profileFresh, loading }).toEqual({ profileFresh: true, loading: false });
    await signOut();
    expect(useAuth.getState()).toMatchObject({ session: null, profile: null, profileFresh: false });
    expect(() => getSchoolId()).toThrow('school_id not available');
  }
});

/**
 * Signs the account in through a client of its own. The session stays in memory under a separate
 * storage key, so it neither replaces the app's session nor survives the test.
 */
async function otherPhone(email: string) {
  const other = createClient(process.env.SUPABASE_URL!, process.env.SUPABASE_ANON_KEY!, {
    auth: { persistSession: false, autoRefreshToken: false, storageKey: email },
  });
  await other.auth.signInWithPassword({ email, password: PASSWORD });
  return other;
}

test('whoever is blocked meanwhile is signed out, and told why at the next sign-in', async () => {
  const direction = await otherPhone('directrice@ecole.test');
  const email = 'famille24@ecole.test';
  const put = (status: string) =>
    direction.from('users').update({ status }).eq('email', email).throwOnError();
  await signIn(email, PASSWORD);
  // While the status is still 'actif' a refresh must leave the session alone; otherwise the
  // sign-out below would prove nothing.
  await refreshProfile();
  expect(useAuth.getState().session).not.toBeNull();
  await put('bloque');
  // refreshProfile reads the new status from the row and signs out by itself. The reason comes
  // only with the next sign-in, as the backend's error code.
  await refreshProfile();
  expect(useAuth.getState().session).toBeNull();
  await expect(signIn(email, PASSWORD)).rejects.toMatchObject({ code: 'user_banned' });
  await put('actif');
});

test('a phone whose session was ended elsewhere comes to the sign-in', async () => {
  await signIn('parent@ecole.test', PASSWORD);
  // The scope 'others' ends the account's sessions except the caller's. The app's access token has
  // not run out, so it takes a question to the backend to notice.
  await (await otherPhone('parent@ecole.test')).auth.signOut({ scope: 'others' });
  await refreshProfile();
  expect(useAuth.getState()).toMatchObject({ session: null, profile: null });
});

test("a password mail's link signs in also where the school has just ended the session", async () => {
  const email = 'parent@ecole.test';
  await signIn(email, PASSWORD);
  const ended = useAuth.getState().session!;
  const link = await otherPhone(email);
  // The link's own session survives this, while the one the app holds is now dead.
  await link.auth.signOut({ scope: 'others' });
  const { data } = await link.auth.getSession();
  const real = global.fetch;
  // Stages the race: the backend has already answered for the dead session, but the new one is
  // stored before the app gets to read that answer.
  global.fetch = async (address, options) => {
    const answer = await real(address, options);
    const asksForOld = new Headers(options?.headers)
      .get('Authorization')
      ?.includes(ended.access_token);
    // setSession may ask for the user too, but with the new token, so this branch does not call
    // itself again.
    if (String(address).endsWith('/user') && asksForOld)
      await supabase.auth.setSession(data.session!);
    return answer;
  };
  await refreshProfile().finally(() => (global.fetch = real));
  // Compares tokens, since a session merely being there would not show which of the two was kept.
  const held = (await supabase.auth.getSession()).data.session;
  expect(held?.access_token).toBe(data.session!.access_token);
  expect(useAuth.getState().session).not.toBeNull();
});

// Replaces fetch so that the token from the sign-in is refused although its expiry time lies
// ahead. The client therefore has no reason of its own to renew it, and the refusal must set off
// the renewal.
describe('a token that the backend calls expired before the phone does', () => {
  const real = global.fetch;
  let sent: string[];
  /** As each part of the backend words it. */
  const refusals: Record<string, () => Response> = {
    rest: () => Response.json({ code: 'PGRST303', message: 'JWT expired' }, { status: 401 }),
    storage: () => Response.json({ statusCode: '403', message: 'jwt expired' }, { status: 400 }),
    auth: () => Response.json({ code: 'bad_jwt', msg: 'token is expired' }, { status: 403 }),
    functions: () => Response.json({ error: 'UNAUTHENTICATED: …' }, { status: 401 }),
  };

  beforeEach(async () => {
    await signIn('enseignante@ecole.test', PASSWORD);
    const old = useAuth.getState().session!.access_token;
    // The next token of the same second would be the same.
    await new Promise((later) => setTimeout(later, 1000));
    sent = [];
    global.fetch = async (input, options) => {
      const address = String(input);
      sent.push(address);
      const token = new Headers(options?.headers).get('Authorization');
      // Requests with another token, such as the renewed one, reach the real backend.
      if (!token?.endsWith(old)) return real(input, options);
      // An answer to HEAD has no body, so the status alone must be enough to recognise the
      // refusal.
      if (options?.method === 'HEAD') return new Response(null, { status: 401 });
      return refusals[address.split('/')[3]!]!();
    };
  });
  afterEach(() => {
    global.fetch = real;
  });

  const ask = () => wrap(supabase.from('students').select('id'));
  const renewals = () => sent.filter((address) => address.includes('/token')).length;

  // The five requests cover different services and a HEAD, and they start together so that their
  // refusals compete for one renewal.
  test('is renewed once for all that wait, and each is sent once more', async () => {
    const answers = await Promise.all([
      ask(),
      supabase.from('students').select('id', { count: 'exact', head: true }),
      uploadFromUri('gallery', `${getSchoolId()}/photos/a.jpg`, 'file:///a.jpg', 'image/jpeg'),
      supabase.auth.updateUser({ data: {} }),
      fetchMomentLinks([getUserId()]),
    ]);
    expect(answers.map(({ error }) => error)).toEqual(answers.map(() => null));
    expect(renewals()).toBe(1);
    // Five requests sent twice plus one renewal make 11.
    expect(sent).toHaveLength(2 * answers.length + 1);
  });

  test('fails what waits like any lost connection while it cannot be renewed', async () => {
    const refusing = global.fetch;
    global.fetch = (address, options) =>
      String(address).includes('/token')
        ? Promise.reject(new TypeError('Network request failed'))
        : refusing(address, options);
    expect(errorText((await ask()).error!)).toBe('Hors connexion');
    expect(useAuth.getState().session).not.toBeNull();
    // The old token is still refused after this, so the next question succeeds only if a failed
    // renewal can be tried again.
    global.fetch = refusing;
    expect((await ask()).error).toBeNull();
  });

  test('sends nothing again for somebody else who has signed in meanwhile', async () => {
    const refusing = global.fetch;
    const { data } = await (await otherPhone('parent@ecole.test')).auth.getSession();
    global.fetch = async (address, options) => {
      const answer = await refusing(address, options);
      // The other person's session moves in between the refusal and any repeat. A repeat would
      // then run with that person's rights, so the first refusal has to stand as the result.
      if (answer.status === 401) await supabase.auth.setSession(data.session!);
      return answer;
    };
    expect((await ask()).error).toBe('JWT expired');
  });

  test('leads to the sign-in when the session was ended meanwhile', async () => {
    // Ends the app's session together with its refresh token, so the renewal is refused, not
    // merely unreachable.
    await (await otherPhone('enseignante@ecole.test')).auth.signOut({ scope: 'others' });
    expect((await ask()).error).toBe('JWT expired');
    expect(useAuth.getState().session).toBeNull();
  });
});

test('a new role and closed messages are known as soon as the app is looked at again', async () => {
  const direction = await otherPhone('directrice@ecole.test');
  const email = 'comptable@ecole.test';
  // Looks the role up by its written name; the app later reports it folded, 'Secrétaire' as
  // 'secretaire'.
  const become = async (name: string) => {
    const { data: role } = await direction.from('roles').select('id').eq('name', name).single();
    await direction.from('users').update({ role_id: role!.id }).eq('email', email).throwOnError();
  };
  await signIn(email, PASSWORD);
  const school = getSchoolId();
  const write = (msg_parent_to_teacher: boolean) =>
    direction
      .from('school_config')
      .update({ msg_parent_to_teacher })
      .eq('school_id', school)
      .throwOnError();
  // Role and message settings come from the same profile query, so one refresh must bring both.
  const known = async () => {
    await refreshProfile();
    return [getRole(), useAuth.getState().msgConfig.parentToTeacher];
  };

  await Promise.all([become('Secrétaire'), write(false)]);
  expect(await known()).toEqual(['secretaire', false]);
  // Checks the way back and at the same time restores the account and the school's setting for
  // other tests.
  await Promise.all([become('Comptable'), write(true)]);
  expect(await known()).toEqual(['comptable', true]);
});

test('a new password whose answer got lost is taken as done at the second press, the old one never', async () => {
  const email = 'famille23@ecole.test';
  await signIn(email, PASSWORD);
  expect(errorText((await changePassword(PASSWORD)).error!)).toMatch(/différent de l'ancien/);
  const real = global.fetch;
  // The backend does carry out the change; only its answer is thrown away.
  global.fetch = async (address, options) => {
    await real(address, options);
    throw new TypeError('Network request failed');
  };
  const lost = await changePassword('Ecole2028').finally(() => (global.fetch = real));
  expect(errorText(lost.error!)).toBe('Hors connexion');
  // The backend already has this password, yet the repeat counts as success because the first
  // answer was lost.
  expect((await changePassword('Ecole2028')).error).toBeNull();
  // That success settled the matter, so a third press is again an attempt to reuse the current
  // password.
  expect((await changePassword('Ecole2028')).error).not.toBeNull();
  // Puts the common password back, without which later sign-ins of this account would fail.
  expect((await changePassword(PASSWORD)).error).toBeNull();
});

test('signing out leaves the other parent’s phone signed in', async () => {
  const other = await otherPhone('parent@ecole.test');
  await signIn('parent@ecole.test', PASSWORD);
  await signOut();
  // getUser asks the backend, so an ended session would show up here as an error.
  expect((await other.auth.getUser()).error).toBeNull();
});

test('a wrong password changes nothing', async () => {
  await expect(signIn('parent@ecole.test', 'wrong')).rejects.toThrow();
  // signIn throws before it touches the store.
  expect(useAuth.getState().session).toBeNull();
});

describe('without a network', () => {
  const real = global.fetch;
  const cut = () => {
    global.fetch = () => Promise.reject(new TypeError('Network request failed'));
  };
  afterEach(() => {
    global.fetch = real;
  });

  test('a start shows who was there, also when the token has run out', async () => {
    await signIn('parent@ecole.test', PASSWORD);
    const { profile, session } = useAuth.getState();
    // Empties the store as at a fresh start, while the cached profile and the stored session stay
    // on the device.
    useAuth.setState({ session: null, profile: null, profileFresh: false });
    // Captures the store at the very first request; later calls cannot change a promise that is
    // already settled. The person must be visible by then, not only after the network has failed.
    const asked = new Promise((tell) => {
      global.fetch = () => {
        tell(useAuth.getState());
        return Promise.reject(new TypeError('Network request failed'));
      };
    });
    // expires_at counts seconds since 1970, so 1000 is long past and getSession has to attempt a
    // renewal.
    const expired = { ...session, expires_at: 1000 };
    await storage.setItem('auth_session', JSON.stringify(expired));

    const started = loadSession();
    const known = { profile, profileFresh: false, loading: false };
    expect(await asked).toMatchObject(known);
    await started;
    expect(useAuth.getState()).toMatchObject(known);
  });

  // Ages only the stored session, which the client reads before a request; the copy in the store
  // stays as it was.
  const runOut = async () => {
    const session = JSON.parse((await storage.getItem('auth_session'))!);
    await storage.setItem('auth_session', JSON.stringify({ ...session, expires_at: 1000 }));
  };

  test('a token that cannot be renewed fails what waits for it at once, and later it works', async () => {
    await signIn('parent@ecole.test', PASSWORD);
    await runOut();
    const sent: string[] = [];
    global.fetch = (address) => {
      sent.push(String(address));
      return Promise.reject(new TypeError('Network request failed'));
    };
    const ask = () => wrap(supabase.from('students').select('id'));
    const answers = await Promise.all([ask(), ask()]);
    expect(answers.map(({ error }) => errorText(error!))).toEqual([
      'Hors connexion',
      'Hors connexion',
    ]);
    // Both questions share one failed renewal, and neither is sent with the old token.
    expect(sent).toEqual([expect.stringContaining('/token')]);
    expect(useAuth.getState().session).not.toBeNull();

    global.fetch = real;
    expect((await ask()).data).toHaveLength(2);
  });

  test('who meets too many renewals from one network stays signed in', async () => {
    await signIn('parent@ecole.test', PASSWORD);
    await runOut();
    // A 429 says nothing about the session itself, so it must not be treated like a refused
    // refresh token.
    global.fetch = async () => new Response('{"code": "over_request_rate_limit"}', { status: 429 });
    const ask = () => wrap(supabase.from('students').select('id'));
    expect((await ask()).error).not.toBeNull();
    expect(useAuth.getState().session).not.toBeNull();

    global.fetch = real;
    expect((await ask()).data).toHaveLength(2);
  });

  test('a phone whose clock is an hour behind renews its session in time', async () => {
    global.fetch = async (address, options) => {
      const answer = await real(address, options);
      if (!String(address).includes('/token')) return answer;
      const session = await answer.json();
      // An expiry an hour later than the phone's clock expects looks the same as a clock an hour
      // behind. With a token of 3600 seconds, about 7200 would seem to remain, and the phone would
      // renew an hour too late.
      return Response.json({ ...session, expires_at: session.expires_at + 3600 });
    };
    const { expires_in, expires_at } = await signIn('parent@ecole.test', PASSWORD).then(
      () => useAuth.getState().session!,
    );
    // The client rounds it.
    expect(expires_at! - Date.now() / 1000).toBeLessThan(expires_in + 1);
  });

  test.each([
    ['signing out', false],
    ['signing out with a token that has run out', true],
  ])('%s forgets the person for good', async (_when, old) => {
    await signIn('parent@ecole.test', PASSWORD);
    const { data } = await supabase.from('photos').select('url').limit(1).single();
    // Fills the cache of signed addresses, so that there is something to forget.
    expect(await signGalleryUrl(data!.url)).toMatch(/token/);
    await storage.setItem('known_classes', '{}');
    // With an expired token the client must renew before it can sign out, which fails offline;
    // signOut then removes the stored session itself.
    if (old) await runOut();
    cut();
    await signOut();
    expect(useAuth.getState()).toMatchObject({ session: null, leaving: false });
    // The client keeps its own copy, and one left behind would sign the person in again at the
    // next start.
    expect((await supabase.auth.getSession()).data.session).toBeNull();
    for (const kept of ['cached_profile', 'known_classes']) {
      expect(await storage.getItem(kept)).toBeNull();
    }
    // The addresses are stored a moment after they came.
    await new Promise((later) => setTimeout(later, 1600));
    expect(cachedGalleryUrl(data!.url)).toBeNull();
    // String turns a missing entry into 'null', so an absent cache passes as well as an emptied
    // one.
    expect(String(await storage.getItem('gallery_signed_cache_v2'))).not.toMatch(/token/);
  });
});

test("another person's cached profile is never shown", async () => {
  await signIn('directrice@ecole.test', PASSWORD);
  const cached = await storage.getItem('cached_profile');
  await signOut();
  await signIn('parent@ecole.test', PASSWORD);
  // Signing out removed the cache, so it is put back by hand. It carries the director's auth_id,
  // which does not match the parent's session.
  await storage.setItem('cached_profile', cached!);
  useAuth.setState({ session: null, profile: null });

  // Records each state along the way, because a wrong profile shown for a moment would be gone by
  // the end.
  const seen: (string | undefined)[] = [];
  const stop = useAuth.subscribe(({ profile }) => seen.push(profile?.role_name));
  await loadSession();
  stop();
  expect(seen).not.toContain('directrice');
  expect(getRole()).toBe('parent');
});
