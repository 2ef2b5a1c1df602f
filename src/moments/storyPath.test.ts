/*
 * Checks the order in which a story plays, where it goes on after a deletion and how the grid is
 * cut into rows. All of it runs on plain lists without a screen, built from short texts that serve
 * as ids too, so an expected order can be read directly.
 */
import type { Moment } from '@/data/moments';

import { gridRows } from './momentGrid';
import { daysFromTheirMorning } from './momentTimes';
import { placeAfterDeletion } from './storyPath';
import { storyOf } from './useMomentStory';

/** "4 10:00": the tenth hour of the fourth day. */
const moments = (...times: string[]) =>
  times.map((time) => {
    const [day, clock] = time.split(' ');
    // Without a zone the text is read as local time, so the days hold wherever the tests run. The
    // day must be a single digit.
    const ready_at = new Date(`2027-01-0${day}T${clock}`).toISOString();
    return { id: time, ready_at, expires_at: ready_at, seen: false } as Moment;
  });
const ids = (list: readonly { id: string }[]) => list.map(({ id }) => id);

test('a story plays what is new from its beginning, else the newest day again', () => {
  const list = moments('4 11:00', '4 10:00', '3 15:00');
  expect(ids(storyOf('lina', list)!.items)).toEqual(['3 15:00', '4 10:00', '4 11:00']);
  const seen = list.map((moment) => ({ ...moment, seen: true }));
  const again = storyOf('lina', seen)!;
  expect([again.mode, ids(again.items)]).toEqual(['browse', ['4 10:00', '4 11:00']]);
  expect(storyOf('lina', [])).toBeNull();
});

test('from a tile the days play newest first, each from its morning', () => {
  const list = moments('4 10:00', '4 09:00', '3 15:00');
  expect(ids(daysFromTheirMorning(list))).toEqual(['4 09:00', '4 10:00', '3 15:00']);
});

// Each row gives the times, the index deleted and the index expected. After the last of a day the
// story steps back from 1 to 0, instead of running into day 5.
test.each([
  ['in the middle of a day', ['4 09:00', '4 10:00', '4 11:00'], 1, 1],
  ['the last of a day', ['4 09:00', '4 10:00', '5 09:00'], 1, 0],
  ['the only one of a day', ['4 09:00', '5 09:00', '6 09:00'], 1, 1],
  ['the only one of the last day', ['4 09:00', '4 10:00', '5 09:00'], 2, 1],
  ['the very last one left', ['4 09:00'], 0, -1],
])('after deleting %s the story goes on beside it', (_, times, index, next) => {
  expect(placeAfterDeletion(moments(...times), index)).toBe(next);
});

test('the grid has a heading for each day and three across', () => {
  // Seven hours, from 19:00 down to 13:00.
  const day = Array.from({ length: 7 }, (_, hour) => `4 1${9 - hour}:00`);
  const rows = gridRows(moments(...day, '3 15:00'));
  // A heading shows its count and a row its tiles: 7, then 3, 3 and 1; then 1 for the other day,
  // with its single tile.
  expect(rows.map((row) => ('tiles' in row ? row.tiles.length : row.count))).toEqual([
    7, 3, 3, 1, 1, 1,
  ]);
  expect(new Set(rows.map(({ key }) => key)).size).toBe(rows.length);
});
