/*
 * Turns a day's people and clock-ins into one StaffDay each, and offers the filter, search and
 * grouping that work on the result. staffOfDay first completes the staff with those who clocked in
 * but are no longer listed, then reads each person's arrival, departure and lateness. The other
 * functions take that list and return new arrays, leaving it untouched.
 */
import { differenceInMilliseconds } from 'date-fns';

import type { AttendanceSettings } from '@/data/attendance';
import { _isoDow, localTime } from '@/data/day';
import { lateAfter } from '@/data/presenceDays';
import type { Answered } from '@/data/result';
import type { fetchAllStaff } from '@/data/staff';
import type { fetchStaffAttendanceByDate } from '@/data/staffClock';
import { byName } from '@/i18n/names';

type Person = Answered<typeof fetchAllStaff>[number];
type ClockIn = Pick<
  Answered<typeof fetchStaffAttendanceByDate>[number],
  'user_id' | 'type' | 'timestamp' | 'in_zone' | 'distance_m' | 'user'
>;
type Settings = Pick<AttendanceSettings, 'schedule' | 'lateGrace'>;

export type StaffStatus = 'present' | 'late' | 'absent';
/**
 * Status, position and distance follow from the arrival alone; the departure only adds `dep` and,
 * together with an arrival, `dur`.
 */
export type StaffDay = Person & {
  status: StaffStatus;
  /** "HH:mm" on this phone's clock. */
  arr: string | null;
  dep: string | null;
  /** Worked, in minutes. */
  dur: number | null;
  in_zone: boolean | null;
  distance_m: number | null;
};

/**
 * A weekday that the schedule does not mention counts as closed.
 */
export const isOpen = (date: string, { schedule }: Settings) =>
  schedule[_isoDow(date)]?.open ?? false;

/** By first name: the present staff, and whoever else clocked in that day and has left since. */
function peopleOfDay(staff: readonly Person[], clockIns: readonly ClockIn[]): Person[] {
  // Keyed by id, so several clock-ins of one person add a single entry, and a listed person keeps
  // the staff record over the one on the clock-in.
  const people = new Map(staff.map((person) => [person.id, person]));
  for (const { user_id, user } of clockIns) {
    // Without a user there is no name to show, so such a clock-in is passed over.
    if (people.has(user_id) || !user) continue;
    const { role, ...person } = user;
    people.set(user_id, { ...person, id: user_id, role_name: role?.name ?? '', expected: true });
  }
  // An equal size means that nobody was added, and the given order is kept; only a completed list
  // is sorted anew.
  if (people.size === staff.length) return [...staff];
  return [...people.values()].sort((a, b) => byName(a.first_name ?? '', b.first_name ?? ''));
}

/** How everybody's day went: from the first arrival to the first departure, `clockIns` oldest first. */
export function staffOfDay(
  staff: readonly Person[],
  clockIns: readonly ClockIn[],
  date: string,
  settings: Settings,
): StaffDay[] {
  // Null on a closed day, where an arrival at any hour is present and not late.
  const limit = isOpen(date, settings) ? lateAfter(date, settings) : null;
  const timeOf = (clockIn?: ClockIn) => (clockIn ? localTime(new Date(clockIn.timestamp)) : null);

  return peopleOfDay(staff, clockIns).map((person) => {
    // Filtering keeps the order of `clockIns`, so the `find` calls below give the earliest of each
    // type only if the input is oldest first.
    const own = clockIns.filter(({ user_id }) => user_id === person.id);
    const arrival = own.find(({ type }) => type === 'arrivee');
    const departure = own.find(({ type }) => type === 'depart');
    const arr = timeOf(arrival);
    // Zero-padded "HH:mm" strings compare like times. The comparison is strict: with a limit of
    // 08:15, 08:15 is in time and 08:16 is late.
    const late = arr !== null && limit !== null && arr > limit;
    // Whoever clocked in counts as expected, even if the record says otherwise, and so passes
    // filterStaff. The duration is rounded to the minute (90 seconds give 2) and held at 0 when
    // the departure lies before the arrival.
    return {
      ...person,
      expected: person.expected || own.length > 0,
      status: arr === null ? 'absent' : late ? 'late' : 'present',
      arr,
      dep: timeOf(departure),
      dur:
        arrival && departure
          ? Math.max(
              0,
              Math.round(differenceInMilliseconds(departure.timestamp, arrival.timestamp) / 60_000),
            )
          : null,
      in_zone: arrival?.in_zone ?? null,
      distance_m: arrival?.distance_m ?? null,
    };
  });
}

export type StaffFilter = 'tous' | 'present' | 'late' | 'absent';

/** Who is late has come too. */
const MEANS: Record<StaffFilter, readonly StaffStatus[]> = {
  tous: ['late', 'present', 'absent'],
  present: ['late', 'present'],
  late: ['late'],
  absent: ['absent'],
};

/** Of those who were expected that day. */
export const filterStaff = (staff: readonly StaffDay[], filter: StaffFilter) =>
  staff.filter(({ expected, status }) => expected && MEANS[filter].includes(status));

/** By name and role. */
export function findStaff(staff: readonly StaffDay[], query: string) {
  // An empty query is contained in every text and thus keeps everybody.
  const wanted = query.trim().toLowerCase();
  return staff.filter(({ first_name, last_name, role_name }) =>
    `${first_name ?? ''} ${last_name ?? ''} ${role_name}`.toLowerCase().includes(wanted),
  );
}

/** The late first, then who came in time; the absent only when they should have come. */
export const sectionsOf = (staff: readonly StaffDay[], open: boolean) =>
  (['late', 'present', 'absent'] as const)
    .map((status) => ({ status, data: staff.filter((one) => one.status === status) }))
    .filter(({ status, data }) => data.length > 0 && (open || status !== 'absent'));
