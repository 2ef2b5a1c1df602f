/*
 * Keeps the accounts of the local sign-in service in the tables of the auth schema. accountsIn
 * binds a database and hands out the functions that work on it. Address, password and ban are
 * checked before anything is written, and a breach is thrown as a Refusal with its status, code
 * and message. find gives the raw row, while create, change and list answer in the shape that
 * published makes. Writes that belong together share one transaction, and the answer is read
 * afresh after it.
 */
import { randomUUID } from 'node:crypto';

import { config } from '../config.ts';
import type { Database, Transaction } from '../database.ts';
import { randomToken } from '../token.ts';
import { Refusal } from './refusal.ts';

export type Account = {
  id: string;
  aud: string;
  role: string;
  email: string;
  email_confirmed_at: Date | null;
  last_sign_in_at: Date | null;
  raw_app_meta_data: Record<string, unknown> | null;
  raw_user_meta_data: Record<string, unknown> | null;
  /**
   * Shut out until this moment; null or a moment in the past means no ban.
   */
  banned_until: Date | null;
  created_at: Date;
  updated_at: Date;
};

/** What the client may name when it makes or changes an account. */
export type Attributes = {
  id?: string;
  email?: string;
  password?: string;
  email_confirm?: boolean;
  /**
   * Two names for the user's metadata: change prefers user_metadata and falls back on this one.
   */
  data?: Record<string, unknown>;
  user_metadata?: Record<string, unknown>;
  app_metadata?: Record<string, unknown>;
  ban_duration?: string;
};

export type Accounts = ReturnType<typeof accountsIn>;

/**
 * Number(null) is 0, so an account without a ban counts as one whose ban ended long ago.
 */
export const isBanned = (account: Account) => Number(account.banned_until) > Date.now();

export const address = (email: unknown) =>
  String(email ?? '')
    .trim()
    .toLowerCase();

function validAddress(email: unknown) {
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(address(email))) {
    throw new Refusal(400, 'validation_failed', 'Unable to validate email address: invalid format');
  }
  return address(email);
}

const addressTaken = () =>
  new Refusal(422, 'email_exists', 'A user with this email address has already been registered');

function checkPassword(password: string) {
  const { passwordLength, passwordCharacters } = config;
  // Keyed by reason: the sentences are joined into one message and the keys go along as a list, so
  // a password that breaks both rules reports "length" and "characters" together.
  const sentences = new Map<string, string>();
  if (password.length < passwordLength) {
    sentences.set('length', `Password should be at least ${passwordLength} characters.`);
  }
  // Each set is a string of characters, of which the password must contain at least one.
  if (!passwordCharacters.every((set) => [...set].some((one) => password.includes(one)))) {
    const sets = passwordCharacters.join(', ');
    sentences.set('characters', `Password should contain at least one character of each: ${sets}.`);
  }
  if (sentences.size > 0) {
    const message = [...sentences.values()].join(' ');
    throw new Refusal(422, 'weak_password', message, [...sentences.keys()]);
  }
}

/** "none", or hours, minutes and seconds as in "1h30m": until when the account is shut out. */
function bannedUntil(duration: string) {
  if (duration === 'none') return null;
  // The parts found must give back the whole text when joined. "1h30m" does and makes 3600 + 1800
  // = 5400 seconds; "1h 30m" loses its space and "90" has no unit, so both are refused.
  const parts = [...duration.matchAll(/(\d+(?:\.\d+)?)([hms])/g)];
  if (parts.length === 0 || parts.map(([text]) => text).join('') !== duration) {
    throw new Refusal(400, 'validation_failed', 'invalid format for ban duration');
  }
  const unit = { h: 3600, m: 60, s: 1 };
  const seconds = parts.reduce(
    (sum, [, count, name]) => sum + Number(count) * unit[name as keyof typeof unit],
    0,
  );
  return new Date(Date.now() + seconds * 1000);
}

/**
 * The database makes the hash, with a new salt each time. It runs in the caller's transaction, so
 * the password and the other changes to the account are kept or dropped together.
 */
const setPassword = (tx: Transaction, id: string, password: string) =>
  tx.query(
    `update auth.users set encrypted_password = extensions.crypt($2, extensions.gen_salt('bf', 6))
     where id = $1`,
    [id, password],
  );

