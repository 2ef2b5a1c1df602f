import { format } from 'date-fns';

import {
  type DailyRecord,
  type DayHead,
  type DayPlace,
  fetchDayPage,
  type RecordWithStudent,
} from '@/data/journal';
import { fetchMomentSettings, fetchMomentsSince, type Moment } from '@/data/moments';
import { ok, type Result } from '@/data/result';
import { fetchStudents, fetchStudentsByFamily, type Student } from '@/data/students';
import { nameOf } from '@/i18n/names';
import { isParent } from '@/session/roles';
import { getSchoolId, useAuth } from '@/session/useAuth';

import { ENTRY_TYPES } from './vocabulary';

/** The school's children, or a parent's own. */
export async function fetchMyChildren(): Promise<Result<Student[]>> {
  const { profile } = useAuth.getState();
  if (!isParent(profile?.role_name ?? '')) return fetchStudents(getSchoolId());
  return profile?.family_id ? fetchStudentsByFamily(getSchoolId(), profile.family_id) : ok([]);
}

/** What was recorded on a day, the latest first; of a parent's own children, what is meant for parents. */
export const fetchMyDay = async (day: string, limit: number, last?: DayPlace) =>
  fetchDayPage(getSchoolId(), day, { limit, last, types: ENTRY_TYPES });

/** How many entries a day has, or how many of some kinds. */
export const countEntries = (
  { entries }: Pick<DayHead, 'entries'>,
  kinds: readonly string[] = Object.keys(entries),
) => kinds.reduce((sum, kind) => sum + (entries[kind] ?? 0), 0);

/** The staff's Moments of a day: null where the school has none, empty when they cannot be read. */
export async function fetchMyMoments(day: string): Promise<Moment[] | null> {
  if (isParent(useAuth.getState().profile?.role_name ?? '')) return null;
  const [settings, moments] = await Promise.all([
    fetchMomentSettings(),
    fetchMomentsSince(new Date(`${day}T00:00`).toISOString()),
  ]);
  return settings.data?.enabled ? (moments.data ?? []) : null;
}

type Dated = Pick<DailyRecord, 'id' | 'time'>;
/** A line of the journal. */
export type DayLine<Row = RecordWithStudent> = { id: string; time: string } & (
  { record: Row; moment?: undefined } | { moment: Moment; record?: undefined }
);

/** The day, the latest first. As long as older entries are to come, so are the Moments among them. */
export function timelineOf<Row extends Dated>(
  records: readonly Row[],
  moments: readonly Moment[],
  hasMore = false,
): DayLine<Row>[] {
  const end = (hasMore && records.at(-1)?.time) || '';
  return [
    ...records.map((record) => ({ id: record.id, time: record.time ?? '', record })),
    ...moments
      .map((moment) => ({ id: moment.id, time: format(moment.ready_at, 'HH:mm:ss'), moment }))
      .filter(({ time }) => time >= end),
  ].sort((a, b) => b.time.localeCompare(a.time));
}

const MOST_HITS = 8;

type Named = { first_name: string; last_name: string };

export function childrenNamed<Child extends Named>(children: readonly Child[], query: string) {
  const wanted = query.trim().toLowerCase();
  return children
    .filter((child) => nameOf(child).toLowerCase().includes(wanted))
    .slice(0, MOST_HITS);
}
