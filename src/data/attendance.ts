/*
 * Records arrivals, departures and absences, and works out from them who is present and how many
 * days were missed. Arrivals and departures are separate rows in `pe_daily_records`;
 * `attendanceEntries` folds them into one entry a child or one a day, and relies on the queries
 * for their time order. Absences have their own table, and `fetchWhoIsThere` joins both sources
 * for `whoIsHere`. The two monthly counts differ: one compares with the days on which a child was
 * expected, the other with the weekdays of the month.
 */
import { nameOf } from '@/i18n/names';

import { supabase } from './client';
import type { Json } from './database.types';
import { localTime, monthEndDate } from './day';
import { errorText } from './errors';
import { insertOnce } from './once';
import { allPages, type Answered, done, failed, mapped, type Result, wrap } from './result';
import { readConfig } from './schoolConfig';

/**
 * Stands in the observation of a departure row and makes the child count as absent, though the row
 * itself looks like a departure.
 */
export const ABSENT_ALL_DAY = 'ABSENT_JOUR';

export type AttendanceEntry = {
  student_id: string;
  student_name: string;
  /**
   * Null as long as no arrival is recorded; the same holds for the departure below.
   */
  check_in: string | null;
  check_out: string | null;
  check_in_id: string | null;
  check_out_id: string | null;
  /** Who collected the child. */
  observation: string | null;
};

/**
 * The least that `attendanceEntries` needs of a row. The observation is optional because the
 * monthly query does not select it.
 */
type Movement = {
  id: string;
  student_id: string;
  record_type: string;
  time: string | null;
  observation?: string | null;
};

/**
 * Queries whose rows go to `attendanceEntries` must filter by these two, since it takes whatever
 * is not a 'checkin' for a departure.
 */
const MOVEMENTS = ['checkin', 'checkout'];

/**
 * Writes one movement, with the day from the caller and the time from the moment of the call. Only
 * a departure carries an observation, and an empty one is stored as null.
 */
const record = (
  record_type: 'checkin' | 'checkout',
  schoolId: string,
  studentId: string,
  date: string,
  recordedBy: string,
  id?: string,
  observation?: string | null,
) =>
  insertOnce('pe_daily_records', {
    id,
    school_id: schoolId,
    student_id: studentId,
    recorded_by: recordedBy,
    record_type,
    date,
    time: localTime(),
    ...(record_type === 'checkout' && { observation: observation || null }),
  });

/** The backend keeps one arrival a day, so two phones cannot both record it. */
export async function checkInStudent(
  schoolId: string,
  studentId: string,
  date: string,
  recordedBy: string,
  id?: string,
) {
  // A second arrival breaks the constraint named below, and its name in the error text is how that
  // case is recognised. Renaming the constraint in the database would end this; other failures
  // pass through as they are.
  const arrival = await record('checkin', schoolId, studentId, date, recordedBy, id);
  return arrival.error?.includes('pe_daily_records_one_arrival')
    ? failed(errorText(arrival.error))
    : arrival;
}

export const checkOutStudent = (
  schoolId: string,
  studentId: string,
  date: string,
  recordedBy: string,
  observation?: string | null,
  id?: string,
) => record('checkout', schoolId, studentId, date, recordedBy, id, observation);

/**
 * Child and day identify the row, so marking the same day again rewrites it, with `justified`
 * false, instead of adding a second one.
 */
export const markStudentAbsent = (schoolId: string, studentId: string, date: string) =>
  done(
    supabase
      .from('student_absences')
      .upsert(
        { school_id: schoolId, student_id: studentId, date, source: 'manual', justified: false },
        { onConflict: 'student_id,date' },
      ),
  );

export const justifyAbsence = (studentId: string, date: string, reason: string) =>
  done(
    supabase.rpc('rpc_justify_absence', {
      p_student_id: studentId,
      p_date: date,
      p_reason: reason,
    }),
  );

export const deleteChildDay = (studentId: string, date: string) =>
  done(supabase.rpc('rpc_delete_child_day', { p_student_id: studentId, p_date: date }));

/** Rows in time order make one entry a key; of several arrivals or departures the latest counts. */
export function attendanceEntries<T extends Movement>(
  rows: readonly T[],
  keyOf: (row: T) => string,
  childOf: (row: T) => string,
): AttendanceEntry[] {
  // A Map keeps the order of insertion, so entries come out in the order of each key's first
  // movement.
  const entries = new Map<string, AttendanceEntry>();
  for (const row of rows) {
    // The name and the child are taken from the first row of a key; later rows only fill in times,
    // ids and the observation.
    const entry = entries.get(keyOf(row)) ?? {
      student_id: row.student_id,
      student_name: childOf(row),
      check_in: null,
      check_out: null,
      check_in_id: null,
      check_out_id: null,
      observation: null,
    };
    entries.set(keyOf(row), entry);
    if (row.record_type === 'checkin') {
      // Overwrites an earlier arrival: with 08:10 and then 08:40 the entry ends with 08:40 and the
      // id of that row. Time and id change together, so the id belongs to the time shown.
      entry.check_in = row.time;
      entry.check_in_id = row.id;
    } else {
      entry.check_out = row.time;
      entry.check_out_id = row.id;
      // Taken from the same row as the departure time, so a later departure without an observation
      // clears an earlier one.
      entry.observation = row.observation ?? null;
    }
  }
  return [...entries.values()];
}

