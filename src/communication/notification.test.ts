/*
 * Checks how an action URL is split into a screen and its parameters, which URLs open nothing, and
 * how a time is worded relative to a given day.
 */
import { t } from '@/i18n';

import { notificationTarget, notificationTime } from './notification';

// The later a replaces the earlier one, empty and nameless pieces are skipped, and a plus sign
// stays a plus.
test.each([
  ['/(screens)/messagerie', '/(screens)/messagerie', {}],
  [
    '/(screens)/enfant?a=1=2&&flag&=v&b=x%20y+z?&a=3=4',
    '/(screens)/enfant',
    { a: '3=4', flag: '', b: 'x y+z?' },
  ],
])('%s opens its screen', (actionUrl, pathname, params) => {
  expect(notificationTarget(actionUrl)).toEqual({ pathname, params });
});

// The last one names a screen, but %E0 alone is incomplete UTF-8 and cannot be decoded.
test.each([null, '', '/login', 'https://elsewhere.test/(screens)/enfant', '/(screens)/a?id=%E0'])(
  '%s opens nothing',
  (actionUrl) => expect(notificationTarget(actionUrl)).toBeNull(),
);

// Months count from zero, so 28 February is the day before the fixed 1 March.
test.each([
  [new Date(2027, 2, 1, 9, 5), '09h05'],
  [new Date(2027, 1, 28, 23, 59), 'Hier'],
  [new Date(2027, 1, 27, 12), '27/02'],
])('%s is shown as %s', (at, text) => {
  expect(notificationTime(at.toISOString(), '2027-03-01', t)).toBe(text);
});
