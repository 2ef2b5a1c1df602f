/*
 * Answers the HTTP requests below /auth/v1 by handing them to accounts, sessions and recovery. The
 * path decides who may ask: admin routes need the service role, three routes need a live session,
 * and the rest are open to anybody. Handlers return a plain object or a finished Response and
 * throw a Refusal to say no. The function returned at the end turns all of these into the reply.
 * The claims arrive as an argument and are not verified here.
 */
import type { Claims, Service } from '../caller.ts';
import type { Database } from '../database.ts';
import type { Mail } from '../mail.ts';
import { accountsIn, address, isBanned, type Attributes } from './accounts.ts';
import { recoveryOf } from './recovery.ts';
import { Refusal } from './refusal.ts';
import { sessionsIn } from './sessions.ts';

/** Sign-in accounts and their sessions, as the official client asks for them. */
export function authService(
  db: Database,
  { url, key, deliver }: { url: string; key: string; deliver: (mail: Mail) => void },
): Service {
  // Serves twice: as the issuer written into access tokens and as the base of the links in mails.
  const home = `${url}/auth/v1`;
  const accounts = accountsIn(db);
  const sessions = sessionsIn(db, accounts, home, key);
  const recovery = recoveryOf(db, accounts, sessions, { address: home, deliver });
  const grants = new Map<string | null, (given: object) => Promise<object>>([
    ['password', sessions.signIn],
    ['refresh_token', sessions.refresh],
    ['pkce', recovery.exchangeCode],
  ]);

  /** For everybody, signed in or not; nothing when the route is another. */
  async function answerAnyone(route: string, query: URLSearchParams, request: Request) {
    switch (route) {
      case 'GET /health':
        return { name: 'embedded', description: 'For development and tests' };
      case 'POST /token': {
        // A missing grant_type gives null, which finds no entry and so ends in the same refusal as
        // an unknown one.
        const grant = grants.get(query.get('grant_type'));
        if (!grant) throw new Refusal(400, 'validation_failed', 'unsupported_grant_type');
        return grant(await request.json());
      }
      case 'POST /signup':
        throw new Refusal(422, 'signup_disabled', 'Signups not allowed for this instance');
      case 'POST /recover':
        return recovery.sendMail(await request.json(), query.get('redirect_to'));
      case 'GET /verify':
        return recovery.follow(query.get('token') ?? '', query.get('redirect_to'));
      case 'POST /verify': {
        const { token_hash: token, type } = await request.json();
        if (type !== 'recovery') {
          throw new Refusal(400, 'validation_failed', 'Verify requires a recovery token');
        }
        return sessions.open(await recovery.take(String(token ?? '')));
      }
    }
    return undefined;
  }

  // Without an id, POST creates an account and any other method lists them. With an id the account
  // is looked up first, so an unknown one gives 404 whatever the method.
  async function answerAdmin(id: string | undefined, query: URLSearchParams, request: Request) {
    if (!id && request.method === 'POST') return accounts.create(await request.json());
    if (!id) {
      const { users, total } = await accounts.list(
        Number(query.get('page') || 1),
        Number(query.get('per_page') || 50),
      );
      // The client reads the total from this header, which is why the list is returned as a
      // finished Response.
      const headers = { 'x-total-count': String(total) };
      return Response.json({ users, aud: 'authenticated' }, { headers });
    }
    const account = await accounts.find('id', id);
    if (!account) throw new Refusal(404, 'user_not_found', 'User not found');
    if (request.method === 'PUT') return accounts.change(account, await request.json(), null);
    if (request.method === 'DELETE') await accounts.remove(id);
    // Reached by DELETE too: the account was loaded before its removal, so the reply can still
    // describe it.
    return accounts.published(account);
  }

  async function answerMember(
    route: string,
    query: URLSearchParams,
    request: Request,
    { sub, session_id: sessionId }: Claims,
  ) {
    if (!sub || !sessionId) {
      throw new Refusal(403, 'bad_jwt', 'invalid claim: missing sub claim');
    }
    const account = await accounts.find('id', sub);
    if (!account) {
      throw new Refusal(403, 'user_not_found', 'User from sub claim in JWT does not exist');
    }
    // An access token keeps its valid signature until it expires, so this lookup is what makes a
    // sign-out take effect at once.
    if (!(await sessions.exists(sessionId))) {
      throw new Refusal(
        403,
        'session_not_found',
        'Session from session_id claim in JWT does not exist',
      );
    }
    // Comes before the check for a ban, so a banned user can still sign out.
    if (route === 'POST /logout') {
      await sessions.close(query.get('scope') ?? 'global', sub, sessionId);
      return new Response(null, { status: 204 });
    }
    if (isBanned(account)) throw new Refusal(403, 'user_banned', 'User is banned');
    if (route === 'GET /user') return accounts.published(account);
    const { password, data, email } = (await request.json()) as Attributes;
    // The present address may be sent along unchanged, but a different one is refused. The address
    // is never passed on to the change below.
    if (email !== undefined && address(email) !== account.email) {
      throw new Refusal(422, 'email_address_not_authorized', 'Only the school changes addresses');
    }
    return accounts.change(account, { password, data }, sessionId);
  }

  async function answer(request: Request, claims: Claims) {
    const { pathname, searchParams: query } = new URL(request.url);
    const path = pathname.replace('/auth/v1', '');
    const route = `${request.method} ${path}`;
    if (path.startsWith('/admin/users')) {
      if (claims.role !== 'service_role') throw new Refusal(403, 'not_admin', 'User not allowed');
      // '/admin/users/42' splits into '', 'admin', 'users' and '42', so index 3 is the id. For
      // '/admin/users' it is undefined, which means create or list.
      return answerAdmin(path.split('/')[3], query, request);
    }
    if (['GET /user', 'PUT /user', 'POST /logout'].includes(route)) {
      return answerMember(route, query, request, claims);
    }
    const reply = await answerAnyone(route, query, request);
    if (!reply) throw new Refusal(404, 'not_found', 'Not found');
    return reply;
  }

  return async (request, claims) => {
    try {
      // The await has to stay inside the try, otherwise a Refusal from a handler would pass the
      // catch below.
      const reply = await answer(request, claims);
      return reply instanceof Response ? reply : Response.json(reply);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      const { status, code, message, reasons } = error;
      // With this version header the client takes the error code from `code` in the body. When
      // there are no reasons, weak_password is undefined and JSON leaves it out.
      return Response.json(
        { code, message, weak_password: reasons && { reasons } },
        { status, headers: { 'x-supabase-api-version': '2024-01-01' } },
      );
    }
  };
}
