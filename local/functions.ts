/*
 * Answers a request for a server function by importing its handler into this process and passing
 * it the request and the shared `env`, once the name and the caller's claims have been checked.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

import type { Env } from '../supabase/functions/_shared/env.ts';
import type { Service } from './caller.ts';
import { config, supabaseFolder } from './config.ts';

type Handler = (request: Request, env: Env) => Promise<Response>;

/** The server functions, in this process. */
export const functionsService =
  (env: Env): Service =>
  async (request, claims) => {
    const name = new URL(request.url).pathname.split('/')[3] ?? '';
    const file = join(supabaseFolder, 'functions', name, 'handler.ts');
    // The pattern comes first, so `_shared` or `..` is refused without a look at the disk.
    if (!/^[a-z][a-z-]*$/.test(name) || !existsSync(file)) {
      return Response.json({ code: 'NOT_FOUND', message: 'Function not found' }, { status: 404 });
    }
    // A browser's preflight carries no token, so OPTIONS passes without a `sub`.
    if (config.checksToken(name) && request.method !== 'OPTIONS' && !claims.sub) {
      return Response.json({ code: 401, message: 'Invalid JWT' }, { status: 401 });
    }
    const { handler } = (await import(pathToFileURL(file).href)) as { handler: Handler };
    return handler(request, env);
  };
