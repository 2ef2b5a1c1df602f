/*
 * Words a timestamp for the inbox and for the separators between days, from the exact hour for
 * today to a plain date for older ones.
 */
import { differenceInDays, isToday, isYesterday, parseISO } from 'date-fns';

import { t } from '@/i18n';
import { inWords } from '@/i18n/dates';

export const formatTime = (timestamp: string) => inWords(timestamp, 'HH:mm');

/** When a conversation was last heard of, as short as can be. */
export function formatInboxTime(timestamp: string): string {
  const date = parseISO(timestamp);
  if (isToday(date)) return formatTime(timestamp);
  if (isYesterday(date)) return t('common.yesterday');
  // Full days are counted, so 6 days and 20 hours still gives the weekday.
  return inWords(date, differenceInDays(new Date(), date) < 7 ? 'EEEE' : 'd MMM');
}

export function formatDateSeparator(timestamp: string): string {
  const date = parseISO(timestamp);
  if (isToday(date)) return t('common.today');
  return isYesterday(date) ? t('common.yesterday') : inWords(date, 'EEEE d MMMM');
}
