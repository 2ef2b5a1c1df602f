/*
 * Checks how the hook queues presses from several rows, keeps a refusal in sight and recovers from
 * a throw. The helper hands out actions that stay pending, so a test can press other rows while
 * one runs and then choose how and when it ends.
 */
import { act, renderHook } from '@testing-library/react-native';

import '@/i18n';
import { failed, ok, type Result } from '@/data/result';

import { useRowActions } from './useRowActions';

/** Actions that end when they are told to. */
function actions() {
  const started: string[] = [];
  const ends = new Map<string, (answer: Result<null>) => void>();
  return {
    started,
    of: (name: string) => () => {
      started.push(name);
      // A second start under the same name replaces the first resolver, so `end` settles the
      // latest one; ending a name that has not started throws.
      return new Promise<Result<null>>((resolve) => ends.set(name, resolve));
    },
    end: (name: string, answer: Result<null> = ok(null)) =>
      act(async () => ends.get(name)!(answer)),
  };
}

test('each row that is pressed has its turn, and only one action', async () => {
  const told = jest.fn();
  const closed = jest.fn();
  const { result } = await renderHook(() => useRowActions({ tell: told }));
  const { started, of, end } = actions();
  const press = (row: string, name: string) =>
    act(async () => result.current.run(row, name, of(`${name} ${row}`), { last: closed }));

  await press('a', 'confirm');
  await press('b', 'refuse');
  await press('a', 'refuse');
  await press('b', 'refuse');
  // Both later presses are dropped, not queued: rows a and b are already taken.
  expect(started).toEqual(['confirm a']);
  expect([...result.current.doing]).toEqual([
    ['a', 'confirm'],
    ['b', 'refuse'],
  ]);

  // The refusal is still to be read while other rows have their turn, and when they have had it.
  await end('confirm a', failed('BOOKING_CLOSED: …'));
  expect(told).toHaveBeenLastCalledWith("Cette réservation n'attend plus de réponse", 'a');
  expect([started, [...result.current.doing.keys()]]).toEqual([['confirm a', 'refuse b'], ['b']]);
  await press('c', 'confirm');
  await end('refuse b');
  // Starting b clears nothing, because the refusal belongs to a.
  expect([told.mock.calls.length, closed.mock.calls.length]).toEqual([1, 0]);
  await end('confirm c');
  // c is the last row left, yet a's standing refusal still holds back `last`.
  expect([closed.mock.calls.length, result.current.doing.size]).toEqual([0, 0]);

  await press('a', 'confirm');
  // Only a new try on a itself withdraws its refusal.
  expect(told).toHaveBeenLastCalledWith(null, 'a');
  await end('confirm a', failed(''));
  expect(told).toHaveBeenLastCalledWith('Erreur lors de la sauvegarde', 'a');
  result.current.forget();
  await press('b', 'refuse');
  await end('refuse b');
  expect(closed).toHaveBeenCalledTimes(1);
});

test('what throws once an action has succeeded leaves no row waiting for good', async () => {
  const { result } = await renderHook(() => useRowActions());
  const { started, of, end } = actions();
  const done = jest.fn().mockImplementationOnce(() => {
    throw new Error('broken screen');
  });
  const press = (row: string) => act(async () => result.current.run(row, 'pay', of(row), { done }));

  await press('a');
  await press('b');
  await end('a');
  // The throw rejects a's turn; b starts because the queue continues after a rejection too.
  expect(started).toEqual(['a', 'b']);
  await end('b');
  await press('a');
  // a could be pressed again, so its row was released; its second run is still pending, hence two
  // calls of `done`.
  expect([started, done.mock.calls.length]).toEqual([['a', 'b', 'a'], 2]);
});
