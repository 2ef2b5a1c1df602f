/*
 * Gathers what is recorded about one child's or one staff member's attendance and turns it into a
 * report of days and key figures. The queries and their error checks live here, while the
 * judgement of each day is left to `childDays`, `staffDays` and `staffYear`. The two yearly
 * reports work in two rounds, because the school's time zone and its active year must be known
 * before the date range of the second round can be. Errors travel as `Result` values: the first
 * one found is returned as it is, and a thrown error is turned into one by `report`.
 */
import { addDays } from 'date-fns';

import { fullNameOf, nameOf } from '@/i18n/names';

import { _attSettings, fetchExpectedDays } from './attendance';
import { fetchActiveSchoolYear } from './classes';
import { supabase } from './client';
import { _todayTz, monthEndDate } from './day';
import {
  _activeYearRange,
  _pad,
  childDays,
  type Clocked,
  keyFigures,
  type PresenceDay,
  type PresenceKpis,
  type Range,
  staffDays,
  type StaffMonthDay,
  staffYear,
} from './presenceDays';
import { allPages, done, failed, mapped, ok, type Result, wrap } from './result';

type Report<Day> = { range: Range; days: Day[]; kpis: PresenceKpis };
export type ChildPresenceReport = Report<PresenceDay> & {
  student: { id: string; name: string; class_name: string | null };
};
export type StaffPresenceReport = Report<PresenceDay> & {
  member: { id: string; name: string; role_name: string };
};
/**
 * Days run from the first to the last of the month, whereas the yearly reports list the newest day
 * first.
 */
export type StaffMonthReport = {
  year: number;
  month: number;
  days: StaffMonthDay[];
  kpis: PresenceKpis;
};

/** The platform refuses to tell the time of an unknown zone. */
async function report<T>(build: () => Promise<Result<T>>): Promise<Result<T>> {
  try {
    // The `await` matters: without it a rejected promise would leave the function before `catch`
    // could see it.
    return await build();
  } catch (error) {
    return failed((error as Error).message || 'Erreur');
  }
}

/** The days on which the school was open: the server knows them, else its arrivals tell. */
async function openDays(schoolId: string, { from, to }: Range, minChildren: number) {
  // An error here is not passed on; it only leads to the count of arrivals below.
  const known = await wrap(
    supabase.rpc('get_school_open_days', { p_school_id: schoolId, p_from: from, p_to: to }),
  );
  if (known.error === null) return ok(new Set(known.data));
  // Sorting by `id` gives the pages a fixed order; otherwise a row could turn up on two pages or
  // on none.
  const arrivals = allPages((first, last) =>
    supabase
      .from('pe_daily_records')
      .select('student_id, date', { count: 'exact' })
      .eq('school_id', schoolId)
      .eq('record_type', 'checkin')
      .gte('date', from)
      .lte('date', to)
      .order('id')
      .range(first, last),
  );
  return mapped(arrivals, (rows) => {
    // Each date with its distinct children, so that a child checked in twice counts once. With
    // `minChildren` at 5, four children and five check-ins do not make an open day.
    const children = new Map<string, Set<string>>();
    for (const { date, student_id } of rows) {
      children.set(date, (children.get(date) ?? new Set()).add(student_id));
    }
    return new Set([...children.keys()].filter((date) => children.get(date)!.size >= minChildren));
  });
}

/**
 * A person without an entry gets an empty set; such a person's report then rests on recorded
 * arrivals, departures and absences alone.
 */
const daysOf = (person: string, { from, to }: Range) =>
  mapped(
    fetchExpectedDays([person], from, to),
    (expected) => expected.get(person) ?? new Set<string>(),
  );

export const fetchChildPresence = (
  schoolId: string,
  studentId: string,
): Promise<Result<ChildPresenceReport>> =>
  report(async () => {
    const [settings, student, year] = await Promise.all([
      _attSettings(schoolId),
      wrap(
        supabase
          .from('students')
          .select('id, first_name, last_name, class:classes(name)')
          .eq('id', studentId)
          .eq('school_id', schoolId)
          .maybeSingle(),
      ),
      fetchActiveSchoolYear(schoolId),
    ]);
    if (student.error !== null) return student;
    // A student of another school ends here too, since the query filters by both ids and
    // `maybeSingle` answers null when no row matches.
    if (!student.data) return failed('Élève introuvable');

    // Today by the school's clock, not the device's: near midnight they may differ, and this date
    // decides which day is still pending.
    const today = _todayTz(settings.tz);
    const range = _activeYearRange(year.data, today);
    // The movements must come in time order, because `childDays` lets a later row replace an
    // earlier one of the same day and type. The `id` settles equal times.
    const [open, movements, absences, expected] = await Promise.all([
      openDays(schoolId, range, settings.minChildren),
      wrap(
        supabase
          .from('pe_daily_records')
          .select('date, record_type, time, observation')
          .eq('school_id', schoolId)
          .eq('student_id', studentId)
          .in('record_type', ['checkin', 'checkout'])
          .gte('date', range.from)
          .lte('date', range.to)
          .order('time')
          .order('id'),
      ),
      wrap(
        supabase
          .from('student_absences')
          .select('date, reason, justified')
          .eq('student_id', studentId)
          .gte('date', range.from)
          .lte('date', range.to),
      ),
      daysOf(studentId, range),
    ]);
    if (open.error !== null) return open;
    if (movements.error !== null) return movements;
    if (absences.error !== null) return absences;
    if (expected.error !== null) return expected;

    const days = childDays({
      range,
      today,
      expected: expected.data,
      schedule: settings.schedule,
      openDays: open.data,
      movements: movements.data,
      absences: absences.data,
    });
    const { id, class: own } = student.data;
    // `reverse` turns the array round in place, so `keyFigures` reads it newest first. That is
    // harmless, as its counts, sums and means do not depend on the order.
    return ok({
      student: { id, name: nameOf(student.data), class_name: own?.name ?? null },
      range,
      days: days.reverse(),
      kpis: keyFigures(days),
    });
  });

