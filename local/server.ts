/*
 * Runs the local platform as one HTTP server that hands each request to a service by the first
 * part of its path. A request is turned into a web `Request`, its key and token become claims, and
 * the service's `Response` is written back with the headers a browser needs. The services are
 * built only after the server listens, because several need its real address. Realtime shares the
 * same server and the same `identify`, and `close` takes everything down in the reverse direction,
 * the database last.
 */
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';

import type { Env } from '../supabase/functions/_shared/env.ts';
import { authService } from './auth/index.ts';
import type { Claims, Service } from './caller.ts';
import { config } from './config.ts';
import type { Database } from './database.ts';
import { functionsService } from './functions.ts';
import { type Mail, mailService } from './mail.ts';
import { restService } from './rest/index.ts';
import { startRealtime } from './realtime.ts';
import { storageService } from './storage/index.ts';
import { read } from './token.ts';

export const anonKey = 'norvela-local';
export const serviceKey = 'norvela-local-service';

/**
 * These keys are plain strings rather than signed tokens, so their claims are looked up and not
 * read from them.
 */
const keys = new Map<string, Claims>([
  [anonKey, { role: 'anon' }],
  [serviceKey, { role: 'service_role' }],
]);

/**
 * Scripts in a browser can read other than basic response headers only when they are listed; the
 * row counts travel in `content-range` and `x-total-count`.
 */
const exposed = 'content-range, x-total-count, link, x-supabase-api-version';

type Options = {
  db: Database;
  /** Signs the session tokens. */
  key: string;
  port: number;
  /** Folder of the stored files. */
  files: string;
  deliver: (mail: Mail) => void;
  secrets?: Partial<Env>;
};

/** How each part of the platform words a bearer token that it does not take. */
const refusals: Record<string, (reason: 'invalid' | 'expired') => Response> = {
  rest: (reason) =>
    Response.json(
      reason === 'expired'
        ? { code: 'PGRST303', message: 'JWT expired', details: null, hint: null }
        : { code: 'PGRST301', message: 'No suitable key was found', details: null, hint: null },
      { status: 401 },
    ),
  auth: (reason) =>
    Response.json(
      { code: 'bad_jwt', message: `invalid JWT: token is ${reason}` },
      { status: 403, headers: { 'x-supabase-api-version': '2024-01-01' } },
    ),
  storage: (reason) =>
    Response.json(
      { statusCode: '403', error: 'Unauthorized', message: `jwt ${reason}` },
      { status: 400 },
    ),
};