export const fetchPEAttendance = (
  schoolId: string,
  date: string,
  classId?: string,
): Promise<Result<AttendanceEntry[]>> =>
  mapped(
    allPages((from, to) => {
      // `!inner` makes the class filter drop the rows of other children; without it they would
      // stay, with an empty `student`. Ordering by time serves `attendanceEntries`, and the id
      // settles equal times so that pages neither overlap nor leave gaps.
      const rows = supabase
        .from('pe_daily_records')
        .select(
          `id, student_id, record_type, time, observation,
           student:students!inner(first_name, last_name, class_id)`,
          { count: 'exact' },
        )
        .eq('school_id', schoolId)
        .eq('date', date)
        .in('record_type', MOVEMENTS);
      return (classId ? rows.eq('student.class_id', classId) : rows)
        .order('time')
        .order('id')
        .range(from, to);
    }),
    (rows) =>
      attendanceEntries(
        rows,
        (row) => row.student_id,
        ({ student }) => nameOf(student),
      ),
  );

/**
 * Covers the whole school, not one class; `whoIsHere` looks only at the children it is given, so
 * the surplus ids do not matter.
 */
export const fetchTodayAbsenceIds = (schoolId: string, date: string): Promise<Result<string[]>> =>
  mapped(
    wrap(
      supabase
        .from('student_absences')
        .select('student_id')
        .eq('school_id', schoolId)
        .eq('date', date),
    ),
    (rows) => rows.map(({ student_id }) => student_id),
  );

/** Who of a class has come that day, who has gone home again, and who is absent. */
export async function fetchWhoIsThere(schoolId: string, date: string, classId: string) {
  const [attendance, absentIds] = await Promise.all([
    fetchPEAttendance(schoolId, date, classId),
    fetchTodayAbsenceIds(schoolId, date),
  ]);
  if (attendance.error !== null) return attendance;
  // `fits` may return a time or null, as filtering goes by truthiness.
  const idsOf = (fits: (entry: AttendanceEntry) => unknown) =>
    attendance.data.filter(fits).map(({ student_id }) => student_id);
  // The absences are already loaded; wrapping them in a promise lets `mapped` handle their failure
  // as well. A child with the all-day mark lands in `leftIds` and in `absentIds`, which
  // `whoIsHere` settles by asking for absence first.
  return mapped(Promise.resolve(absentIds), (ids) => ({
    arrivedIds: idsOf(({ check_in }) => check_in),
    leftIds: idsOf(({ check_out }) => check_out),
    absentIds: [...ids, ...idsOf(({ observation }) => observation === ABSENT_ALL_DAY)],
  }));
}
export type WhoIsThere = Answered<typeof fetchWhoIsThere>;

/** Who is here. Where nobody's arrival was noted that day: everybody who is not known to be away. */
export const whoIsHere = <Child extends { id: string }>(
  children: readonly Child[],
  { arrivedIds, leftIds, absentIds }: WhoIsThere,
  /** Also who was here and has gone home. */
  orWas = false,
) =>
  children.filter(({ id }) => {
    // Must come before the other checks: a child marked absent may also have an arrival or a
    // departure that day.
    if (absentIds.includes(id)) return false;
    // Comes before the arrivals, so a child who was collected counts as having been here even if
    // the arrival was forgotten.
    if (leftIds.includes(id)) return orWas;
    // A single noted arrival switches the rule: from then on a child without one is not here. With
    // none noted, everybody still left at this point counts.
    return arrivedIds.length === 0 || arrivedIds.includes(id);
  });

/** The days on which each of these people was expected, whether they came or not. */
export const fetchExpectedDays = (people: string[], from: string, to: string) =>
  mapped(
    wrap(supabase.rpc('expected_days', { p_people: people, p_from: from, p_to: to })),
    (rows) => new Map(rows.map(({ person, days }) => [person, new Set(days)])),
  );
type ExpectedDays = Answered<typeof fetchExpectedDays>;

/** Days on which the school was open and the child did not come; a child who never came has no key. */
function absenceCounts(
  arrivals: readonly { student_id: string; date: string }[],
  expected: ExpectedDays,
): Record<string, number> {
  // A day counts as open when at least one child in `arrivals` came, so a closed day adds no
  // absences.
  const schoolDays = [...new Set(arrivals.map(({ date }) => date))];
  const present = new Map<string, Set<string>>();
  for (const { student_id, date } of arrivals) {
    // `add` returns the set itself, so one line serves both the first and later arrivals, and a
    // repeated day counts once.
    present.set(student_id, (present.get(student_id) ?? new Set()).add(date));
  }
  // Others came on the 2nd, 3rd and 4th, this child only on the 2nd, and it was expected on the
  // 2nd and 3rd: that makes 1, as the 4th was not its day.
  return Object.fromEntries(
    [...present].map(([id, days]) => [
      id,
      schoolDays.filter((day) => !days.has(day) && expected.get(id)?.has(day)).length,
    ]),
  );
}

