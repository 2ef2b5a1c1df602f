/*
 * Turns raw attendance records into one entry per day and sums such entries up, without any query
 * of its own. `childDays` lists just the days that matter for a child, while `staffDays` gives an
 * entry for each date of the range, which `staffYear` then narrows down for the yearly view. Both
 * kinds of list can go to `keyFigures`, which relies on the statuses alone to decide what counts.
 * Dates are "yyyy-MM-dd" text and `today` comes from the caller, so they can be compared as
 * strings.
 */
import { ABSENT_ALL_DAY, type AttendanceSettings } from './attendance';
import { _isoDow, _tzDate, _tzHm, datesBetween } from './day';

/**
 * `childDays` gives neither 'late' nor 'future' nor 'closed': it leaves out the days it has
 * nothing to say about.
 */
export type PresenceStatus =
  'present' | 'late' | 'absent' | 'absent_justified' | 'pending' | 'future' | 'closed';

export type PresenceDay = {
  date: string;
  status: PresenceStatus;
  check_in: string | null;
  check_out: string | null;
  /**
   * Null unless both arrival and departure are known, and never below 0.
   */
  duration_min: number | null;
  /**
   * May also stand on a day when the person came after all.
   */
  reason: string | null;
};
export type StaffMonthDay = PresenceDay & {
  /** 1 for Monday to 7 for Sunday. */
  dow: number;
  /**
   * Tells only what the weekly schedule says of that weekday; a holiday does not change it.
   */
  scheduled_open: boolean;
  arrivee_id: string | null;
  depart_id: string | null;
  /**
   * This and the distance belong to the arrival, not to the departure.
   */
  in_zone: boolean | null;
  distance_m: number | null;
};

export type Range = { from: string; to: string };

export const _pad = (n: number) => String(n).padStart(2, '0');

/**
 * Reads only hours and minutes, so "08:30:59" gives 510 as "08:30" does.
 */
const minutesOf = (hm: string) => {
  const [hours = 0, minutes = 0] = hm.split(':').map(Number);
  return hours * 60 + minutes;
};
/**
 * Does not wrap at midnight: 1440 would give "24:00". Callers keep to 0 through 1439.
 */
const hmOf = (minutes: number) => `${_pad(Math.floor(minutes / 60))}:${_pad(minutes % 60)}`;

/** Stays within the day. */
export const _addMin = (hm: string, n: number) =>
  hmOf(Math.min(Math.max(minutesOf(hm) + n, 0), 1439));

/**
 * Null for an empty list, where the division would give NaN.
 */
const mean = (values: number[]) =>
  values.length === 0
    ? null
    : Math.round(values.reduce((sum, value) => sum + value, 0) / values.length);

export function _avgHm(times: string[]): string | null {
  const average = mean(times.map(minutesOf));
  return average === null ? null : hmOf(average);
}

/**
 * Keeps 0, which a test for truth would throw away along with null; a day of 0 minutes must count
 * in the mean.
 */
const isSet = <T>(value: T | null): value is T => value !== null;

export type PresenceKpis = ReturnType<typeof keyFigures>;