export async function serve({ db, key, port, files, deliver, secrets }: Options) {
  const server = createServer(async (incoming, outgoing) => {
    try {
      const response = await handle(await received(incoming));
      outgoing.writeHead(response.status, Object.fromEntries(response.headers));
      outgoing.end(Buffer.from(await response.arrayBuffer()));
    } catch {
      // The caller went away halfway, or sent what is no request.
      outgoing.destroy();
    }
  });
  // Else it would close a connection at the very moment when a busy caller sends its next request on it.
  server.keepAliveTimeout = 0;
  // A failure to listen, such as a port in use, rejects here and ends `serve`. With port 0 the
  // system picks a free one, which is why the address is read back afterwards.
  await new Promise<void>((done, failed) => {
    server.once('error', failed);
    server.listen(port, '127.0.0.1', done);
  });
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  // In the functions' settings, `secrets` can replace the keys and mail values set before it, but
  // not `SUPABASE_URL`, which comes after.
  const services = new Map<string, Service>([
    ['rest', restService(db, { maxRows: config.maxRows })],
    ['auth', authService(db, { url, key, deliver })],
    ['storage', storageService(db, { key, files })],
    ['mail', mailService(deliver)],
    [
      'functions',
      functionsService({
        SUPABASE_PUBLISHABLE_KEYS: JSON.stringify({ default: anonKey }),
        SUPABASE_SECRET_KEYS: JSON.stringify({ default: serviceKey }),
        MAIL_URL: `${url}/mail/v1`,
        MAIL_KEY: serviceKey,
        ...secrets,
        SUPABASE_URL: url,
      }),
    ],
  ]);

  async function received(incoming: IncomingMessage) {
    const chunks: Buffer[] = [];
    for await (const chunk of incoming) chunks.push(chunk as Buffer);
    const headers = Object.entries(incoming.headers).map(([name, value]) => [name, String(value)]);
    // An empty body has to be null, since `Request` throws when a GET or HEAD carries one.
    return new Request(url + incoming.url, {
      method: incoming.method,
      headers: headers as [string, string][],
      body: chunks.length > 0 ? Buffer.concat(chunks) : null,
    });
  }

  /** Whose key or session token this is. */
  function identify(token: string): Claims | 'invalid' | 'expired' {
    // The fixed keys come first; anything else must be a token signed with `key`. A string in
    // place of a payload is the reason for refusing it.
    const payload = keys.get(token) ?? read(token, key);
    return typeof payload === 'string' ? payload : (payload as Claims);
  }

  async function answer(request: Request) {
    const { pathname, searchParams } = new URL(request.url);
    // `/rest/v1/schools` splits into an empty part, `rest` and `v1`, so the first is skipped.
    const [, name = '', version] = pathname.split('/');
    const service = services.get(name);
    if (!service || version !== 'v1') {
      return Response.json({ message: 'no Route matched with those values' }, { status: 404 });
    }
    // These paths are let through without an `apikey`: a link opened from a mail or a picture's
    // address cannot send that header.
    const isOpen =
      ['storage', 'functions', 'mail'].includes(name) || pathname === '/auth/v1/verify';
    // The query string serves callers that cannot set headers.
    const apiKey = request.headers.get('apikey') ?? searchParams.get('apikey');
    if (!isOpen && !keys.has(apiKey ?? '')) {
      const message = apiKey ? 'Invalid API key' : 'No API key found in request';
      return Response.json({ message }, { status: 401 });
    }
    const bearer = /^Bearer (.+)$/i.exec(request.headers.get('authorization') ?? '')?.[1];
    // A session token says more than the key sent along with it, so it goes first. Without either,
    // the caller is anonymous.
    const caller = identify(bearer ?? apiKey ?? anonKey);
    if (typeof caller === 'string' && refusals[name]) return refusals[name](caller);
    const claims: Claims = typeof caller === 'string' ? { role: 'anon' } : caller;
    return service(request, claims);
  }

  async function handle(request: Request): Promise<Response> {
    // The functions answer a browser's questions themselves, as on the hosted platform.
    const isFunction = new URL(request.url).pathname.startsWith('/functions/');
    let response: Response;
    if (request.method === 'OPTIONS' && !isFunction) {
      response = new Response(null, {
        status: 204,
        headers: {
          'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
          'access-control-allow-headers':
            request.headers.get('access-control-request-headers') ?? '*',
          'access-control-max-age': '3600',
        },
      });
    } else {
      // Caught here rather than in the server's callback, so that a failing service still gives a
      // 500 with the cross-origin headers below; otherwise a browser would hide the answer from
      // its script.
      try {
        response = await answer(request);
      } catch (error) {
        console.error(request.method, new URL(request.url).pathname, error);
        response = Response.json({ message: 'Internal server error' }, { status: 500 });
      }
    }
    if (!isFunction) {
      response.headers.set('access-control-allow-origin', '*');
      response.headers.set('access-control-expose-headers', exposed);
    }
    return response;
  }

  // Needs `server` already listening and `identify` defined, and comes before the result is
  // returned, so callers find it ready.
  const stopRealtime = await startRealtime(db, server, identify);

  return {
    url,
    anonKey,
    serviceKey,
    db,
    /** Answers without the network. */
    fetch: (input: string | URL | Request, init?: RequestInit) => handle(new Request(input, init)),
    async close() {
      await stopRealtime();
      // With the idle timeout switched off, open connections would keep `server.close` waiting, so
      // they are cut first. The database goes last, as requests may use it until then.
      server.closeAllConnections();
      await new Promise((done) => server.close(done));
      await db.close();
    },
  };
}
