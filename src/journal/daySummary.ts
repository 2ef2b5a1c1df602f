/*
 * Condenses a child's journal rows and attendance into the few values shown for a day, and words
 * the child's status. The rows are filtered and sorted once, and each value is then read from that
 * timeline, where the last row of a kind is the latest. Nothing is fetched or changed, and the
 * labels come from the translation function passed in.
 */
import type { TFunction } from 'i18next';

import type { AttendanceEntry } from '@/data/attendance';
import type { DailyRecord } from '@/data/journal';
import type { IconName } from '@/ui';

import {
  describeMealDetail,
  formatMinutes,
  hourMinute,
  journalDisplayType,
  journalLabel,
  journalTone,
  napMinutes,
} from './vocabulary';

/**
 * Only an arrival or a departure carries a time, so a reader has to check kind before using it.
 */
export type DayStatus = { kind: 'in' | 'out'; time: string } | { kind: 'absent' | 'none' };

export type DaySummary = {
  status: DayStatus;
  /** The latest of the day. */
  mood: { icon: IconName; label: string } | null;
  /** With the bottles. */
  meals: number;
  /** How the latest meal or bottle went. */
  mealSub: string;
  /** The length of the latest finished nap, "…" while the first one runs. */
  nap: string;
  /**
   * False as soon as one nap of the day is finished, even if another has begun.
   */
  napInProgress: boolean;
  napSub: string;
  diapers: number;
  /** Oldest first. */
  timeline: DailyRecord[];
};

type Attendance = Pick<AttendanceEntry, 'student_id' | 'check_in' | 'check_out' | 'observation'>;

/**
 * The order decides. An absence wins over any times, because an entry marked absent can carry a
 * check-out. A check-out wins over the check-in that normally stands beside it.
 */
function statusOf(entry: Attendance | undefined, absent: boolean): DayStatus {
  if (absent || entry?.observation === 'ABSENT_JOUR') return { kind: 'absent' };
  if (entry?.check_out) return { kind: 'out', time: hourMinute(entry.check_out) };
  if (entry?.check_in) return { kind: 'in', time: hourMinute(entry.check_in) };
  return { kind: 'none' };
}

/**
 * Compares by character code, which is right for times and timestamps written with leading zeros:
 * "09:00" comes before "10:00".
 */
const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0);

/**
 * A row without a time counts as the empty string and comes before all timed ones. Equal times
 * fall through to the creation time, since compare then gives 0.
 */
const oldestFirst = (a: DailyRecord, b: DailyRecord) =>
  compare(a.time ?? '', b.time ?? '') || compare(a.created_at ?? '', b.created_at ?? '');

/** One child's day, from rows and attendance that may hold other children too. */
export function buildDaySummary(
  childId: string,
  records: readonly DailyRecord[],
  attendance: readonly Attendance[],
  absentIds: ReadonlySet<string>,
  t: TFunction,
): DaySummary {
  // filter returns a new array, so the sort leaves the caller's records in their order.
  const timeline = records.filter((row) => row.student_id === childId).sort(oldestFirst);
  const ofType = (type: string) => timeline.filter((row) => row.record_type === type);
  const moodRow = ofType('mood').at(-1);
  const meals = ofType('meal');
  const meal = meals.at(-1);
  const naps = ofType('nap');
  // The latest nap with an end wins over a later one still running: 13:00 to 14:30, then a start
  // at 16:00, gives "1h30".
  const finished = naps.findLast((nap) => nap.nap_end);
  // A nap row with neither start nor end does not count as running.
  const running = !finished && naps.some((nap) => nap.nap_start);
  // Null when there is no length to show, as for a nap with an end but no start; the text is then
  // empty, while the quality is still given.
  const minutes = napMinutes(finished?.nap_start, finished?.nap_end);

  // A mood without a code shows its observation instead. A bottle is a meal in the count but has
  // its own wording for how it went.
  return {
    status: statusOf(
      attendance.find((entry) => entry.student_id === childId),
      absentIds.has(childId),
    ),
    mood: moodRow
      ? {
          icon: journalTone('mood', moodRow.mood) === 'bad' ? 'sad-outline' : 'happy-outline',
          label: moodRow.mood ? journalLabel.mood(moodRow.mood, t) : (moodRow.observation ?? ''),
        }
      : null,
    meals: meals.length,
    mealSub: !meal
      ? ''
      : journalDisplayType(meal) === 'bottle'
        ? journalLabel.bottleLevel(meal.meal_detail, t)
        : describeMealDetail(meal.meal_detail, t),
    nap: minutes !== null ? formatMinutes(minutes) : running ? '…' : '',
    napInProgress: running,
    napSub: running ? t('home.enCours') : journalLabel.napQuality(finished?.nap_quality, t),
    diapers: ofType('diaper').length,
    timeline,
  };
}

/**
 * Each kind returns its own text and there is no default, so under strict type checking a kind
 * added to DayStatus is reported here.
 */
export function dayStatusLabel(status: DayStatus, isGirl: boolean, t: TFunction): string {
  switch (status.kind) {
    case 'in':
      return t(isGirl ? 'home.arriveeAHeure' : 'home.arriveAHeure', { time: status.time });
    case 'out':
      return t(isGirl ? 'home.partieAHeure' : 'home.partiAHeure', { time: status.time });
    case 'absent':
      return t(isGirl ? 'home.absente' : 'pointage.absent');
    case 'none':
      return t(isGirl ? 'home.pasEncoreArrivee' : 'home.pasEncoreArrive');
  }
}
