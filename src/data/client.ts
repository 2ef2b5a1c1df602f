import { createClient } from '@supabase/supabase-js';

import { buildSetting } from '@/device/appInfo';
import { storage } from '@/device/storage';

import type { Database } from './database.types';
import { watchedUpload } from './watchedUpload';

export const supabaseUrl = buildSetting('supabaseUrl') || process.env.SUPABASE_URL || '';
export const supabaseAnonKey =
  buildSetting('supabaseAnonKey') || process.env.SUPABASE_ANON_KEY || '';

/** Under this key the device keeps the session. */
export const SESSION_KEY = 'auth_session';

const AUTH_LIMIT = 30_000;
const LIMIT = 15_000;
/** Nobody knows a password that was changed until the answer is here. */
const PASSWORD_LIMIT = 60_000;

function limitOf(address: string) {
  if (address.endsWith('/reset-user-password')) return PASSWORD_LIMIT;
  return address.includes('/auth/') || address.includes('/token') ? AUTH_LIMIT : LIMIT;
}

/**
 * Gives a request up whose answer has not begun in time; reading the body has no limit. What it asked
 * for may have been done.
 */
export const fetchWithTimeout: typeof fetch = async (input, options) => {
  const address = typeof input === 'string' ? input : ((input as Request | undefined)?.url ?? '');
  if (options?.body && typeof options.body !== 'string')
    return watchedUpload(address, options, LIMIT);
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), limitOf(address));
  try {
    return await fetch(input, { ...options, signal: controller.signal });
  } catch (reason) {
    // Each platform has its own words for it.
    throw controller.signal.aborted ? new Error('NO_ANSWER') : reason;
  } finally {
    clearTimeout(timer);
  }
};

/**
 * The sign-in client would try to renew the token for half a minute more, and then hold its failure for
 * another, while every request waits or goes out as nobody's. An answer that cannot be read ends both at
 * once, and the person stays signed in.
 */
const unreadable = (reason: unknown) =>
  ({
    get ok() {
      throw reason;
    },
  }) as unknown as Response;

/**
 * The server's hour of expiry says little on a phone whose clock is an hour off. Without it the client
 * counts from `expires_in`, by the phone's own clock.
 */
async function byOwnClock(answer: Response) {
  if (!answer.ok) return answer;
  const { expires_at: _, ...session } = await answer.json();
  return new Response(JSON.stringify(session), { status: answer.status });
}

/** What a token tells. Its signature is checked when the backend takes it. */
export function claimsOf(accessToken: string): { sub?: string; session_id?: string } {
  try {
    const payload = accessToken.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/');
    return JSON.parse(atob(payload));
  } catch {
    return {};
  }
}

/** The token that the backend last refused, however long it should be good by the phone's clock. */
let refused = '';

/** Tells the client that such a token has run out: it renews the session, once for all who ask. */
const sessionStore: typeof storage = {
  ...storage,
  async getItem(key) {
    const kept = await storage.getItem(key);
    if (!kept || !refused || !kept.includes(refused)) return kept;
    return JSON.stringify({ ...JSON.parse(kept), expires_at: 1 });
  },
};

/**
 * The token that now stands for the session of a refused one. A session whose renewal is refused too is
 * over, and the client forgets it; without an answer this rejects and the session stays.
 */
export async function renewedToken(token: string): Promise<string | undefined> {
  refused = token;
  const { data } = await supabase.auth.getSession();
  const renewed = data.session?.access_token;
  if (!renewed || renewed === token) return undefined;
  // What one person sent is not for whoever has signed in meanwhile.
  return claimsOf(renewed).session_id === claimsOf(token).session_id ? renewed : undefined;
}

/** Each part of the backend has its own words for it, and the answer to a count has none. */
const hasRunOut = (status: number, words: string) =>
  words ? /jwt expired|token is expired|exp\W+claim|UNAUTHENTICATED/i.test(words) : status === 401;

/**
 * Sends a request once more, with a new token, when its own has run out. The phone cannot always tell
 * before: its clock was ahead when the session came, and was then set right.
 */
export const renewing =
  (request: typeof fetch): typeof fetch =>
  async (input, options) => {
    const answer = await request(input, options);
    const headers = new Headers(options?.headers);
    const token = headers.get('Authorization')?.replace('Bearer ', '');
    if (answer.status < 400 || !token) return answer;
    const words = await answer.text();
    const renewed = hasRunOut(answer.status, words) && (await renewedToken(token));
    if (!renewed) return new Response(words, answer);
    headers.set('Authorization', `Bearer ${renewed}`);
    return request(input, { ...options, headers });
  };

const sendRenewing = renewing(fetchWithTimeout);

const send: typeof fetch = async (input, options) => {
  const address = String(input);
  if (!address.includes('/auth/v1/token?')) return sendRenewing(input, options);
  if (!address.endsWith('grant_type=refresh_token'))
    return byOwnClock(await fetchWithTimeout(input, options));
  try {
    const answer = await fetchWithTimeout(input, options);
    // Renewals are counted by network address, and whole mobile networks share few: no phone's own fault.
    const told = answer.status < 500 && answer.status !== 429;
    return told ? await byOwnClock(answer) : unreadable(new Error('NO_ANSWER'));
  } catch (reason) {
    return unreadable(reason);
  }
};

// Without an address the app still starts and tells that there is no connection.
export const supabase = createClient<Database>(
  supabaseUrl || 'http://unset.invalid',
  supabaseAnonKey || 'unset',
  {
    auth: {
      storage: sessionStore,
      storageKey: SESSION_KEY,
      autoRefreshToken: true,
      persistSession: true,
      detectSessionInUrl: false,
    },
    // Whoever waits at the door learns at once that there is no connection.
    db: { retry: false },
    global: { fetch: send },
  },
);