/** Only days that are over, or on which somebody came, count as open. */
export function keyFigures(days: PresenceDay[]) {
  const count = (...statuses: PresenceStatus[]) =>
    days.filter(({ status }) => statuses.includes(status)).length;
  // Late days are part of `present` in the result; `late` merely tells how many of them there
  // were.
  const came = days.filter(({ status }) => status === 'present' || status === 'late');
  const absent = count('absent', 'absent_justified');
  const openDays = came.length + absent;
  // Days without a known duration are left out, so they do not pull the mean down as zeros would.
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

/** A child's listed days, first to last. `movements` stand in time order. */
export function childDays(year: {
  range: Range;
  today: string;
  /** The days on which the child was expected, if the school was open. */
  expected: ReadonlySet<string>;
  schedule: AttendanceSettings['schedule'];
  /**
   * Asked only about past days without an arrival; a day on which the child came is listed in any
   * case if its weekday is open.
   */
  openDays: Set<string>;
  movements: {
    date: string;
    record_type: string;
    time: string | null;
    observation: string | null;
  }[];
  absences: { date: string; reason: string | null; justified: boolean }[];
}): PresenceDay[] {
  // A later pair replaces an earlier one in a Map, so the last movement of a type on a day wins.
  // This is why the order of `movements` matters.
  const times = (type: string) =>
    new Map(year.movements.flatMap((m) => (m.record_type === type ? [[m.date, m.time]] : [])));
  const arrivals = times('checkin');
  const departures = times('checkout');
  // The mark counts on either type of movement and cancels the day's arrival and departure alike.
  const awayAllDay = new Set(
    year.movements.flatMap((m) => (m.observation === ABSENT_ALL_DAY ? [m.date] : [])),
  );
  const absences = new Map(year.absences.map((absence) => [absence.date, absence]));
  // Days to come are not listed: a range up to 2026-07-01 ends on 2026-03-13 if that is today.
  const last = year.today < year.range.to ? year.today : year.range.to;

  return datesBetween(year.range.from, last).flatMap((date): PresenceDay[] => {
    // Comes first, so even a recorded arrival is not shown on a weekday that is closed.
    if (!year.schedule[_isoDow(date)]?.open) return [];
    const absence = absences.get(date);
    const reason = absence?.reason ?? null;
    const away = awayAllDay.has(date);
    // A missing or empty time becomes null as well.
    const check_in = (!away && arrivals.get(date)) || null;
    // Whoever was collected had come, also when nobody noted the arrival.
    if (check_in || (!away && !absence && departures.has(date))) {
      const check_out = departures.get(date) ?? null;
      const duration_min =
        check_in && check_out ? Math.max(0, minutesOf(check_out) - minutesOf(check_in)) : null;
      return [{ date, status: 'present', check_in, check_out, duration_min, reason }];
    }
    const missed = (status: PresenceStatus) => [
      { date, status, check_in: null, check_out: null, duration_min: null, reason },
    ];
    // A noted absence keeps the day even if the child was not expected.
    if (!absence && !year.expected.has(date)) return [];
    // Today is not looked up in `openDays`, where it may be missing while arrivals are still
    // coming in.
    if (date === year.today) {
      if (!absence) return missed('pending');
    } else if (!year.openDays.has(date)) return [];
    return missed(absence?.justified || reason?.trim() ? 'absent_justified' : 'absent');
  });
}

/** The last minute, "HH:mm", at which a member is in time on that day. */
export const lateAfter = (
  date: string,
  { schedule, lateGrace }: Pick<AttendanceSettings, 'schedule' | 'lateGrace'>,
) => _addMin(schedule[_isoDow(date)]?.from || '08:30', lateGrace);

/**
 * 'depart' marks a departure; `staffDays` takes every other type for an arrival.
 */
type ClockEvent = {
  id: string;
  type: string;
  timestamp: string;
  in_zone: boolean | null;
  distance_m: number | null;
};
/**
 * `events` must stand oldest first. Each absence here counts as justified, whatever its reason
 * says.
 */
export type Clocked = {
  events: ClockEvent[];
  absences: { date: string; reason: string }[];
  /** The days on which the member was expected, if the school was open. */
  expected: ReadonlySet<string>;
};

/**
 * Each end is cut to its minute before subtracting, so that the duration fits the times shown:
 * 09:15:59 to 19:10:00 gives 595, though only 594 full minutes went by.
 */
const wholeMinutes = (instant: string) => Math.floor(Date.parse(instant) / 60_000);

/** Every day of a range as a member worked it: from the first arrival to the last departure. */
export function staffDays(
  range: Range,
  today: string,
  settings: Pick<AttendanceSettings, 'tz' | 'schedule' | 'lateGrace'>,
  { events, absences, expected }: Clocked,
): StaffMonthDay[] {
  const { tz, schedule } = settings;
  const arrivals = new Map<string, ClockEvent>();
  const departures = new Map<string, ClockEvent>();
  // The first arrival of a date is kept, while each departure overwrites the one before. The date
  // is the school's, so a departure after midnight UTC can still close the day before.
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
    // The order of these tests is the rule. A closed weekday outweighs an arrival, an arrival
    // outweighs a noted absence, and a day that is neither expected nor noted is closed. Today
    // stays pending without an arrival, even with an absence noted.
    const status = (): PresenceStatus => {
      if (date > today) return 'future';
      if (!scheduled_open) return 'closed';
      // Equal to the limit is in time: opening at 08:00 with 15 minutes of grace, 08:15 is present
      // and 08:16 late.
      if (check_in) return check_in > lateAfter(date, settings) ? 'late' : 'present';
      if (!expected.has(date) && !reasons.has(date)) return 'closed';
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
      // After the filter, today without an arrival can only be pending. The change is made on a
      // copy, so the month's list keeps its status.
      if (day.date !== today || day.check_in) return day;
      return { ...day, status: day.reason === null ? 'absent' : 'absent_justified' };
    });
