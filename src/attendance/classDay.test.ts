/*
 * Checks the pure calculations behind a class's day: the state of each child, the counters, the
 * changes made by marking, and the statistics. States are derived from the attendance entries and
 * the absent ids together, so the tests build such a day and read the result through `childDays`.
 */
import type { AttendanceEntry } from '@/data/attendance';

import {
  absence,
  arrival,
  averageArrival,
  cancellation,
  type Change,
  childDays,
  type ClassDay,
  countStates,
  departure,
  latestArrivals,
  oftenAbsent,
  presenceRate,
} from './classDay';

const child = (id: string) => ({ id, first_name: id, last_name: 'Alami' });
const lina = child('Lina');

/**
 * Omitted arguments become null, as in an entry where nothing has been noted yet.
 */
const entry = (id: string, check_in: string | null, check_out?: string, observation?: string) =>
  ({
    ...{ student_id: id, student_name: id, check_in_id: null, check_out_id: null },
    ...{ check_in, check_out: check_out ?? null, observation: observation ?? null },
  }) satisfies AttendanceEntry;

// State and counters can differ: a departure without an arrival has the state "left" but counts as
// left and as expected. An absence outweighs an arrival.
describe("a child's state and the counters", () => {
  // Each case names just the counters that are not zero; the rest come from here.
  const only = { arrived: 0, expected: 0, left: 0, absent: 0 };
  test.each([
    ['nothing noted', [], [], 'expected', { expected: 1 }],
    ['an arrival', [entry('Lina', '08:10')], [], 'arrived', { arrived: 1 }],
    ['a departure', [entry('Lina', '08:10', '16:30', 'papa')], [], 'left', { left: 1 }],
    ['a departure alone', [entry('Lina', null, '16:30')], [], 'left', { left: 1, expected: 1 }],
    ['an absence over an arrival', [entry('Lina', '08:10')], ['Lina'], 'absent', { absent: 1 }],
    [
      'an older absence',
      [entry('Lina', null, '08:00', 'ABSENT_JOUR')],
      [],
      'absent',
      { absent: 1 },
    ],
    ["others' entries", [entry('Adam', '08:10')], ['Sara'], 'expected', { expected: 1 }],
  ])('%s', (_, attendance, absentIds, state, counts) => {
    const days = childDays([lina], { attendance, absentIds });
    expect(days[0]!.state).toBe(state);
    expect(countStates(days)).toEqual({ ...only, ...counts });
  });
});

test('changes lead from state to state and leave the other children alone', () => {
  const others: ClassDay = { attendance: [entry('Adam', '08:00')], absentIds: ['Sara'] };
  const states: string[] = [];
  // Applies the changes in order to a day that already holds Adam and Sara, checks that those two
  // are untouched, and notes Lina's resulting state for the comparison at the end.
  const after = (changes: Change[]) => {
    const day = changes.reduce((now, change) => change(now), others);
    expect(childDays([child('Adam'), child('Sara')], day).map(({ state }) => state)).toEqual([
      'arrived',
      'absent',
    ]);
    states.push(childDays([lina], day)[0]!.state);
    return day;
  };
  const there = [arrival(lina, '08:10'), departure(lina, '16:30', 'papa')];
  // Adam's entry is at index 0, so Lina's new one is at 1.
  expect(after(there).attendance[1]).toEqual({
    ...entry('Lina', '08:10', '16:30', 'papa'),
    student_name: 'Lina Alami',
  });
  after(there.slice(0, 1));
  after([absence(lina)]);
  // Cancelling removes both the entry and the absence, so the day equals the one before Lina was
  // marked.
  expect(after([...there, absence(lina), cancellation(lina)])).toEqual(others);
  expect(states).toEqual(['left', 'arrived', 'absent', 'expected']);
});

// 08:59 and 09:00 average 539.5 minutes, which must round to 9:00 and not to 8:60. Missing times
// are left out of the average.
test.each([
  [['08:59', '09:00'], '9:00'],
  [['07:05', null], '7:05'],
  [[null], '--'],
])('arrivals at %j are at %s on average', (times, average) => {
  expect(averageArrival(times.map((time, index) => entry(String(index), time)))).toBe(average);
});

// Eight of nine arrived and one of them left at 12:00, so 7 / 9 = 77.8 % becomes 78%. An empty
// class has no rate.
test('the presence rate counts the children who are there now', () => {
  const ids = ['1', '2', '3', '4', '5', '6', '7', '8', '9'];
  const attendance = ids
    .slice(0, 8)
    .map((id) => entry(id, '08:00', id === '8' ? '12:00' : undefined));
  expect(presenceRate(childDays(ids.map(child), { attendance, absentIds: [] }))).toBe('78%');
  expect(presenceRate([])).toBe('--');
});

// Entry b has a departure but no arrival, so it is left out.
test('the history has the latest arrivals first', () => {
  const day = [entry('a', '08:00'), entry('b', null, '12:00'), entry('c', '09:30')];
  expect(latestArrivals(day).map(({ student_id }) => student_id)).toEqual(['c', 'a']);
});

// Seven children have absences. Of a, g and h with one each, a takes the fifth place because it
// comes first in the class; d stays ahead of e for the same reason.
test('the five children who are absent most, equal ones in the order of the class', () => {
  const counts = { a: 1, b: 0, c: 4, d: 2, e: 2, f: 3, g: 1, h: 1 };
  const often = oftenAbsent([...'abcdefghi'].map(child), counts);
  expect(often.map((row) => row.child.id + row.count)).toEqual(['c4', 'f3', 'd2', 'e2', 'a1']);
});
