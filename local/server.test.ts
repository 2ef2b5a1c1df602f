/*
 * Checks the local server from outside, over HTTP and through the official client. The tests share
 * one backend, started before the first and closed after the last, and rely on the data it starts
 * with.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';

import { startBackend } from './testing.ts';

const backend = await startBackend();
after(() => backend.close());

test('keys and tokens are asked for as on the hosted platform', async () => {
  const apikey = backend.anonKey;
  // The signature is just `x`, so it cannot match the payload.
  const stranger = 'Bearer eyJhbGciOiJIUzI1NiIsInR5cCI6IkpXVCJ9.eyJyb2xlIjoic2VydmljZV9yb2xlIn0.x';
  // The same bearer gives 401 from one service and 403 from another, as each words its own
  // refusal.
  for (const [path, headers, status] of [
    ['/rest/v1/schools', {}, 401],
    ['/rest/v1/schools', { apikey: 'other' }, 401],
    ['/rest/v1/schools', { apikey, authorization: stranger }, 401],
    ['/auth/v1/user', { apikey, authorization: stranger }, 403],
    ['/auth/v1/health', { apikey }, 200],
    ['/functions/v1/unknown', {}, 404],
    ['/functions/v1/..%2f..%2flocal', {}, 404],
    ['/elsewhere', { apikey }, 404],
  ] as [string, Record<string, string>, number][]) {
    const answer = await fetch(backend.url + path, { headers });
    assert.equal(answer.status, status, `${path} ${JSON.stringify(headers)}`);
  }
});

test('a browser may call every part, and reads the counts', async () => {
  // One path is answered by the server itself, the other by the function.
  for (const path of ['/rest/v1/schools', '/functions/v1/reset-user-password']) {
    const answer = await fetch(backend.url + path, {
      method: 'OPTIONS',
      headers: {
        origin: 'http://localhost:8081',
        'access-control-request-method': 'POST',
        'access-control-request-headers': 'apikey,authorization,prefer',
      },
    });
    assert.ok(answer.ok);
    assert.equal(answer.headers.get('access-control-allow-origin'), '*');
    assert.match(answer.headers.get('access-control-allow-headers') ?? '', /authorization/);
  }
  const client = await backend.signIn('directrice@ecole.test');
  // `head` brings no rows, so the count can only come from a response header that the server sets.
  const { count } = await client.from('classes').select('*', { count: 'exact', head: true });
  assert.equal(count, 6);
});
