/*
 * Turns a class's attendance entries and absent ids into one state per child, and from those
 * states or entries derives counts, rates and lists. Changes to a day are functions from one
 * ClassDay to the next that leave their input untouched, so they can be applied to whichever day
 * is current. childDays must run first for countStates and presenceRate, while the arrival figures
 * read the entries directly.
 */
import { ABSENT_ALL_DAY, type AttendanceEntry } from '@/data/attendance';
import { nameOf } from '@/i18n/names';

/** A class's arrivals and departures of a day, and the school's children marked absent. */
export type ClassDay = {
  attendance: readonly AttendanceEntry[];
  absentIds: readonly string[];
};

type Child = { id: string; first_name: string; last_name: string };

export type ChildState = 'expected' | 'arrived' | 'left' | 'absent';

type ChildDay<C extends Child> = {
  child: C;
  state: ChildState;
  arrival: string | null;
};

export function childDays<C extends Child>(
  children: readonly C[],
  { attendance, absentIds }: ClassDay,
): ChildDay<C>[] {
  // If a child has two entries, the later one in the list wins.
  const entries = new Map(attendance.map((entry) => [entry.student_id, entry]));
  const absent = new Set(absentIds);
  return children.map((child) => {
    const entry = entries.get(child.id);
    // An id in absentIds outranks any entry, yet the arrival time of such an entry is still handed
    // on.
    return {
      child,
      state: absent.has(child.id) ? 'absent' : entry ? stateOf(entry) : 'expected',
      arrival: entry?.check_in ?? null,
    };
  });
}

export function stateOf({ check_in, check_out, observation }: AttendanceEntry): ChildState {
  // The order matters: the absence note comes before the times, and a departure before an arrival,
  // since a child who left usually has both times.
  if (observation === ABSENT_ALL_DAY) return 'absent';
  if (check_out) return 'left';
  return check_in ? 'arrived' : 'expected';
}

/** A child whose departure alone was noted has left and is still expected. */
export function countStates(days: readonly ChildDay<Child>[]): Record<ChildState, number> {
  // With 10 children, one of them 'left' without an arrival, the four counts add up to 11.
  const count = (state: ChildState) => days.filter((day) => day.state === state).length;
  const leftUnseen = days.filter(({ state, arrival }) => state === 'left' && !arrival).length;
  return {
    arrived: count('arrived'),
    expected: count('expected') + leftUnseen,
    left: count('left'),
    absent: count('absent'),
  };
}

export type Change = (day: ClassDay) => ClassDay;

const withEntry = (child: Child, news: Partial<AttendanceEntry>): Change => {
  const blank: AttendanceEntry = {
    student_id: child.id,
    student_name: nameOf(child),
    check_in: null,
    check_out: null,
    check_in_id: null,
    check_out_id: null,
    observation: null,
  };
  // Later spreads win: blanks fill a missing entry, an existing entry keeps its other fields, and
  // the news replaces only what it names. The entry moves to the end of the list.
  return ({ attendance, absentIds }) => ({
    attendance: [
      ...attendance.filter(({ student_id }) => student_id !== child.id),
      { ...blank, ...attendance.find(({ student_id }) => student_id === child.id), ...news },
    ],
    absentIds,
  });
};

export const arrival = (child: Child, time: string) => withEntry(child, { check_in: time });

export const departure = (child: Child, time: string, observation: string) =>
  withEntry(child, { check_out: time, observation });

export const absence =
  ({ id }: Child): Change =>
  ({ attendance, absentIds }) => ({ attendance, absentIds: [...absentIds, id] });

export const cancellation =
  (child: Child): Change =>
  ({ attendance, absentIds }) => ({
    attendance: attendance.filter(({ student_id }) => student_id !== child.id),
    absentIds: absentIds.filter((id) => id !== child.id),
  });

/** Today's arrivals, the latest first. */
export const latestArrivals = (attendance: readonly AttendanceEntry[]) =>
  attendance
    .flatMap((entry) => (entry.check_in ? [{ ...entry, check_in: entry.check_in }] : []))
    .sort((a, b) => b.check_in.localeCompare(a.check_in));

/** In percent; children who have gone home again do not count as present. */
export function presenceRate(days: readonly ChildDay<Child>[]): string {
  if (days.length === 0) return '--';
  return `${Math.round((100 * countStates(days).arrived) / days.length)}%`;
}

export function averageArrival(attendance: readonly AttendanceEntry[]): string {
  const minutes = attendance.flatMap(({ check_in }) => {
    // '08:15' and '08:40' give 495 and 520; their mean of 507.5 rounds to 508, shown as 8:28.
    const [hours = 0, rest = 0] = check_in?.split(':').map(Number) ?? [];
    return check_in ? [hours * 60 + rest] : [];
  });
  if (minutes.length === 0) return '--';
  const mean = Math.round(minutes.reduce((sum, one) => sum + one, 0) / minutes.length);
  return `${Math.floor(mean / 60)}:${String(mean % 60).padStart(2, '0')}`;
}

const MOST_ABSENT = 5;

/**
 * map has already made a new array, so sorting leaves the caller's children in order; a tie at the
 * fifth place is cut.
 */
export const oftenAbsent = <C extends Child>(
  children: readonly C[],
  counts: Readonly<Record<string, number>>,
) =>
  children
    .map((child) => ({ child, count: counts[child.id] ?? 0 }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count)
    .slice(0, MOST_ABSENT);
