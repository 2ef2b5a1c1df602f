/*
 * Checks which slots a day shows and how its bookings are counted, how full a slot is rated, and
 * which weekday lies next to a date.
 */
import type { GardeReservation, GardeSlot } from '@/data/childcare';

import { fillOf, gardeDay, neighbourDay } from './gardeDay';

const slot = (id: string, changes: Partial<GardeSlot> = {}) =>
  ({ id, capacity: 10, day_of_week: null, is_active: true, ...changes }) as GardeSlot;
const booking = (garde_slot_id: string | null, status = 'confirmee') =>
  ({ garde_slot_id, status }) as GardeReservation;
const WEDNESDAY = '2027-06-09';

test('no booked child gets lost when its slot closes, moves or goes', () => {
  // On a Wednesday 'friday', 'moved' and 'off' are closed, but only 'friday' has no booking, so it
  // alone drops out. The refused booking counts like the others, since no status is read.
  const { slots, withoutSlot, enrolled, free } = gardeDay(
    [
      slot('daily'),
      slot('wednesday', { day_of_week: 3, capacity: 1 }),
      slot('friday', { day_of_week: 5 }),
      slot('moved', { day_of_week: 5 }),
      slot('off', { is_active: false }),
    ],
    [
      booking('daily'),
      booking('daily', 'refusee'),
      booking('wednesday'),
      booking('wednesday'),
      booking('moved'),
      booking('off'),
      booking(null),
    ],
    WEDNESDAY,
  );
  expect(slots.map(({ id, reservedCount, closed }) => [id, reservedCount, closed])).toEqual([
    ['daily', 2, false],
    ['wednesday', 2, false],
    ['moved', 1, true],
    ['off', 1, true],
  ]);
  // The overbooked place counts against the free ones; closed slots have none to give.
  expect([withoutSlot.length, enrolled, free]).toEqual([1, 7, 8 - 1]);
});

// 9 of 10 and 6 of 10 sit exactly on the limits 0.9 and 0.6, which belong to the higher level. A
// capacity of 0 gives a ratio of 0, not a division by zero.
test.each([
  [9, 10, 'full'],
  [12, 10, 'full'],
  [6, 10, 'filling'],
  [5, 10, 'free'],
  [1, 0, 'free'],
])('%i of %i is %s', (reservedCount, capacity, level) =>
  expect(fillOf({ reservedCount, capacity }).level).toBe(level),
);

// From Sunday 13 June one step back is still a weekend day, so the loop goes on to Friday.
test.each([
  ['2027-06-11', 1, '2027-06-14'],
  ['2027-06-14', -1, '2027-06-11'],
  ['2027-06-13', -1, '2027-06-11'],
  ['2027-03-26', 1, '2027-03-29'],
] as const)('from %s by %i comes %s', (day, direction, other) =>
  expect(neighbourDay(day, direction)).toBe(other),
);
