import { _attSettings, ABSENT_ALL_DAY, type AttendanceSettings } from './attendance';
import { fetchActiveSchoolYear } from './classes';
import { supabase } from './client';
import { _isoDow, _todayTz, _tzDate, _tzHm, datesBetween, monthEndDate } from './day';
import { allPages, done, failed, mapped, ok, type Result, wrap } from './result';

export type PresenceStatus =
  'present' | 'late' | 'absent' | 'absent_justified' | 'pending' | 'future' | 'closed';

type PresenceDay = {
  date: string;
  status: PresenceStatus;
  check_in: string | null;
  check_out: string | null;
  duration_min: number | null;
  reason: string | null;
};
export type StaffMonthDay = PresenceDay & {
  /** 1 for Monday to 7 for Sunday. */
  dow: number;
  scheduled_open: boolean;
  arrivee_id: string | null;
  depart_id: string | null;
  in_zone: boolean | null;
  distance_m: number | null;
};

type Range = { from: string; to: string };
type Report<Day> = { range: Range; days: Day[]; kpis: PresenceKpis };
export type PresenceKpis = ReturnType<typeof keyFigures>;
export type ChildPresenceReport = Report<PresenceDay> & {
  student: { id: string; name: string; class_name: string | null };
};
export type StaffPresenceReport = Report<PresenceDay> & {
  member: { id: string; name: string; role_name: string };
};
export type StaffMonthReport = {
  year: number;
  month: number;
  days: StaffMonthDay[];
  kpis: PresenceKpis;
};

export const _pad = (n: number) => String(n).padStart(2, '0');

const minutesOf = (hm: string) => {
  const [hours = 0, minutes = 0] = hm.split(':').map(Number);
  return hours * 60 + minutes;
};
const hmOf = (minutes: number) => `${_pad(Math.floor(minutes / 60))}:${_pad(minutes % 60)}`;

/** Stays within the day. */
export const _addMin = (hm: string, n: number) =>
  hmOf(Math.min(Math.max(minutesOf(hm) + n, 0), 1439));

const mean = (values: number[]) =>
  values.length === 0
    ? null
    : Math.round(values.reduce((sum, value) => sum + value, 0) / values.length);

export function _avgHm(times: string[]): string | null {
  const average = mean(times.map(minutesOf));
  return average === null ? null : hmOf(average);
}

const isSet = <T>(value: T | null): value is T => value !== null;

/** Only days that are over, or on which somebody came, count as open. */
function keyFigures(days: PresenceDay[]) {
  const count = (...statuses: PresenceStatus[]) =>
    days.filter(({ status }) => statuses.includes(status)).length;
  const came = days.filter(({ status }) => status === 'present' || status === 'late');
  const absent = count('absent', 'absent_justified');
  const openDays = came.length + absent;
  const durations = came.map((day) => day.duration_min).filter(isSet);
  return {
    openDays,
    present: came.length,
    late: count('late'),
    absent,
    justified: count('absent_justified'),
    // In this order: 23 of 40 days are 57 per cent.
    rate: openDays === 0 ? 0 : Math.round((came.length / openDays) * 100),
    totalMin: durations.reduce((sum, minutes) => sum + minutes, 0),
    avgArrival: _avgHm(came.map((day) => day.check_in).filter(isSet)),
    avgDeparture: _avgHm(came.map((day) => day.check_out).filter(isSet)),
    avgDurationMin: mean(durations),
  };
}

/** The school year's dates; the calendar year's for those that are unknown. */
export const _activeYearRange = (
  year: { start_date: string | null; end_date: string | null } | null,
  today: string,
): Range => ({
  from: year?.start_date ?? `${today.slice(0, 4)}-01-01`,
  to: year?.end_date ?? `${today.slice(0, 4)}-12-31`,
});

const nameOf = (...parts: (string | null)[]) => parts.filter(Boolean).join(' ').trim();

