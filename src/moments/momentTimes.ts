import { format, isToday, isYesterday } from 'date-fns';

import { t } from '@/i18n';
import { inWordsFirst } from '@/i18n/dates';

const DAY_MS = 86_400_000;
export const EXPIRING_SOON_DAYS = 3;

/** Whole days, rounded up. */
export const daysLeft = (expiresAt: string, now = Date.now()) =>
  Math.max(0, Math.ceil((Date.parse(expiresAt) - now) / DAY_MS));

export const isExpiringSoon = (expiresAt: string, now = Date.now()) =>
  Date.parse(expiresAt) - now <= EXPIRING_SOON_DAYS * DAY_MS;

/** Minutes and seconds. */
export function formatDuration(ms: number): string {
  const seconds = Math.max(1, Math.round(ms / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

/** The day by the phone's clock. */
export const dayKey = (time: string | Date) => format(time, 'yyyy-MM-dd');

export function dayLabel(time: string | Date): string {
  if (isToday(time)) return t('moments.today');
  if (isYesterday(time)) return t('moments.yesterday');
  return inWordsFirst(time, 'EEEE d MMMM');
}

type Dated = { ready_at: string };

/** The Moments of one day that stand together, in the order given. */
export function groupByDay<M extends Dated>(moments: readonly M[]): { key: string; items: M[] }[] {
  const days: { key: string; items: M[] }[] = [];
  for (const moment of moments) {
    const key = dayKey(moment.ready_at);
    const day = days.at(-1);
    if (day?.key === key) day.items.push(moment);
    else days.push({ key, items: [moment] });
  }
  return days;
}

/** As the story viewer plays the newest ones first: each day from its first Moment on. */
export const daysFromTheirMorning = <M extends Dated>(newestFirst: readonly M[]): M[] =>
  groupByDay(newestFirst).flatMap(({ items }) => items.reverse());
