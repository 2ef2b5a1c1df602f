/*
 * Checks that each bounded period starts at local midnight of its first day.
 */
import { periodStart } from './pickupHistory';

const local = (day: string) => new Date(`${day}T00:00`).toISOString();

// 31 January 2027 is a Sunday, so its week reaches back to Monday the 25th.
test.each([
  ['today', '2027-01-31T17:05', '2027-01-31'],
  ['week', '2027-01-31T17:05', '2027-01-25'],
  ['week', '2027-02-01T00:00', '2027-02-01'],
  ['month', '2027-01-31T17:05', '2027-01-01'],
] as const)('%s on %s begins on %s', (period, now, day) => {
  expect(periodStart(period, new Date(now))).toBe(local(day));
});

test('everything has no beginning', () => expect(periodStart('all')).toBeUndefined());
