/*
 * Checks how records and Moments merge into one timeline, where that timeline is cut off while
 * more is to be loaded, and how children are found by name.
 */
import type { Moment } from '@/data/moments';

import { childrenNamed, timelineOf } from './journalDay';

test('the timeline has the latest entry first, and no Moment from before what is loaded', () => {
  const row = (id: string, time: string | null) => ({ id, time });
  const records = [
    row('undated', null),
    row('lunch', '12:10'),
    row('written last', '10:15'),
    row('written first', '10:15'),
    row('bottle', '09:00'),
  ];
  // Built from local time, so it reads 10:15:30 again in whatever zone the test runs. As text that
  // sorts above '10:15'.
  const moment = { id: 'video', ready_at: new Date('2027-01-04T10:15:30').toISOString() } as Moment;
  expect(timelineOf(records, [moment]).map(({ id }) => id)).toEqual([
    'lunch',
    'video',
    'written last',
    'written first',
    'bottle',
    'undated',
  ]);
  // With more to come, the oldest loaded time, 12:10, is the limit and the Moment of 10:15:30
  // waits.
  const shown = (hasMore: boolean) => timelineOf([row('lunch', '12:10')], [moment], hasMore).length;
  expect([shown(true), shown(false)]).toEqual([1, 2]);
});

test.each([
  ['  LINA ', ['Lina El Idrissi']],
  ['a el', ['Lina El Idrissi']],
  ['idrissi', ['Lina El Idrissi', 'Adam El Idrissi']],
  ['nobody', []],
])('the search "%s" finds %j', (query, names) => {
  const children = ['Lina El Idrissi', 'Adam El Idrissi', 'Inès Alami'].map((name) => ({
    first_name: name.split(' ')[0]!,
    last_name: name.split(' ').slice(1).join(' '),
  }));
  const found = childrenNamed(children, query);
  expect(found.map((child) => `${child.first_name} ${child.last_name}`)).toEqual(names);
});
