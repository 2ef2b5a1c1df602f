import { format, parseISO } from 'date-fns';

import { getDateLocale } from './index';

/** A date, a timestamp or a "yyyy-MM" in the app's language. */
export const inWords = (date: string | Date, pattern: string) =>
  format(typeof date === 'string' ? parseISO(date) : date, pattern, { locale: getDateLocale() });

/** "8h05", "0h59". */
export const inHours = (minutes: number) =>
  `${Math.floor(minutes / 60)}h${String(minutes % 60).padStart(2, '0')}`;

/** A date as the beginning of a line. */
export function inWordsFirst(date: string | Date, pattern: string) {
  const text = inWords(date, pattern);
  return text.charAt(0).toUpperCase() + text.slice(1);
}
