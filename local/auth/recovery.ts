/*
 * Lets a user back in through a mailed link. sendMail saves the digest of a random token and mails
 * the token itself; follow takes it and redirects to the app with a session. If the request came
 * with a challenge, the redirect carries a short-lived code instead, which exchangeCode trades for
 * the session. The digests are in the database, but challenges and codes are held in memory, so a
 * restart loses them.
 */
import { createHash, randomUUID } from 'node:crypto';

import { config } from '../config.ts';
import type { Database } from '../database.ts';
import type { Mail } from '../mail.ts';
import { now, randomToken } from '../token.ts';
import { address, isBanned, type Accounts } from './accounts.ts';
import { Refusal } from './refusal.ts';
import type { Sessions } from './sessions.ts';

type Wish = { email?: string; code_challenge?: string; code_challenge_method?: string };

/**
 * Also the form of an S256 challenge, so one function serves for stored tokens and for checking a
 * verifier.
 */
const digest = (text: string) => createHash('sha256').update(text).digest('base64url');

/** The browser version, which runs on this machine at any port. */
function isHere(address: string) {
  const { protocol, hostname } = URL.parse(address) ?? {};
  return protocol === 'http:' && (hostname === 'localhost' || hostname === '127.0.0.1');
}

/** Where a mail's link may lead: the list of config.toml or this machine, else the site itself. */
const allowedRedirect = (wanted: string | null) =>
  wanted && (config.redirectUrls.includes(wanted) || isHere(wanted)) ? wanted : config.siteUrl;

export function recoveryOf(
  db: Database,
  accounts: Accounts,
  sessions: Sessions,
  { address: home, deliver }: { address: string; deliver: (mail: Mail) => void },
) {
  /** Challenges that came with the wish for a mail, by the mail's token. */
  const challenges = new Map<string, string>();
  /** Codes that give a session to the device which knows the verifier. */
  const codes = new Map<string, { userId: string; challenge: string; until: number }>();

  async function sendMail(wish: Wish, redirectTo: string | null) {
    const account = await accounts.find('email', address(wish.email));
    // The same answer for an unknown address: nobody learns here who has an account.
    if (!account) return {};
    const token = randomToken();
    if (wish.code_challenge) {
      // exchangeCode compares SHA-256 digests, so a challenge made in another way could never
      // match.
      if (wish.code_challenge_method !== 's256') {
        throw new Refusal(400, 'validation_failed', 'code challenge method must be s256');
      }
      challenges.set(token, wish.code_challenge);
    }
    // Overwrites the token of an earlier mail, so only the newest link works.
    await db.query(
      'update auth.users set recovery_token = $2, recovery_sent_at = now() where id = $1',
      [account.id, digest(token)],
    );
    const query = { token, type: 'recovery', redirect_to: allowedRedirect(redirectTo) };
    const link = `${home}/verify?${new URLSearchParams(query)}`;
    deliver({ to: account.email, subject: config.recoverySubject, text: link });
    return {};
  }

  async function take(token: string) {
    const account = token ? await accounts.find('recovery_token', digest(token)) : undefined;
    // Clears the token and checks its age in one statement. With 3600 seconds allowed, a mail sent
    // 3601 seconds ago changes no row. An unknown token makes $1 null, which equals no id, so it
    // gets the same refusal. The cleared value is an empty string because checkComplete in
    // sessions.ts refuses sign-in when the column is null.
    const taken = await db.query(
      `update auth.users set recovery_token = ''
       where id = $1 and recovery_sent_at > now() - make_interval(secs => $2) returning id`,
      [account?.id ?? null, config.mailLinkSeconds],
    );
    if (!account || taken.rows.length === 0) {
      throw new Refusal(403, 'otp_expired', 'Email link is invalid or has expired');
    }
    if (isBanned(account)) throw new Refusal(403, 'user_banned', 'User is banned');
    return account;
  }

  /** The link of a mail leads back into the app with a session, a code or an error. */
  async function follow(token: string, redirectTo: string | null) {
    // The address comes back in the link's query, where it may have been edited, so it is checked
    // again. It is needed outside the try because errors are sent there too.
    const target = new URL(allowedRedirect(redirectTo));
    try {
      const account = await take(token);
      const challenge = challenges.get(token);
      if (challenge) {
        const code = randomUUID();
        // Valid for 300 seconds: a code made at 1000 is accepted at 1299 and refused at 1300.
        codes.set(code, { userId: account.id, challenge, until: now() + 300 });
        target.searchParams.set('code', code);
      } else {
        // The tokens go into the fragment, which browsers do not send to the server. The user is
        // left out, and the numbers are turned into text for URLSearchParams.
        const { user: _, expires_at, expires_in, ...tokens } = await sessions.open(account);
        target.hash = new URLSearchParams({
          ...tokens,
          expires_at: String(expires_at),
          expires_in: String(expires_in),
          type: 'recovery',
        }).toString();
      }
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      target.hash = new URLSearchParams({
        error: 'access_denied',
        error_code: error.code,
        error_description: error.message,
      }).toString();
    }
    return new Response(null, { status: 303, headers: { location: target.href } });
  }

  async function exchangeCode(given: { auth_code?: string; code_verifier?: string }) {
    const code = codes.get(given.auth_code ?? '');
    // An unknown code, an expired one and a deleted account all end without an account and share
    // one refusal.
    const account = code && code.until > now() && (await accounts.find('id', code.userId));
    if (!account) {
      throw new Refusal(
        404,
        'flow_state_not_found',
        'invalid flow state, no valid flow state found',
      );
    }
    if (digest(given.code_verifier ?? '') !== code.challenge) {
      throw new Refusal(
        400,
        'bad_code_verifier',
        'code challenge does not match previously saved code verifier',
      );
    }
    // Removed only after the verifier matched, so a wrong guess does not use up the code of the
    // device that asked.
    codes.delete(given.auth_code ?? '');
    return sessions.open(account);
  }

  return { sendMail, take, follow, exchangeCode };
}
