/*
 * Answers HTTP requests under `/rest/v1/` with rows or procedure results from the database. A
 * request is first turned into an `Ask`, then `answer` picks by path and method who serves it
 * within the transaction from `asCaller`, and `responseTo` wraps the outcome. The schema is read
 * on first need and shared by later requests until `reload` drops it. Whatever throws along the
 * way is caught in one place, which answers with a JSON error.
 */
import { asCaller, type Service } from '../caller.ts';
import type { Database } from '../database.ts';
import { callProcedure } from './call.ts';
import { readRelation } from './read.ts';
import { Refusal, refusalOf } from './refusal.ts';
import { rangeParameters, readAccept, readPreferences, type Answer, type Ask } from './request.ts';
import { readSchema, type Schema } from './schema.ts';
import { deleteRows, insertRows, updateRows } from './write.ts';

const json = { 'content-type': 'application/json; charset=utf-8' };

/** Tables, views and procedures of the schema `public`, as the official client asks for them. */
export function restService(
  db: Database,
  { maxRows }: { maxRows: number },
): Service & { reload: () => void } {
  // Holds the promise rather than its result, so that requests arriving while the schema is being
  // read wait for the same read.
  let schema: Promise<Schema> | undefined;
  const reload = () => {
    schema = undefined;
  };

  const service: Service = async (request, claims) => {
    try {
      const reads = request.method === 'GET' || request.method === 'HEAD';
      const url = new URL(request.url);
      // Splitting comes before decoding, so an encoded slash stays inside its name:
      // `/rest/v1/a%2Fb` is the one part `a/b`.
      const path = url.pathname
        .replace(/^.*?\/rest\/v1\//, '')
        .split('/')
        .map(decoded);
      const profile = request.headers.get(reads ? 'accept-profile' : 'content-profile');
      if (profile && profile !== 'public') {
        throw new Refusal(
          406,
          'PGRST106',
          `Invalid schema: ${profile}`,
          null,
          'Only the following schemas are exposed: public',
        );
      }
      const ask = {
        method: request.method,
        parameters: [
          ...url.searchParams,
          ...(reads ? rangeParameters(request.headers.get('range'), url) : []),
        ],
        body: await request.text(),
        prefer: readPreferences(request.headers.get('prefer')),
        ...readAccept(request.headers.get('accept')),
        schema: await (schema ??= readSchema(db)),
        maxRows,
      };
      return responseTo(
        ask.method,
        await asCaller(db, claims, (tx) => answer({ ...ask, tx }, path)),
      );
    } catch (error) {
      // The role only decides how a missing permission is answered: 401 for `anon`, 403 for other
      // callers.
      const { status, code, message, details, hint } = refusalOf(error, claims.role !== 'anon');
      const body =
        request.method === 'HEAD' ? null : JSON.stringify({ code, details, hint, message });
      return new Response(body, { status, headers: json });
    }
  };
  return Object.assign(service, { reload });
}

const invalidPath = () => new Refusal(404, 'PGRST125', 'Invalid path specified in request URL');

function decoded(part: string) {
  try {
    return decodeURIComponent(part);
  } catch {
    // A broken escape such as `%zz` counts as a bad path; the `URIError` itself would be answered
    // as an internal error.
    throw invalidPath();
  }
}

function answer(ask: Ask, [name = '', procedure, ...rest]: string[]): Promise<Answer> {
  if (!name || rest.length || (procedure !== undefined && name !== 'rpc')) throw invalidPath();
  if (procedure !== undefined) {
    if (['GET', 'HEAD', 'POST'].includes(ask.method)) return callProcedure(ask, procedure);
    throw new Refusal(405, 'PGRST101', `Cannot use the ${ask.method} method on RPC`);
  }
  const relation = ask.schema.relations.get(name);
  if (!relation) {
    throw new Refusal(
      404,
      'PGRST205',
      `Could not find the table 'public.${name}' in the schema cache`,
    );
  }
  switch (ask.method) {
    case 'GET':
    case 'HEAD':
      return readRelation(ask, relation);
    case 'POST':
      return insertRows(ask, relation);
    case 'PATCH':
      return updateRows(ask, relation);
    case 'DELETE':
      return deleteRows(ask, relation);
    default:
      throw new Refusal(405, 'PGRST117', `Unsupported HTTP method: ${ask.method}`);
  }
}

function responseTo(method: string, { status, body, rows, offset, total, location }: Answer) {
  // The range includes both ends: offset 20 with 5 rows gives `20-24`. An empty page has no last
  // row and gives `*`.
  const range = offset === undefined || !rows ? '*' : `${offset}-${offset + rows - 1}`;
  return new Response(method === 'HEAD' ? null : body, {
    status,
    headers: {
      ...json,
      'content-range': `${range}/${total ?? '*'}`,
      ...(location && { location }),
    },
  });
}
