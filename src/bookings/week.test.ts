/*
 * Checks the week helpers at their edges, with the clock frozen where the result depends on today.
 */
import { localDay } from '@/data/day';

import { getWeekDates, getWeekNumber, mondayOf } from './week';

afterEach(() => jest.useRealTimers());

// The 13th is a Sunday and still belongs to the week begun on the 7th.
test.each([
  ['2027-06-07T00:30', 0, '2027-06-07', '2027-06-11'],
  ['2027-06-13T23:30', 0, '2027-06-07', '2027-06-11'],
  ['2027-06-14T08:00', -1, '2027-06-07', '2027-06-11'],
  ['2026-12-30T08:00', 1, '2027-01-04', '2027-01-08'],
])('on %s the week %i runs from %s to %s', (now, offset, monday, friday) => {
  jest.useFakeTimers({ now: new Date(now) });
  const { start, end, dates } = getWeekDates(offset);
  expect([localDay(start), localDay(end), dates.length]).toEqual([monday, friday, 5]);
});

// A missing day and an unreadable one both fall back to the current week.
test.each([
  ['2027-01-25', '2027-01-25'],
  ['2027-01-03', '2026-12-28'],
  [undefined, '2027-01-04'],
  ['soon', '2027-01-04'],
])('in the first week of 2027, %s leads to the week of %s', (day, monday) => {
  jest.useFakeTimers({ now: new Date('2027-01-07T08:00') });
  expect(mondayOf(day)).toBe(monday);
});

// For 2024-12-30, day 365 of a year begun on a Monday: floor((364 + 1) / 7) + 1 = 53.
test.each([
  ['2024-12-30', 53],
  ['2024-12-31', 53],
  ['2025-01-01', 1],
  ['2025-01-06', 2],
  ['2023-01-02', 1],
  ['2027-03-29', 14],
  ['2027-10-25', 44],
])('%s is in week %i', (day, number) => {
  expect(getWeekNumber(new Date(`${day}T00:00`))).toBe(number);
});
