import { type DailyRecord, fetchDailyRecords, fetchDailyRecordsByStudents } from '@/data/journal';
import { ok, type Result } from '@/data/result';
import { fetchStudents, fetchStudentsByFamily, type Student } from '@/data/students';
import { isParent } from '@/session/roles';
import { getSchoolId, useAuth } from '@/session/useAuth';

export type DayRecord = DailyRecord & { student: { first_name: string; last_name: string } };

/** The school's children, or a parent's own. */
export async function fetchMyChildren(): Promise<Result<Student[]>> {
  const { profile } = useAuth.getState();
  if (!isParent(profile?.role_name ?? '')) return fetchStudents(getSchoolId());
  return profile?.family_id ? fetchStudentsByFamily(getSchoolId(), profile.family_id) : ok([]);
}

/** What was recorded on a day; of a parent's own children, what is meant for parents. */
export async function fetchMyDay(day: string): Promise<Result<DayRecord[]>> {
  const { profile } = useAuth.getState();
  if (!isParent(profile?.role_name ?? '')) return fetchDailyRecords(getSchoolId(), day);
  const children = await fetchMyChildren();
  if (children.error !== null) return children;
  const ids = children.data.map(({ id }) => id);
  return fetchDailyRecordsByStudents(getSchoolId(), ids, day, true);
}

type Dated = Pick<DailyRecord, 'record_type' | 'time'>;

/** The journal's entries, the latest first; arrivals and departures have their own screen. */
export const timelineOf = <Row extends Dated>(records: readonly Row[]) =>
  records
    .filter(({ record_type }) => record_type !== 'checkin' && record_type !== 'checkout')
    // The backend puts rows without a time first.
    .sort((a, b) => (b.time ?? '').localeCompare(a.time ?? ''));

const MOST_HITS = 8;

type Named = { first_name: string; last_name: string };

export function childrenNamed<Child extends Named>(children: readonly Child[], query: string) {
  const wanted = query.trim().toLowerCase();
  return children
    .filter((child) => `${child.first_name} ${child.last_name}`.toLowerCase().includes(wanted))
    .slice(0, MOST_HITS);
}
