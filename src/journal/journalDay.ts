import { format } from 'date-fns';

import { type DailyRecord, fetchDailyRecords, fetchDailyRecordsByStudents } from '@/data/journal';
import { fetchMomentSettings, fetchMomentsSince, type Moment } from '@/data/moments';
import { ok, type Result } from '@/data/result';
import { fetchStudents, fetchStudentsByFamily, type Student } from '@/data/students';
import { nameOf } from '@/i18n/names';
import { isParent } from '@/session/roles';
import { getSchoolId, useAuth } from '@/session/useAuth';

type DayRecord = DailyRecord & { student: { first_name: string; last_name: string } };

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

/** The staff's Moments of a day: null where the school has none, empty when they cannot be read. */
export async function fetchMyMoments(day: string): Promise<Moment[] | null> {
  if (isParent(useAuth.getState().profile?.role_name ?? '')) return null;
  const [settings, moments] = await Promise.all([
    fetchMomentSettings(),
    fetchMomentsSince(new Date(`${day}T00:00`).toISOString()),
  ]);
  return settings.data?.enabled ? (moments.data ?? []) : null;
}

type Dated = Pick<DailyRecord, 'id' | 'record_type' | 'time'>;
/** A line of the journal. */
export type DayLine<Row = DayRecord> = { id: string; time: string } & (
  { record: Row; moment?: undefined } | { moment: Moment; record?: undefined }
);

/** The day, the latest first; arrivals and departures have their own screen. */
export const timelineOf = <Row extends Dated>(
  records: readonly Row[],
  moments: readonly Moment[],
): DayLine<Row>[] =>
  [
    ...records
      .filter(({ record_type }) => record_type !== 'checkin' && record_type !== 'checkout')
      .map((record) => ({ id: record.id, time: record.time ?? '', record })),
    ...moments.map((moment) => ({
      id: moment.id,
      time: format(moment.ready_at, 'HH:mm:ss'),
      moment,
    })),
  ].sort((a, b) => b.time.localeCompare(a.time));

const MOST_HITS = 8;

type Named = { first_name: string; last_name: string };

export function childrenNamed<Child extends Named>(children: readonly Child[], query: string) {
  const wanted = query.trim().toLowerCase();
  return children
    .filter((child) => nameOf(child).toLowerCase().includes(wanted))
    .slice(0, MOST_HITS);
}
