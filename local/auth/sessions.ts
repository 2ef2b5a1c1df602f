/*
 * Opens sessions, signs their access tokens and renews them. A session is a row in auth.sessions
 * with a chain of refresh tokens, each naming its parent. open starts the chain, and refresh
 * extends it through successor, which revokes the old token before adding the next, so at most one
 * is unused. Both answer through reply. close deletes session rows, and exists tells whether one
 * is still there.
 */
import { randomUUID } from 'node:crypto';

import { config } from '../config.ts';
import type { Database, Transaction } from '../database.ts';
import { now, randomToken, sign } from '../token.ts';
import { address, isBanned, type Account, type Accounts, type Attributes } from './accounts.ts';
import { Refusal } from './refusal.ts';

/**
 * A row of auth.refresh_tokens; parent is null for the first token of a session.
 */
type Link = { token: string; user_id: string; session_id: string; parent: string | null };

export type Sessions = ReturnType<typeof sessionsIn>;

/**
 * Works in the caller's transaction, so that revoking the old token and adding the new one succeed
 * or fail together.
 */
async function addRefreshToken(
  tx: Transaction,
  userId: string,
  sessionId: string,
  parent: string | null,
) {
  const token = randomToken();
  await tx.query(
    `insert into auth.refresh_tokens
       (token, user_id, session_id, parent, revoked, created_at, updated_at)
     values ($1, $2, $3, $4, false, now(), now())`,
    [token, userId, sessionId, parent],
  );
  return token;
}

export function sessionsIn(db: Database, accounts: Accounts, issuer: string, key: string) {
  async function reply(account: Account, sessionId: string, refreshToken: string) {
    // At 1000 with 3600 seconds allowed, both exp and expires_at are 4600, while expires_in stays
    // 3600. The claims are built anew on each renewal, so a changed role or metadata reaches the
    // client then.
    const expiry = now() + config.tokenSeconds;
    const claims = {
      iss: issuer,
      sub: account.id,
      aud: account.aud,
      role: account.role,
      email: account.email,
      phone: '',
      app_metadata: account.raw_app_meta_data ?? {},
      user_metadata: account.raw_user_meta_data ?? {},
      session_id: sessionId,
      aal: 'aal1',
      is_anonymous: false,
      iat: now(),
      exp: expiry,
    };
    return {
      access_token: sign(claims, key),
      token_type: 'bearer',
      expires_in: config.tokenSeconds,
      expires_at: expiry,
      refresh_token: refreshToken,
      user: await accounts.published(account),
    };
  }

  async function open(account: Account) {
    const sessionId = randomUUID();
    const token = await db.transaction(async (tx) => {
      await tx.query(
        `insert into auth.sessions (id, user_id, created_at, updated_at)
         values ($1, $2, now(), now())`,
        [sessionId, account.id],
      );
      await tx.query('update auth.users set last_sign_in_at = now() where id = $1', [account.id]);
      return addRefreshToken(tx, account.id, sessionId, null);
    });
    // The account was read before the update above, so the new sign-in time is put in by hand for
    // the reply.
    return reply({ ...account, last_sign_in_at: new Date() }, sessionId, token);
  }

  /** The hosted sign-in breaks on accounts that were made by SQL without these. */
  async function checkComplete(account: Account) {
    // Gives a row only for an account that has an identity and no null in the four columns; empty
    // strings count as filled. The select list is empty because only the number of rows matters.
    const { rows } = await db.query(
      `select from auth.users
       where id = $1 and exists (select from auth.identities where user_id = users.id)
         and num_nulls(confirmation_token, recovery_token, email_change_token_new, email_change) = 0`,
      [account.id],
    );
    if (rows.length === 0) {
      throw new Refusal(500, 'unexpected_failure', 'Database error querying schema');
    }
  }

  async function signIn({ email, password }: Attributes) {
    const account = await accounts.find('email', address(email));
    if (account) await checkComplete(account);
    if (!account || !(await accounts.hasPassword(account, password ?? ''))) {
      throw new Refusal(400, 'invalid_credentials', 'Invalid login credentials');
    }
    // A ban or an unconfirmed address is reported only after the password was right, so others do
    // not learn of it.
    if (isBanned(account)) throw new Refusal(400, 'user_banned', 'User is banned');
    if (!account.email_confirmed_at) {
      throw new Refusal(400, 'email_not_confirmed', 'Email not confirmed');
    }
    return open(account);
  }

  /** The token that follows `link`, or nothing for one that was used up long ago. */
  const successor = (link: Link) =>
    db.transaction(async (tx) => {
      // Tests and revokes in one statement, so of two requests with the same token only one can
      // take it. The other goes on to the query below.
      const taken = await tx.query(
        `update auth.refresh_tokens set revoked = true, updated_at = now()
         where token = $1 and not revoked returning token`,
        [link.token],
      );
      if (taken.rows.length > 0) {
        return addRefreshToken(tx, link.user_id, link.session_id, link.token);
      }
      // A client whose answer was lost on the way asks again with the token that it still has.
      const active = await tx.query<{ token: string }>(
        `select next.token from auth.refresh_tokens next, auth.refresh_tokens used
         where next.session_id = $1 and not next.revoked and used.token = $2
           and (next.parent = used.token or used.updated_at > now() - make_interval(secs => $3))`,
        [link.session_id, link.token, config.refreshReuseSeconds],
      );
      if (active.rows[0]) return active.rows[0].token;
      // Whoever holds the newest token is cut off too, as nothing tells the owner from the thief.
      // The result is returned and the error thrown later by refresh, because throwing here would
      // roll the revocation back.
      await tx.query('update auth.refresh_tokens set revoked = true where session_id = $1', [
        link.session_id,
      ]);
      return undefined;
    });

  async function refresh({ refresh_token: given }: { refresh_token?: string }) {
    const wrong = (code: string, reason: string) =>
      new Refusal(400, code, `Invalid Refresh Token: ${reason}`);
    const found = await db.query<Link>('select * from auth.refresh_tokens where token = $1', [
      given ?? '',
    ]);
    const link = found.rows[0];
    const account = link && (await accounts.find('id', link.user_id));
    if (!account) throw wrong('refresh_token_not_found', 'Refresh Token Not Found');
    // Checked before successor, so a refused renewal does not use up the token.
    if (isBanned(account)) throw wrong('user_banned', 'User Banned');
    const next = await successor(link);
    if (!next) throw wrong('refresh_token_already_used', 'Already Used');
    return reply(account, link.session_id, next);
  }

  const exists = async (id: string) =>
    (await db.query('select id from auth.sessions where id = $1', [id])).rows.length > 0;

  // 'local' deletes this session, 'others' all of the user's sessions but this one, and any other
  // scope, such as 'global', all of them.
  const close = (scope: string, userId: string, sessionId: string) =>
    db.query(
      `delete from auth.sessions where user_id = $1
         and case $3 when 'local' then id = $2 when 'others' then id <> $2 else true end`,
      [userId, sessionId, scope],
    );

  return { open, signIn, refresh, exists, close };
}
