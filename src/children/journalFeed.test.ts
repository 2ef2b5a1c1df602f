/*
 * Checks the order and day headings of the feed, the hours of a nap, and who may manage a photo
 * post. The expected labels are French, so they depend on the language that `t` answers in.
 */
import type { DailyRecord } from '@/data/journal';
import { t } from '@/i18n';

import { canManagePost, feedDetail, feedItems, feedTime } from './journalFeed';

/**
 * Creation times are compared as text, so single digits are enough to order the rows.
 */
const row = (id: string, date: string, time: string | null, created_at = '') =>
  ({ id, date, time, created_at }) as DailyRecord;

test('the journal goes day by day, each from its latest hour', () => {
  // Months count from 0: this is noon on 10 March 2027, which makes 9 March yesterday.
  jest.useFakeTimers({ now: new Date(2027, 2, 10, 12) });
  // 'noted late' was created after 'ten' but happened earlier, so the hour must outweigh the
  // creation time. 'second' and 'first' share their hour, and there the creation time decides.
  const items = feedItems(
    [
      row('noted late', '2027-03-10', '09:00:00', '5'),
      row('ten', '2027-03-10', '10:00:00', '4'),
      row('second', '2027-03-09', '10:00:00', '3'),
      row('first', '2027-03-09', '10:00:00', '2'),
      row('old', '2027-02-05', null, '1'),
    ],
    t,
  );
  expect(items.map((item) => ('__kind' in item ? item.label : item.id))).toEqual([
    "Aujourd'hui",
    'ten',
    'noted late',
    'Hier',
    'second',
    'first',
    'vendredi 5 février 2027',
    'old',
  ]);
});

test('a finished nap tells when it was, in place of the hour of its entry', () => {
  const nap = { record_type: 'nap', time: '13:00:00', nap_start: '13:00:00' } as DailyRecord;
  expect(feedTime(nap)).toBe('13:00');
  const finished = { ...nap, nap_end: '14:30:00' };
  // From 13:00 to 14:30 is 1h30. The range stands in the detail, so the separate hour is empty.
  expect([feedDetail(finished, t), feedTime(finished)]).toEqual(['1h30 · 13:00 à 14:30', '']);
});

test.each([
  ['enseignante', 'author', true],
  ['enseignante', 'other', false],
  ['directrice', 'other', true],
  ['parent', 'author', false],
])('a photo post by "author" before %s "%s": %s', (role_name, id, may) => {
  expect(canManagePost({ recorded_by: 'author' }, { id, role_name })).toBe(may);
});
