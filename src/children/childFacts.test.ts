/*
 * Checks the wording of a child's status line and the unit chosen for its age, both against a
 * fixed clock.
 */
import { t } from '@/i18n';

import { ageOf, childStatusLine } from './childFacts';

beforeAll(() => {
  // Months count from 0, so this is noon on 10 March 2027.
  jest.useFakeTimers({ now: new Date(2027, 2, 10, 12) });
});

const day = (check_in: string | null, check_out: string | null = null, observation = '') => ({
  check_in,
  check_out,
  observation,
});
const move = (record_type: string, date: string, observation = '') => ({
  record_type,
  date,
  time: '12:00:00',
  observation,
});
/**
 * Newest first. Only the last row is an arrival, three days before the fixed date; without it
 * there is no line at all.
 */
const earlier = [
  move('meal', '2027-03-09'),
  move('checkout', '2027-03-08', 'ABSENT_JOUR'),
  move('checkin', '2027-03-07'),
];

// In the first case the child is marked absent but has a check-in today, and the check-in wins.
test.each([
  ['Arrivé 08:05', day('08:05:00'), true, earlier],
  ['Parti 16:30', day('08:05:00', '16:30:00'), false, earlier],
  ['Absent', undefined, true, earlier],
  ['Absent', day(null, '09:00:00', 'ABSENT_JOUR'), false, earlier],
  ['Arrivé il y a 3 jours', undefined, false, earlier],
  [undefined, undefined, false, earlier.slice(0, 2)],
])('%s', (text, today, absent, rows) => {
  expect(childStatusLine(today, absent, rows, t)?.text).toBe(text);
});

// Born on 11 March 2025, a child is one day short of two years and counts 23 months; born a day
// earlier, it is 2 years old.
test.each([
  ['2025-03-11', 23, 'mois'],
  ['2025-03-10', 2, 'ans'],
  ['2024-03-11', 2, 'ans'],
])('born on %s: %i %s', (born, value, label) => {
  expect(ageOf(born, t)).toEqual({ value, label });
});
