/*
 * Checks the edges at which the days left, the written duration and the video limit change,
 * against a fixed `now` where time matters.
 */
import { isTooLong } from './clips';
import { daysLeft, formatDuration, isExpiringSoon } from './momentTimes';

const HOUR = 3_600_000;

// One millisecond past 24 hours already counts as a second day, while exactly 72 hours is still
// soon.
test.each([
  [-HOUR, 0, true],
  [1, 1, true],
  [24 * HOUR, 1, true],
  [24 * HOUR + 1, 2, true],
  [72 * HOUR, 3, true],
  [72 * HOUR + 1, 4, false],
])('%i ms before its end a Moment has %i days left', (ms, days, soon) => {
  const now = Date.parse('2027-01-04T10:00:00Z');
  const expiry = new Date(now + ms).toISOString();
  expect([daysLeft(expiry, now), isExpiringSoon(expiry, now)]).toEqual([days, soon]);
});

// Zero is raised to one second; 61,500 ms round up to 62 seconds, hence 1:02.
test.each([
  [0, '0:01'],
  [30_400, '0:30'],
  [61_500, '1:02'],
  [600_000, '10:00'],
])('%i ms read %s', (ms, text) => expect(formatDuration(ms)).toBe(text));

test('a camera may stop a little late', () => {
  const settings = { max_seconds: 30 } as Parameters<typeof isTooLong>[1];
  expect([30_400, 30_401].map((durationMs) => isTooLong({ durationMs }, settings))).toEqual([
    false,
    true,
  ]);
});
