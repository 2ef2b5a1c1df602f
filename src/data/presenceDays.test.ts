/*
 * Checks the day builders and key figures on a few hand-made days of March 2026, where the 2nd is
 * a Monday. The cases feed plain records to `childDays`, `staffDays` and `staffYear`, then pass
 * the resulting days to `keyFigures`, so a changed rule for one day usually shows in the totals as
 * well. The shared settings use a zone that is not UTC, which makes clock times and even dates
 * differ from the timestamps.
 */
import type { AttendanceSettings } from './attendance';
import { datesBetween } from './day';
import { _addMin, _avgHm, childDays, keyFigures, staffDays, staffYear } from './presenceDays';

const OPEN = { open: true, from: '08:00', to: '18:00' };
/**
 * Thursday is open without hours, Saturday is marked closed and Sunday has no entry, which must
 * count as closed too. With the grace of 15 minutes, the other days allow arrivals up to 08:15.
 */
const settings: Pick<AttendanceSettings, 'tz' | 'schedule' | 'lateGrace'> = {
  // An hour behind UTC in winter.
  tz: 'Atlantic/Azores',
  schedule: { 1: OPEN, 2: OPEN, 3: OPEN, 4: { open: true }, 5: OPEN, 6: { open: false } },
  lateGrace: 15,
};

test("a child's year: today waits, holidays and weekends are left out, a reason justifies", () => {
  // Gives a check-in and, if `left` is set, a check-out; the observation goes on the check-out.
  const came = (date: string, time: string, left?: string, observation: string | null = null) => [
    { date, record_type: 'checkin', time, observation: null },
    ...(left ? [{ date, record_type: 'checkout', time: left, observation }] : []),
  ];
  // The 2nd is missing from `openDays`, yet stays listed because the child came. The 6th, 11th and
  // 12th are missing too and drop out, as does Saturday the 7th in spite of its check-in.
  const year = {
    range: { from: '2026-03-02', to: '2026-07-01' },
    today: '2026-03-13',
    expected: new Set(datesBetween('2026-03-02', '2026-03-13')),
    schedule: settings.schedule,
    openDays: new Set(['2026-03-03', '2026-03-04', '2026-03-05', '2026-03-09', '2026-03-10']),
    movements: [
      ...came('2026-03-02', '08:30', '17:15'),
      ...came('2026-03-03', '09:01', '08:00'),
      ...came('2026-03-07', '08:30'),
      ...came('2026-03-10', '08:30', '08:31', 'ABSENT_JOUR'),
    ],
    absences: [
      { date: '2026-03-04', reason: '  ', justified: false },
      { date: '2026-03-05', reason: 'Varicelle', justified: false },
      { date: '2026-03-09', reason: null, justified: true },
    ],
  };
  const days = childDays(year);
  // From 08:30 to 17:15 makes 1035 - 510 = 525 minutes. The 3rd ends before it begins and gives 0,
  // not a negative number. A reason of blanks on the 4th justifies nothing.
  expect(days.map((day) => [day.date, day.status, day.check_in, day.duration_min])).toEqual([
    ['2026-03-02', 'present', '08:30', 525],
    ['2026-03-03', 'present', '09:01', 0],
    ['2026-03-04', 'absent', null, null],
    ['2026-03-05', 'absent_justified', null, null],
    ['2026-03-09', 'absent_justified', null, null],
    ['2026-03-10', 'absent', null, null],
    ['2026-03-13', 'pending', null, null],
  ]);
  // The school has noted it this morning: the family may give its reason at once.
  const noted = { date: '2026-03-13', reason: null, justified: false };
  expect(childDays({ ...year, absences: [noted] }).at(-1)).toMatchObject({ status: 'absent' });
  // Here from the 10th to the 12th: who came to try, or was noted as absent, counts even so.
  const expected = new Set(datesBetween('2026-03-10', '2026-03-12'));
  const late = childDays({ ...year, expected, absences: year.absences.slice(1, 2) });
  // The 4th and 9th go, being neither expected nor noted any more; today goes as well, so nothing
  // is pending.
  expect(late.map(({ date }) => date.slice(-2))).toEqual(['02', '03', '05', '10']);
  // The pending day is not counted: 2 of 6 give 33 per cent. The arrivals 08:30 and 09:01 average
  // 525.5 minutes, rounded up to 08:46, and the duration of 0 takes part in its mean: 262.5
  // becomes 263.
  expect(keyFigures(days)).toMatchObject({
    openDays: 6,
    present: 2,
    absent: 4,
    justified: 2,
    rate: 33,
    avgArrival: '08:46',
    avgDeparture: '12:38',
    avgDurationMin: 263,
  });
});

