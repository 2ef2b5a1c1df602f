/*
 * Serves the handler over HTTP, reading the environment anew for each request.
 */
import type { Env } from '../_shared/env.ts';
import { handler } from './handler.ts';

Deno.serve((request) => handler(request, Deno.env.toObject() as Env));