/**
 * A member's clock events, oldest first, absences and days at the school. The events of a day more
 * on each side: which day one belongs to, the school's own clock tells.
 */
async function clocked(schoolId: string, userId: string, range: Range): Promise<Result<Clocked>> {
  const { from, to } = range;
  // For a range from 2 to 10 March the events are read from about the start of 1 March to the end
  // of 11 March, UTC. Those that belong to dates outside the range are never looked up by
  // `staffDays`. Their ascending order is what lets it tell the first arrival from the last
  // departure.
  const [events, absences, expected] = await Promise.all([
    wrap(
      supabase
        .from('staff_attendance')
        .select('id, type, timestamp, in_zone, distance_m')
        .eq('school_id', schoolId)
        .eq('user_id', userId)
        .gte('timestamp', addDays(`${from}T00:00:00Z`, -1).toISOString())
        .lte('timestamp', addDays(`${to}T23:59:59Z`, 1).toISOString())
        .order('timestamp'),
    ),
    wrap(
      supabase
        .from('staff_absences')
        .select('date, reason')
        .eq('school_id', schoolId)
        .eq('user_id', userId)
        .gte('date', from)
        .lte('date', to),
    ),
    daysOf(userId, range),
  ]);
  if (events.error !== null) return events;
  if (absences.error !== null) return absences;
  return mapped(Promise.resolve(expected), (days) => ({
    events: events.data,
    absences: absences.data,
    expected: days,
  }));
}

export const fetchStaffPresence = (
  schoolId: string,
  userId: string,
): Promise<Result<StaffPresenceReport>> =>
  report(async () => {
    const [settings, member, year] = await Promise.all([
      _attSettings(schoolId),
      wrap(
        supabase
          .from('users')
          .select('id, first_name, last_name, civility, role:roles!inner(name)')
          .eq('id', userId)
          .eq('school_id', schoolId)
          .maybeSingle(),
      ),
      fetchActiveSchoolYear(schoolId),
    ]);
    if (member.error !== null) return member;
    // The inner join on `roles` also leads here for a user without a role.
    if (!member.data) return failed('Membre introuvable');

    const today = _todayTz(settings.tz);
    const range = _activeYearRange(year.data, today);
    const person = member.data;
    return mapped(clocked(schoolId, userId, range), (records) => {
      // `staffDays` covers the whole range, future included; `staffYear` then drops what does not
      // count. Both need the same `today`.
      const days = staffYear(staffDays(range, today, settings, records), today);
      return {
        member: { id: person.id, name: fullNameOf(person), role_name: person.role.name },
        range,
        days: days.reverse(),
        kpis: keyFigures(days),
      };
    });
  });

/** `month` from 1 to 12. */
export const fetchStaffMonth = (
  schoolId: string,
  userId: string,
  year: number,
  month: number,
): Promise<Result<StaffMonthReport>> =>
  report(async () => {
    // Padded, as in "2026-03", because dates are compared as text.
    const name = `${year}-${_pad(month)}`;
    const range = { from: `${name}-01`, to: monthEndDate(name) };
    // The month's range does not depend on the settings, so one round of queries is enough.
    const [settings, records] = await Promise.all([
      _attSettings(schoolId),
      clocked(schoolId, userId, range),
    ]);
    if (records.error !== null) return records;
    const days = staffDays(range, _todayTz(settings.tz), settings, records.data);
    return ok({ year, month, days, kpis: keyFigures(days) });
  });

/**
 * The reason is passed on as given, neither trimmed nor checked for being empty.
 */
export const justifyStaffAbsence = (userId: string, date: string, reason: string) =>
  done(
    supabase.rpc('rpc_justify_staff_absence', {
      p_user_id: userId,
      p_date: date,
      p_reason: reason,
    }),
  );
