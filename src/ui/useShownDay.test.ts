/*
 * Runs three pages on a fake clock through two nights: one that follows the present, one opened a
 * day ahead, one held back by a choice.
 */
import { act, renderHook } from '@testing-library/react-native';

import { localDay } from '@/data/day';

import { useShownDay } from './useShownDay';

afterEach(() => jest.useRealTimers());

test('a page on today is on the next day in the morning, unless something was chosen there', async () => {
  jest.useFakeTimers({ now: new Date('2027-06-07T20:00') });
  const page = (first?: string, chosen = false) =>
    renderHook(
      (props: { chosen: boolean }) => {
        const day = useShownDay(localDay, first);
        if (!props.chosen) day.follow();
        return day;
      },
      { initialProps: { chosen } },
    );
  const idle = await page();
  // The first night makes the 8th the present without moving this page; standing on it, the page
  // goes along to the 9th.
  const ahead = await page('2027-06-08');
  const busy = await page(undefined, true);
  const shown = () => [idle, ahead, busy].map(({ result }) => result.current.shown.slice(-2));
  const sleep = () => act(() => jest.advanceTimersByTime(24 * 3_600_000));

  await sleep();
  expect(shown()).toEqual(['08', '08', '07']);
  await busy.rerender({ chosen: false });
  expect(shown()).toEqual(['08', '08', '08']);
  // The 11th is not the present noted with it, the 8th, so the next night leaves it alone.
  await act(() => idle.result.current.show('2027-06-11'));
  await sleep();
  expect(shown()).toEqual(['11', '09', '09']);
});