/** The platform refuses to tell the time of an unknown zone. */
async function report<T>(build: () => Promise<Result<T>>): Promise<Result<T>> {
  try {
    return await build();
  } catch (error) {
    return failed((error as Error).message || 'Erreur');
  }
}

/** The days on which the school was open: the server knows them, else its arrivals tell. */
async function openDays(schoolId: string, { from, to }: Range, minChildren: number) {
  const known = await wrap(
    supabase.rpc('get_school_open_days', { p_school_id: schoolId, p_from: from, p_to: to }),
  );
  if (known.error === null) return ok(new Set(known.data));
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
    const children = new Map<string, Set<string>>();
    for (const { date, student_id } of rows) {
      children.set(date, (children.get(date) ?? new Set()).add(student_id));
    }
    return new Set([...children.keys()].filter((date) => children.get(date)!.size >= minChildren));
  });
}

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
    if (!student.data) return failed('Élève introuvable');

    const today = _todayTz(settings.tz);
    const range = _activeYearRange(year.data, today);
    const [open, movements, absences] = await Promise.all([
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
    ]);
    if (open.error !== null) return open;
    if (movements.error !== null) return movements;
    if (absences.error !== null) return absences;

    const days = childDays({
      range,
      today,
      schedule: settings.schedule,
      openDays: open.data,
      movements: movements.data,
      absences: absences.data,
    });
    const { id, first_name, last_name, class: own } = student.data;
    return ok({
      student: { id, name: nameOf(first_name, last_name), class_name: own?.name ?? null },
      range,
      days: days.reverse(),
      kpis: keyFigures(days),
    });
  });

/** A child's listed days, first to last. `movements` stand in time order. */
export function childDays(year: {
  range: Range;
  today: string;
  schedule: AttendanceSettings['schedule'];
  openDays: Set<string>;
  movements: {
    date: string;
    record_type: string;
    time: string | null;
    observation: string | null;
  }[];
  absences: { date: string; reason: string | null; justified: boolean }[];
}): PresenceDay[] {
  const times = (type: string) =>
    new Map(year.movements.flatMap((m) => (m.record_type === type ? [[m.date, m.time]] : [])));
  const arrivals = times('checkin');
  const departures = times('checkout');
  const awayAllDay = new Set(
    year.movements.flatMap((m) => (m.observation === ABSENT_ALL_DAY ? [m.date] : [])),
  );
  const absences = new Map(year.absences.map((absence) => [absence.date, absence]));
  const last = year.today < year.range.to ? year.today : year.range.to;

  return datesBetween(year.range.from, last).flatMap((date): PresenceDay[] => {
    if (!year.schedule[_isoDow(date)]?.open) return [];
    const absence = absences.get(date);
    const reason = absence?.reason ?? null;
    const check_in = (!awayAllDay.has(date) && arrivals.get(date)) || null;
    if (check_in) {
      const check_out = departures.get(date) ?? null;
      const duration_min = check_out && Math.max(0, minutesOf(check_out) - minutesOf(check_in));
      return [{ date, status: 'present', check_in, check_out, duration_min, reason }];
    }
    const missed = (status: PresenceStatus) => [
      { date, status, check_in: null, check_out: null, duration_min: null, reason },
    ];
    if (date === year.today) return missed('pending');
    if (!year.openDays.has(date)) return [];
    return missed(absence?.justified || reason?.trim() ? 'absent_justified' : 'absent');
  });
}

type ClockEvent = {
  id: string;
  type: string;
  timestamp: string;
  in_zone: boolean | null;
  distance_m: number | null;
};
type Clocked = { events: ClockEvent[]; absences: { date: string; reason: string }[] };

