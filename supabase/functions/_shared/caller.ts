import { createClient } from '@supabase/supabase-js';

import { forbidden, Refusal } from './endpoint.ts';
import type { Env } from './env.ts';
import { isDirection, isOffice } from './roles.ts';

const auth = { persistSession: false, autoRefreshToken: false };

const keyOf = (list: string | undefined, older: string | undefined): string =>
  (list && (JSON.parse(list) as { default?: string }).default) || older || '';

/** Passes every right: ask the caller's own client first whether the row is the caller's to touch. */
export const serviceClient = (env: Env) =>
  createClient(env.SUPABASE_URL, keyOf(env.SUPABASE_SECRET_KEYS, env.SUPABASE_SERVICE_ROLE_KEY), {
    auth,
  });

const authorizationOf = (request: Request) => request.headers.get('Authorization') ?? '';

/** Has the rights of whoever sent the request, which may be nobody. */
export const callerClient = (request: Request, env: Env) =>
  createClient(env.SUPABASE_URL, keyOf(env.SUPABASE_PUBLISHABLE_KEYS, env.SUPABASE_ANON_KEY), {
    auth,
    global: { headers: { Authorization: authorizationOf(request) } },
  });

/** The active member behind the request's token, with a client that has this member's rights. */
export async function callerOf(request: Request, env: Env) {
  const client = callerClient(request, env);
  const token = authorizationOf(request).replace(/^Bearer /i, '');
  const session = await client.auth.getUser(token || 'none');
  if (!session.data.user)
    throw new Refusal('UNAUTHENTICATED: Session expirée, reconnectez-vous', 401);
  const { data, error } = await client
    .from('users')
    .select('school_id, role:roles!inner(name)')
    .eq('auth_id', session.data.user.id)
    .eq('status', 'actif')
    .maybeSingle<{ school_id: string; role: { name: string } }>();
  if (error) throw error;
  if (!data) throw new Refusal('ACCOUNT_BLOCKED: Compte bloqué', 403);
  const role = data.role.name
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '');
  return {
    client,
    authId: session.data.user.id,
    schoolId: data.school_id,
    isDirection: isDirection(role),
    isOffice: isOffice(role),
  };
}

/** The database and outside timers prove themselves with the project's own key. */
export function mustBeJob(request: Request, env: Env) {
  if (!env.JOB_KEY || request.headers.get('x-job-key') !== env.JOB_KEY) throw forbidden();
}
