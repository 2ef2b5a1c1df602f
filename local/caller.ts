import type { Database, Transaction } from './database.ts';
export type Claims = {
  role: 'anon' | 'authenticated' | 'service_role';
  /** The sign-in account. */
  sub?: string;
  email?: string;
  session_id?: string;
  exp?: number;
};

/** One part of the platform, mounted below its own path. */
export type Service = (request: Request, claims: Claims) => Promise<Response>;

/** Runs `work` in one transaction with the caller's database role, so that the rights really apply. */
export const asCaller = <T>(db: Database, claims: Claims, work: (tx: Transaction) => Promise<T>) =>
  db.transaction(async (tx) => {
    await tx.query(
      `select set_config('role', $1, true), set_config('request.jwt.claims', $2, true)`,
      [claims.role, JSON.stringify(claims)],
    );
    return work(tx);
  });