/** A member's clock events, oldest first, and absences. */
async function clocked(
  schoolId: string,
  userId: string,
  { from, to }: Range,
): Promise<Result<Clocked>> {
  const [events, absences] = await Promise.all([
    wrap(
      supabase
        .from('staff_attendance')
        .select('id, type, timestamp, in_zone, distance_m')
        .eq('school_id', schoolId)
        .eq('user_id', userId)
        .gte('timestamp', `${from}T00:00:00Z`)
        .lte('timestamp', `${to}T23:59:59Z`)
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
  ]);
  if (events.error !== null) return events;
  if (absences.error !== null) return absences;
  return ok({ events: events.data, absences: absences.data });
}

const wholeMinutes = (instant: string) => Math.floor(Date.parse(instant) / 60_000);

/** Every day of a range as a member worked it: from the first arrival to the last departure. */
export function staffDays(
  range: Range,
  today: string,
  { tz, schedule, lateGrace }: Pick<AttendanceSettings, 'tz' | 'schedule' | 'lateGrace'>,
  { events, absences }: Clocked,
): StaffMonthDay[] {
  const arrivals = new Map<string, ClockEvent>();
  const departures = new Map<string, ClockEvent>();
  for (const event of events) {
    const date = _tzDate(event.timestamp, tz);
    if (event.type === 'depart') departures.set(date, event);
    else if (!arrivals.has(date)) arrivals.set(date, event);
  }
  const reasons = new Map(absences.map(({ date, reason }) => [date, reason]));

  return datesBetween(range.from, range.to).map((date) => {
    const dow = _isoDow(date);
    const arrival = arrivals.get(date);
    const departure = departures.get(date);
    const check_in = arrival ? _tzHm(arrival.timestamp, tz) : null;
    const scheduled_open = schedule[dow]?.open ?? false;
    const status = (): PresenceStatus => {
      if (date > today) return 'future';
      if (!scheduled_open) return 'closed';
      if (check_in) {
        return check_in > _addMin(schedule[dow]?.from || '08:30', lateGrace) ? 'late' : 'present';
      }
      if (date === today) return 'pending';
      return reasons.has(date) ? 'absent_justified' : 'absent';
    };
    return {
      date,
      dow,
      scheduled_open,
      status: status(),
      check_in,
      check_out: departure ? _tzHm(departure.timestamp, tz) : null,
      arrivee_id: arrival?.id ?? null,
      depart_id: departure?.id ?? null,
      in_zone: arrival?.in_zone ?? null,
      distance_m: arrival?.distance_m ?? null,
      duration_min:
        arrival && departure
          ? Math.max(0, wholeMinutes(departure.timestamp) - wholeMinutes(arrival.timestamp))
          : null,
      reason: reasons.get(date) ?? null,
    };
  });
}

/** In the year a day without an arrival is an absence from its first minute on. */
export const staffYear = (days: StaffMonthDay[], today: string): PresenceDay[] =>
  days
    .filter(({ status }) => status !== 'future' && status !== 'closed')
    .map((day) => {
      if (day.date !== today || day.check_in) return day;
      return { ...day, status: day.reason === null ? 'absent' : 'absent_justified' };
    });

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
    if (!member.data) return failed('Membre introuvable');

    const today = _todayTz(settings.tz);
    const range = _activeYearRange(year.data, today);
    const { id, civility, first_name, last_name, role } = member.data;
    return mapped(clocked(schoolId, userId, range), (records) => {
      const days = staffYear(staffDays(range, today, settings, records), today);
      return {
        member: { id, name: nameOf(civility, first_name, last_name), role_name: role.name },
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
    const name = `${year}-${_pad(month)}`;
    const range = { from: `${name}-01`, to: monthEndDate(name) };
    const [settings, records] = await Promise.all([
      _attSettings(schoolId),
      clocked(schoolId, userId, range),
    ]);
    if (records.error !== null) return records;
    const days = staffDays(range, _todayTz(settings.tz), settings, records.data);
    return ok({ year, month, days, kpis: keyFigures(days) });
  });

export const justifyStaffAbsence = (userId: string, date: string, reason: string) =>
  done(
    supabase.rpc('rpc_justify_staff_absence', {
      p_user_id: userId,
      p_date: date,
      p_reason: reason,
    }),
  );