test('who was collected had come, unless an absence was noted', () => {
  const left = (date: string, observation = 'maman') => ({
    date,
    record_type: 'checkout',
    time: '16:30',
    observation,
  });
  const range = { from: '2026-03-02', to: '2026-03-04' };
  const week = datesBetween(range.from, range.to);
  const days = childDays({
    range,
    today: '2026-03-09',
    expected: new Set(week),
    schedule: settings.schedule,
    openDays: new Set(week),
    movements: [left(week[0]!), left(week[1]!), left(week[2]!, 'ABSENT_JOUR')],
    absences: [{ date: week[1]!, reason: null, justified: false }],
  });
  // A departure alone proves presence but gives no duration. A noted absence on the 3rd, or the
  // all-day mark on the 4th, outweighs it.
  expect(days.map((day) => [day.status, day.check_in, day.check_out, day.duration_min])).toEqual([
    ['present', null, '16:30', null],
    ['absent', null, null, null],
    ['absent', null, null, null],
  ]);
  expect(keyFigures(days)).toMatchObject({ present: 1, avgArrival: null, avgDeparture: '16:30' });
});

test("a member's month and year read the same clock differently", () => {
  const clock = (type: string, timestamp: string) => ({
    id: `${type} ${timestamp}`,
    type,
    timestamp,
    in_zone: true,
    distance_m: 12,
  });
  const range = { from: '2026-03-02', to: '2026-03-10' };
  const today = '2026-03-09';
  // Local time is one hour less. The first arrival, 08:15:59, is still in time since seconds are
  // dropped, while 08:16 on the 3rd is late. The departure at 00:30 UTC on the 4th is 23:30 on the
  // 3rd, hence 914 minutes.
  const records = {
    events: [
      clock('arrivee', '2026-03-02T09:15:59+00:00'),
      clock('arrivee', '2026-03-02T09:40:00+00:00'),
      clock('depart', '2026-03-02T17:00:00+00:00'),
      clock('depart', '2026-03-02T19:10:00+00:00'),
      clock('arrivee', '2026-03-03T09:16:00+00:00'),
      clock('depart', '2026-03-04T00:30:00+00:00'),
      // The limit of a day without opening hours is 08:45.
      clock('arrivee', '2026-03-05T09:45:00+00:00'),
      clock('arrivee', '2026-03-08T10:00:00+00:00'),
    ],
    absences: [{ date: '2026-03-06', reason: 'Formation' }],
    expected: new Set(datesBetween(range.from, range.to)),
  };
  const month = staffDays(range, today, settings, records);
  const seen = (days: { date: string; status: string; duration_min: number | null }[]) =>
    days.map((day) => [day.date.slice(-2), day.status, day.duration_min]);
  expect(seen(month)).toEqual([
    ['02', 'present', 595],
    ['03', 'late', 914],
    ['04', 'absent', null],
    ['05', 'present', null],
    ['06', 'absent_justified', null],
    ['07', 'closed', null],
    ['08', 'closed', null],
    ['09', 'pending', null],
    ['10', 'future', null],
  ]);
  // An arrival on a Sunday keeps its time although the day stays closed.
  expect(month[6]).toMatchObject({ check_in: '09:00', arrivee_id: expect.any(String), dow: 7 });
  expect(keyFigures(month)).toMatchObject({
    openDays: 5,
    present: 3,
    late: 1,
    absent: 2,
    justified: 1,
    rate: 60,
    totalMin: 1509,
  });

  const year = staffYear(month, today);
  // Today's pending day becomes an absence in the year, so 3 of 5 turns into 3 of 6.
  expect(seen(year).at(-1)).toEqual(['09', 'absent', null]);
  expect(keyFigures(year)).toMatchObject({ openDays: 6, rate: 50 });
  // Away all the time: what she has clocked or justified stands, and nothing else.
  const away = staffDays(range, today, settings, { ...records, expected: new Set() });
  expect(seen(staffYear(away, today)).map(([date]) => date)).toEqual(['02', '03', '05', '06']);
});

test('rates divide first, times are rounded to the minute and stay within the day', () => {
  const days = Array.from({ length: 40 }, (_, i) => ({
    date: '',
    status: i < 23 ? ('present' as const) : ('absent' as const),
    check_in: null,
    check_out: null,
    duration_min: null,
    reason: null,
  }));
  // 23 / 40 * 100 comes out just below 57.5 in floating point and rounds to 57; multiplying first
  // would give exactly 57.5, thus 58.
  expect(keyFigures(days).rate).toBe(57);
  expect(keyFigures([]).rate).toBe(0);
  expect(_avgHm(['08:00', '08:01'])).toBe('08:01');
  expect(_addMin('23:50', 15)).toBe('23:59');
});