export function accountsIn(db: Database) {
  // The column name becomes part of the SQL, so its type admits just three fixed names, while the
  // value goes in as a parameter. Because of the cast, an id that is no UUID finds nothing instead
  // of raising an error.
  const find = async (column: 'id' | 'email' | 'recovery_token', value: string) =>
    (await db.query<Account>(`select * from auth.users where ${column}::text = $1`, [value]))
      .rows[0];

  // The stored hash contains its salt, so hashing the given password with it must yield the same
  // hash again. An account without a password gives null, which counts as no match.
  const hasPassword = async (account: Account, password: string) => {
    const { rows } = await db.query<{ same: boolean | null }>(
      `select encrypted_password = extensions.crypt($2, encrypted_password) as same
       from auth.users where id = $1`,
      [account.id, password],
    );
    return rows[0]?.same === true;
  };

  /** As the client shows it. */
  async function published(account: Account) {
    const identities = await db.query(
      `select id as identity_id, provider_id as id, user_id, identity_data, provider,
              last_sign_in_at, created_at, updated_at, email
       from auth.identities where user_id = $1`,
      [account.id],
    );
    // The fields are named singly, as spreading the row would hand out the password hash too.
    // Missing dates become undefined, which JSON leaves out.
    return {
      id: account.id,
      aud: account.aud,
      role: account.role,
      email: account.email,
      email_confirmed_at: account.email_confirmed_at ?? undefined,
      confirmed_at: account.email_confirmed_at ?? undefined,
      phone: '',
      last_sign_in_at: account.last_sign_in_at ?? undefined,
      app_metadata: account.raw_app_meta_data ?? {},
      user_metadata: account.raw_user_meta_data ?? {},
      identities: identities.rows,
      banned_until: account.banned_until ?? undefined,
      created_at: account.created_at,
      updated_at: account.updated_at,
      is_anonymous: false,
    };
  }

  async function create(wanted: Attributes) {
    const email = validAddress(wanted.email);
    // Without a password a random one is set, which the answer does not contain. Its ending adds a
    // small letter, a capital and a digit, since checkPassword judges it as well.
    const password = wanted.password ?? `${randomToken()}aA1`;
    checkPassword(password);
    if (await find('email', email)) throw addressTaken();
    const id = wanted.id ?? randomUUID();
    await db.transaction(async (tx) => {
      // The caller's app_metadata is spread last, so it can replace the provider entries. The
      // confirmation date is set only when email_confirm is true.
      await tx.query(
        `insert into auth.users
           (instance_id, id, aud, role, email, email_confirmed_at, confirmation_token,
            recovery_token, email_change_token_new, email_change, raw_app_meta_data,
            raw_user_meta_data, banned_until, created_at, updated_at)
         values ('00000000-0000-0000-0000-000000000000', $1, 'authenticated', 'authenticated', $2,
                 case when $3 then now() end, '', '', '', '', $4, $5, $6, now(), now())`,
        [
          id,
          email,
          wanted.email_confirm ?? false,
          { provider: 'email', providers: ['email'], ...wanted.app_metadata },
          wanted.user_metadata ?? {},
          bannedUntil(wanted.ban_duration ?? 'none'),
        ],
      );
      await setPassword(tx, id, password);
      await tx.query(
        `insert into auth.identities
           (provider_id, user_id, identity_data, provider, created_at, updated_at)
         values ($1, $2, $3, 'email', now(), now())`,
        [id, id, { sub: id, email, email_verified: false, phone_verified: false }],
      );
    });
    return published((await find('id', id))!);
  }

  /** A new password ends the account's sessions, but for the one that asked. */
  async function change(account: Account, wanted: Attributes, askingSession: string | null) {
    if (wanted.password !== undefined) {
      checkPassword(wanted.password);
      // Asked only when a session of the account makes the change. With askingSession null, the
      // password it already has is accepted.
      if (askingSession && (await hasPassword(account, wanted.password))) {
        throw new Refusal(
          422,
          'same_password',
          'New password should be different from the old password.',
        );
      }
    }
    const email = wanted.email === undefined ? account.email : validAddress(wanted.email);
    // Looked up even when the address stays the same: the holder is then the account itself, which
    // is no conflict.
    const holder = await find('email', email);
    if (holder && holder.id !== account.id) {
      // The hosted service tells no reason here either.
      throw new Refusal(500, 'unexpected_failure', 'Error updating user');
    }
    // Left out, the ban stays as it is; "none" lifts it, and "24h" shuts the account out for a day
    // from now.
    const banned =
      wanted.ban_duration === undefined ? account.banned_until : bannedUntil(wanted.ban_duration);
    await db.transaction(async (tx) => {
      // An earlier confirmation date is kept, and leaving out email_confirm does not withdraw it.
      // Metadata is merged at the top level: {a: 1, b: 2} with {b: 3} becomes {a: 1, b: 3}, so a
      // key that is left out stays.
      await tx.query(
        `update auth.users set email = $2, banned_until = $3, updated_at = now(),
           email_confirmed_at = coalesce(email_confirmed_at, case when $4 then now() end),
           raw_user_meta_data = coalesce(raw_user_meta_data, '{}') || $5,
           raw_app_meta_data = coalesce(raw_app_meta_data, '{}') || $6
         where id = $1`,
        [
          account.id,
          email,
          banned,
          wanted.email_confirm ?? false,
          wanted.user_metadata ?? wanted.data ?? {},
          wanted.app_metadata ?? {},
        ],
      );
      // The identity holds its own copy of the address, which would go stale without this.
      await tx.query(
        `update auth.identities
         set identity_data = identity_data || jsonb_build_object('email', $2::text)
         where user_id = $1 and provider = 'email'`,
        [account.id, email],
      );
      if (wanted.password !== undefined) {
        await setPassword(tx, account.id, wanted.password);
        // With askingSession null, "is distinct from" is true for each session and ends them all;
        // a plain <> would yield null and delete none.
        await tx.query('delete from auth.sessions where user_id = $1 and id is distinct from $2', [
          account.id,
          askingSession,
        ]);
      }
    });
    return published((await find('id', account.id))!);
  }

  async function list(page: number, size: number) {
    // The window count is taken before the limit, so each row carries the total over all pages.
    // Page 3 with size 50 skips 100 rows. The id settles the order of accounts created at the same
    // moment, which could otherwise change from page to page.
    const { rows } = await db.query<Account & { total: number }>(
      `select *, (count(*) over ())::integer as total from auth.users
       order by created_at desc, id limit $1 offset $2`,
      [size, (page - 1) * size],
    );
    return { users: await Promise.all(rows.map(published)), total: rows[0]?.total ?? 0 };
  }

  const remove = (id: string) => db.query('delete from auth.users where id = $1', [id]);

  return { find, hasPassword, published, create, change, list, remove };
}
