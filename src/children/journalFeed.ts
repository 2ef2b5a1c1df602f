/*
 * Prepares journal records for a list grouped by day. feedItems sorts them and puts a header
 * before each day's first record; feedKey, feedDetail and feedTime then give a row its key, text
 * and hour. canManagePost stands apart and decides who may touch a photo post.
 */
import { isToday, isYesterday, parseISO } from 'date-fns';
import type { TFunction } from 'i18next';

import type { DailyRecord } from '@/data/journal';
import { inWords } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { describeJournalRecord, hourMinute } from '@/journal/vocabulary';
import { isDirection, isParent } from '@/session/roles';
import type { Profile } from '@/session/useAuth';

type FeedHeader = { __kind: 'header'; date: string; label: string };
export type FeedItem = FeedHeader | DailyRecord;

/**
 * The swapped arguments put the greater text first, which suits dates and hours written from the
 * largest unit down. Null counts as empty and so comes last.
 */
const latestFirst = (a: string | null, b: string | null) => (b ?? '').localeCompare(a ?? '');

function dayLabel(date: string, t: TFunction): string {
  const day = parseISO(date);
  if (isToday(day)) return t('common.today');
  if (isYesterday(day)) return t('common.yesterday');
  return inWords(day, 'EEEE d MMMM yyyy');
}

/** The entries day by day, each day under its name, the latest first. */
export function feedItems(rows: readonly DailyRecord[], t: TFunction): FeedItem[] {
  // Sorting works in place, so the caller's rows are copied first. A tie gives 0, and `||` moves
  // on to the next column.
  const sorted = [...rows].sort(
    (a, b) =>
      latestFirst(a.date, b.date) ||
      latestFirst(a.time, b.time) ||
      latestFirst(a.created_at, b.created_at),
  );
  return sorted.flatMap((row, index) => {
    const { date } = row;
    // Before the first row there is no date to equal, so it gets a header. Since equal dates stand
    // together after sorting, a day has just one.
    if (date === sorted[index - 1]?.date) return [row];
    return [{ __kind: 'header' as const, date, label: dayLabel(date, t) }, row];
  });
}

/**
 * One header per date makes the date enough for a key, and the prefix marks it off from the
 * records' ids.
 */
export const feedKey = (item: FeedItem) => ('__kind' in item ? `h-${item.date}` : item.id);

/**
 * Both ends are needed, because feedDetail writes them as a range.
 */
const finishedNap = ({ record_type, nap_start, nap_end }: DailyRecord) =>
  record_type === 'nap' && !!nap_start && !!nap_end;

/** "1h30 · paisible · 13:00 à 14:30" */
export const feedDetail = (record: DailyRecord, t: TFunction) =>
  inLine(
    describeJournalRecord(record, t),
    finishedNap(record) &&
      t('journal.plageHoraire', {
        start: hourMinute(record.nap_start),
        end: hourMinute(record.nap_end),
      }),
  );

export const feedTime = (record: DailyRecord) =>
  record.record_type === 'nap' && record.nap_end ? '' : hourMinute(record.time);

/** Whether a person may change or delete a photo post. */
export const canManagePost = (
  { recorded_by }: Pick<DailyRecord, 'recorded_by'>,
  user: Pick<Profile, 'id' | 'role_name'> | null,
) =>
  !!user && !isParent(user.role_name) && (isDirection(user.role_name) || user.id === recorded_by);
