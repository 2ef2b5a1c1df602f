import { corsHeaders } from '@supabase/supabase-js/cors';

import type { Env } from './env.ts';

/** Says like the database's refusals "CODE: sentence"; the app has its own text for each code. */
export class Refusal extends Error {
  readonly status: number;

  constructor(message: string, status = 400) {
    super(message);
    this.status = status;
  }
}

export const forbidden = () => new Refusal('ACCESS_DENIED: Action non autorisée', 403);

const invalidAddress = () => new Refusal('BAD_EMAIL: Adresse email invalide');

/** What the sign-in service has against an address. */
export function addressRefusal(error: { code?: string }) {
  if (error.code === 'email_exists') return new Refusal('EMAIL_TAKEN: Cet email est déjà utilisé');
  if (error.code === 'validation_failed') return invalidAddress();
  return error;
}

const answer = (body: object, status = 200) =>
  Response.json(body, { status, headers: corsHeaders });

type Body = Record<string, unknown>;

const malformed = () => new Refusal('BAD_REQUEST: Demande incorrecte');

/** A timer may send nothing. */
async function bodyOf(request: Request): Promise<Body> {
  try {
    const body: unknown = JSON.parse((await request.text()) || '{}');
    if (body && typeof body === 'object' && !Array.isArray(body)) return body as Body;
  } catch {
    // Refused like any other value.
  }
  throw malformed();
}

/** The database could not take a value as what it has to be: an id, a day, one of a few words. */
const isMalformed = (error: unknown) =>
  /^(22|23502|23514)/.test(String((error as { code?: unknown } | null)?.code));

/** A server function: what `work` gives is its answer, every failure has its `error`. */
export const endpoint =
  (work: (body: Body, request: Request, env: Env) => Promise<object>) =>
  async (request: Request, env: Env): Promise<Response> => {
    if (request.method === 'OPTIONS') {
      return new Response(null, { status: 204, headers: corsHeaders });
    }
    try {
      return answer(await work(await bodyOf(request), request, env));
    } catch (thrown) {
      const error = isMalformed(thrown) ? malformed() : thrown;
      if (error instanceof Refusal) return answer({ error: error.message }, error.status);
      console.error((error as Error).message);
      return answer({ error: 'SERVICE_FAILED: Le service a rencontré une erreur, réessayez' }, 500);
    }
  };

/** Trimmed; null for blanks and anything but a text. */
export const text = (value: unknown) => (typeof value === 'string' && value.trim()) || null;

/** In lower case, as the sign-in service keeps addresses. */
export function addressOf(value: unknown) {
  const address = text(value)?.toLowerCase();
  if (!address) throw invalidAddress();
  return address;
}