export async function fetchMonthlyAbsenceCounts(schoolId: string, month: string) {
  const [first, last] = [`${month}-01`, monthEndDate(month)];
  const arrivals = await allPages((from, to) =>
    supabase
      .from('pe_daily_records')
      .select('student_id, date', { count: 'exact' })
      .eq('school_id', schoolId)
      .eq('record_type', 'checkin')
      .gte('date', first)
      .lte('date', last)
      .order('id')
      .range(from, to),
  );
  if (arrivals.error !== null) return arrivals;
  // Expected days are asked only for children with at least one arrival, each once.
  const children = [...new Set(arrivals.data.map(({ student_id }) => student_id))];
  return mapped(fetchExpectedDays(children, first, last), (expected) =>
    absenceCounts(arrivals.data, expected),
  );
}

/**
 * With one child the date serves as the key, giving one entry a day, and the name stays empty.
 * Time order within a day makes the latest movement count.
 */
export const fetchMonthlyAttendance = (schoolId: string, studentId: string, month: string) =>
  mapped(
    wrap(
      supabase
        .from('pe_daily_records')
        .select('id, student_id, record_type, date, time')
        .eq('school_id', schoolId)
        .eq('student_id', studentId)
        .in('record_type', MOVEMENTS)
        .gte('date', `${month}-01`)
        .lte('date', monthEndDate(month))
        .order('date')
        .order('time'),
    ),
    (rows) =>
      attendanceEntries(
        rows,
        (row) => row.date,
        () => '',
      ),
  );

/** The month's days from Monday to Friday, past and future, without an arrival. */
export const fetchAbsenceCount = (schoolId: string, studentId: string, month: string) =>
  mapped(fetchMonthlyAttendance(schoolId, studentId, month), (entries) =>
    Math.max(0, weekdaysOf(month) - entries.filter(({ check_in }) => check_in).length),
  );

/**
 * February 2024 has 29 days and begins on a Thursday, which gives 21. If 18 days have an arrival,
 * `fetchAbsenceCount` answers 3; arrivals at weekends could push it below zero, hence its lower
 * bound.
 */
function weekdaysOf(month: string) {
  const [year = 0, number = 0] = month.split('-').map(Number);
  const days = Number(monthEndDate(month).slice(-2));
  // `Date` counts months from 0, so 1 is taken off, and `getDay` gives 0 for Sunday and 6 for
  // Saturday, which the filter drops.
  return Array.from({ length: days }, (_, i) => new Date(year, number - 1, i + 1).getDay()).filter(
    (weekday) => weekday >= 1 && weekday <= 5,
  ).length;
}

type OpenDay = { open: boolean; from?: string; to?: string };
export type AttendanceSettings = {
  tz: string;
  /** By ISO weekday, "1" for Monday; a missing day is a closed one. */
  schedule: Record<string, OpenDay | undefined>;
  minChildren: number;
  lateGrace: number;
};

const OPEN: OpenDay = { open: true, from: '08:00', to: '18:00' };
const CLOSED: OpenDay = { open: false };
/**
 * Numbered like `schedule`, with 7 for Sunday, unlike `getDay`.
 */
const USUAL_WEEK = { 1: OPEN, 2: OPEN, 3: OPEN, 4: OPEN, 5: OPEN, 6: CLOSED, 7: CLOSED };

/** The usual settings stand in for a school's that cannot be read. */
export async function _attSettings(schoolId: string): Promise<AttendanceSettings> {
  const { data } = await readConfig(schoolId, [
    'timezone',
    'attendance_schedule',
    'attendance_min_children',
    'attendance_late_grace_min',
  ]);
  // `||` also replaces an empty time zone, while `??` keeps a 0, so a school can set a grace of no
  // minutes.
  return {
    tz: data?.timezone || 'Africa/Casablanca',
    schedule: (data?.attendance_schedule as Json as AttendanceSettings['schedule']) ?? USUAL_WEEK,
    minChildren: data?.attendance_min_children ?? 3,
    lateGrace: data?.attendance_late_grace_min ?? 15,
  };
}

export async function fetchAttendanceSettings(
  schoolId: string,
): Promise<Result<Omit<AttendanceSettings, 'minChildren'>>> {
  const { minChildren: _minChildren, ...settings } = await _attSettings(schoolId);
  // There is no error to pass on, because `_attSettings` has already put the usual values in place
  // of a failed read.
  return { data: settings, error: null };
}
