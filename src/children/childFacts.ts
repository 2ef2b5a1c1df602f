/*
 * Turns a child's record into the short facts shown about it: colour, age, group, a subtitle for
 * staff or for parents, and its whereabouts. The early-years column is read through peProfileOf,
 * and the subtitles hand their parts to inLine, with null, false or undefined for a part that is
 * missing. Nothing is stored here, but the age and the status depend on the clock, so the same
 * record can read differently later.
 */
import { differenceInMonths, formatDistanceToNow, isValid, parseISO } from 'date-fns';
import type { TFunction } from 'i18next';

import { ABSENT_ALL_DAY, type AttendanceEntry } from '@/data/attendance';
import type { DailyRecord } from '@/data/journal';
import type { Answered } from '@/data/result';
import type { fetchStudentDetail } from '@/data/students';
import { getDateLocale } from '@/i18n';
import { inLine } from '@/i18n/leftToRight';
import { groupNameOf } from '@/i18n/names';
import { hourMinute } from '@/journal/vocabulary';
import { T } from '@/theme/tokens';
import { LEVEL_COLORS } from '@/ui/classLevels';

export type ChildDetail = Answered<typeof fetchStudentDetail>;

/** The early-years profile, as the edit screen stores it. */
export type PeProfile = {
  alimentation?: 'biberon' | 'mixte' | 'solide';
  hygiene?: 'couche' | 'transition' | 'pot' | 'toilettes';
  sieste?: boolean;
  regime?: string | null;
  profile_color?: string | null;
};

/**
 * The column is cast, not checked. A missing profile becomes an empty object, so its fields read
 * as undefined and callers must bring their own defaults.
 */
export const peProfileOf = ({ pe_profile }: Pick<ChildDetail, 'pe_profile'>) =>
  (pe_profile ?? {}) as PeProfile;

/**
 * The child's own colour comes first, then that of its class level, then blue. With `||` an empty
 * colour counts as none too.
 */
export const profileColor = (child: Pick<ChildDetail, 'pe_profile' | 'class'>): string =>
  peProfileOf(child).profile_color || LEVEL_COLORS[child.class?.level?.name ?? ''] || T.blue;

/** In months under two years. */
export function ageOf(birthDate: string | null, t: TFunction) {
  if (!birthDate) return null;
  // Whole months only: 23 stays "23" with the label for months, 24 becomes 2 years, and 35 is
  // still 2 because years are rounded down.
  const months = differenceInMonths(new Date(), parseISO(birthDate));
  const years = Math.floor(months / 12);
  return months < 24
    ? { value: months, label: t('enfant.mois', { count: months }) }
    : { value: years, label: t('enfant.ans', { count: years }) };
}

/** "PS A (PS)" */
export const groupOf = ({ class: group }: Pick<ChildDetail, 'class'>) =>
  group && groupNameOf(group) + (group.level ? ` (${group.level.name})` : '');

/** "PS A (PS) · 3 ans · Fille" */
export function staffSubtitle(child: ChildDetail, t: TFunction): string {
  const { birth_date, gender } = child;
  const age = ageOf(birth_date, t);
  return inLine(
    groupOf(child),
    age && `${age.value} ${age.label}`,
    gender === 'M' ? t('enfant.garcon') : gender === 'F' && t('enfant.fille'),
  );
}

/** "PS · PS A · avec Salma" */
export const parentSubtitle = (
  { class: group }: ChildDetail,
  teacher: string | null | undefined,
  t: TFunction,
) => inLine(group?.level?.name, group?.name, teacher && t('enfant.avecProf', { name: teacher }));

type Movement = Pick<DailyRecord, 'record_type' | 'date' | 'time' | 'observation'>;

/** Where the child is today, or else when it last came or went. `rows` are newest first. */
export function childStatusLine(
  today: Pick<AttendanceEntry, 'check_in' | 'check_out' | 'observation'> | undefined,
  absent: boolean,
  rows: readonly Movement[],
  t: TFunction,
): { text: string; color: string } | null {
  // An arrival without a departure comes before the absence, so a child marked absent who turns up
  // after all shows as arrived.
  if (today?.check_in && !today.check_out) {
    return { text: `${t('enfant.arrive')} ${hourMinute(today.check_in)}`, color: T.green };
  }
  // This must stay ahead of the departure test: a full day's absence can carry a check_out, and
  // would otherwise read as a child who has left.
  if (absent || today?.observation === ABSENT_ALL_DAY) {
    return { text: t('enfant.absent'), color: T.red };
  }
  if (today?.check_out) {
    return { text: `${t('enfant.parti')} ${hourMinute(today.check_out)}`, color: T.placeholder };
  }

  // A day of absence is stored as a departure.
  const last = rows.find(
    ({ record_type, observation }) =>
      record_type === 'checkin' || (record_type === 'checkout' && observation !== ABSENT_ALL_DAY),
  );
  // Without a matching row, or with a row that has no time, the text is no ISO date and parses to
  // an invalid one. The next line then gives null, where formatDistanceToNow would throw.
  const moment = parseISO(`${last?.date}T${last?.time}`);
  if (!last || !isValid(moment)) return null;
  const ago = formatDistanceToNow(moment, { addSuffix: true, locale: getDateLocale() });
  const what = t(last.record_type === 'checkin' ? 'enfant.arrive' : 'enfant.parti');
  return { text: `${what} ${ago}`, color: T.placeholder };
}
