/*
 * Checks with scripted answers which ids `keepIds` sends again and which it replaces.
 */
import { keepIds } from './keepIds';

test('a row that an earlier try stored keeps its id, unless it was cancelled since', async () => {
  const ids = keepIds();
  const tries: string[][] = [];
  const send = (...errors: (string | null)[]) =>
    ids.send('ask', async (idOf) => {
      tries.push([idOf('Adam'), idOf('Lina')]);
      const error = errors.shift()!;
      return { error: error && error.replace('LINA', idOf('Lina')) };
    });

  expect(await send('Network request failed')).toEqual({ error: 'Network request failed' });
  expect(await send('CANCELLED_SINCE: LINA', null)).toEqual({ error: null });
  await send(null);
  // Three sends make four tries: the cancelled Lina makes the second send try again by itself, and
  // its success lets the third begin with new ids.
  const [first, again, anew, next] = tries as [string[], string[], string[], string[]];
  expect(again).toEqual(first);
  expect([anew[0] === first[0], anew[1] === first[1]]).toEqual([true, false]);
  expect(next.some((id) => anew.includes(id))).toBe(false);
});
