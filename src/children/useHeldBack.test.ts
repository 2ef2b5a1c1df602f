/*
 * Checks when `useHeldBack` lets loaded data through: at once if `known` is true, otherwise a
 * second after the data arrived, and from then on without holding it back again. Fake timers move
 * the clock by hand.
 */
import { act, renderHook } from '@testing-library/react-native';

import type { Load } from '@/ui';

import { useHeldBack } from './useHeldBack';

jest.useFakeTimers();

test('what is loaded waits for what pushes it away, a second at most, and then stays', async () => {
  const open = async () => {
    const { result, rerender } = await renderHook(
      ({ data, known }: { data?: string; known: boolean }) =>
        useHeldBack({ data } as Load<string>, known).data,
      { initialProps: { known: false } },
    );
    // `shown` is a function so that each call reads the latest render; a plain value would stay
    // the one from the start.
    return { shown: () => result.current, change: rerender };
  };
  const quick = await open();
  await quick.change({ data: 'Lina', known: false });
  expect(quick.shown()).toBeUndefined();
  await quick.change({ data: 'Lina', known: true });
  expect(quick.shown()).toBe('Lina');
  // `known` falls back to false here, yet the newer data passes, as the hook does not hide what it
  // has once shown.
  await quick.change({ data: 'Lina B.', known: false });
  expect(quick.shown()).toBe('Lina B.');

  const slow = await open();
  // Five seconds without data must not use up the wait: it counts from the arrival, so after 900
  // ms 'Adam' is still hidden and 100 ms later it shows.
  await act(() => jest.advanceTimersByTime(5000));
  await slow.change({ data: 'Adam', known: false });
  await act(() => jest.advanceTimersByTime(900));
  expect(slow.shown()).toBeUndefined();
  await act(() => jest.advanceTimersByTime(100));
  expect(slow.shown()).toBe('Adam');
});
