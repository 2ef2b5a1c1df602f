/*
 * Checks how a child's records and attendance become a day summary, and how a status is put into
 * words. Small builders make the rows, so a test names only the values it is about. Several tests
 * hand in rows out of order on purpose, because the summary has to sort them itself. The expected
 * labels are the French texts of the real translations.
 */
import type { DailyRecord } from '@/data/journal';
import { t } from '@/i18n';

import { buildDaySummary, type DayStatus, dayStatusLabel } from './daySummary';

const CHILD = 'child';
/**
 * Gives each row a later creation second than the one before, which decides between rows of the
 * same time. It starts again at 0 after 59, so rows of one test must not straddle that point.
 */
let created = 0;
const row = (record_type: string, time: string | null, values: Partial<DailyRecord> = {}) =>
  ({
    student_id: CHILD,
    record_type,
    time,
    created_at: `2026-03-02T08:00:${String(++created % 60).padStart(2, '0')}Z`,
    ...values,
  }) as DailyRecord;

/**
 * Starts from attendance without any mark; entry overrides single fields of it.
 */
const day = (rows: DailyRecord[], absent: string[] = [], entry = {}) =>
  buildDaySummary(
    CHILD,
    rows,
    [{ student_id: CHILD, check_in: null, check_out: null, observation: null, ...entry }],
    new Set(absent),
    t,
  );

/**
 * Lunch and bottle differ in their answers, so the label shows which of the two was taken as the
 * latest.
 */
const lunch = (time: string) => row('meal', time, { meal_type: 'dejeuner', meal_detail: 'peu' });
const bottle = (time: string) =>
  row('meal', time, { meal_type: 'biberon_infantile', meal_detail: 'bien' });
/**
 * From 13:00 to 14:30 is 90 minutes, hence "1h30" below.
 */
const finished = { nap_start: '13:00:00', nap_end: '14:30:00', nap_quality: 'paisible' };

// The only meal belongs to another child, so this also covers the filter by child.
test('a day without entries', () => {
  expect(
    buildDaySummary(
      CHILD,
      [lunch('12:00')].map((meal) => ({ ...meal, student_id: 'other' })),
      [],
      new Set(),
      t,
    ),
  ).toEqual({
    status: { kind: 'none' },
    mood: null,
    meals: 0,
    mealSub: '',
    nap: '',
    napInProgress: false,
    napSub: '',
    diapers: 0,
    timeline: [],
  });
});

// The last two cases fix the order of the rules: an absence wins over an arrival, and the absence
// mark wins over a check-out time.
test.each<[string, object, string[], DayStatus]>([
  ['arrived', { check_in: '08:15:00' }, [], { kind: 'in', time: '08:15' }],
  [
    'left',
    { check_in: '08:15:00', check_out: '17:30:00', observation: 'papa' },
    [],
    { kind: 'out', time: '17:30' },
  ],
  ['absent after all', { check_in: '08:15:00' }, [CHILD], { kind: 'absent' }],
  ['marked absent', { check_out: '08:00', observation: 'ABSENT_JOUR' }, [], { kind: 'absent' }],
])('a child who %s', (_, entry, absent, status) => {
  expect(day([], absent, entry).status).toEqual(status);
});

// In both lists the later meal comes first, so taking the last row as given would fail.
test('the latest meal or bottle tells how it went', () => {
  expect(day([lunch('12:00'), bottle('09:00')])).toMatchObject({ meals: 2, mealSub: 'Peu' });
  expect(day([bottle('15:00'), lunch('12:00')])).toMatchObject({ meals: 2, mealSub: 'Bien bu' });
});

// In the first case a second nap is already running, yet the finished one is shown. In the last
// the start is missing: no length, but the quality still appears.
test.each([
  [[finished, { nap_start: '16:00:00' }], '1h30', 'Paisible', false],
  [[{ nap_start: '16:00:00' }], '…', 'En cours', true],
  [[{ nap_end: '14:30:00', nap_quality: 'agite' }], '', 'Agité', false],
])('naps %j show "%s", "%s"', (naps, nap, napSub, napInProgress) => {
  // The index sets the time, 13:00 and then 14:00, so the naps keep the order of the table.
  const rows = naps.map((values, index) => row('nap', `1${index + 3}:00:00`, values));
  expect(day(rows)).toMatchObject({ nap, napSub, napInProgress });
});

// The second mood has no code, so its words become the label and the icon is the cheerful one.
test('the latest mood, by its code or else by its words', () => {
  const sad = row('mood', '09:00', { mood: 'triste' });
  const told = row('mood', '10:00', { observation: 'Chante' });
  expect(day([sad]).mood).toEqual({ icon: 'sad-outline', label: 'Triste' });
  expect(day([told, sad]).mood).toEqual({ icon: 'happy-outline', label: 'Chante' });
});

// Two diapers share 09:00 and are handed in the wrong way round, so only the creation time can
// order them. The photo without a time comes first.
test('the day runs from its oldest entry and leaves the given list as it was', () => {
  const [late, first, second, untimed] = [
    row('mood', '10:00'),
    row('diaper', '09:00'),
    row('diaper', '09:00'),
    row('photo', null),
  ];
  const rows = [late, second, first, untimed];
  expect(day(rows)).toMatchObject({ diapers: 2, timeline: [untimed, first, second, late] });
  // Sorting in place would have moved the untimed photo here.
  expect(rows[0]).toBe(late);
});

test('where a child stands is said of a girl or a boy', () => {
  expect(dayStatusLabel({ kind: 'none' }, true, t)).toBe('Pas encore arrivée');
  expect(dayStatusLabel({ kind: 'absent' }, false, t)).toBe('Absent');
  expect(dayStatusLabel({ kind: 'in', time: '08:15' }, true, t)).toBe('Arrivée à 08:15');
});
