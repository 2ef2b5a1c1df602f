/*
 * Runs `wrap` through a real client whose `fetch` is faked, so that the requests it sends can be
 * counted.
 */
import { createClient } from '@supabase/supabase-js';

import { wrap } from './result';

test('a write that the database gave up for another one goes out once more', async () => {
  const answers = ['40P01', '40P01', '23505'];
  const fetch = jest.fn(async () =>
    Response.json({ code: answers.shift(), message: 'refused' }, { status: 500 }),
  );
  const client = createClient('http://backend.test', 'key', { global: { fetch } });
  expect(await wrap(client.rpc('pay'))).toEqual({ data: null, error: 'refused' });
  // One retry and no more: the second '40P01' comes back as the error.
  expect(fetch).toHaveBeenCalledTimes(2);
  expect(await wrap(client.rpc('pay'))).toEqual({ data: null, error: 'refused' });
  // '23505' is another code, so it goes out once.
  expect(fetch).toHaveBeenCalledTimes(3);
});
