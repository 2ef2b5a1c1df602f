import { format, isValid, parseISO } from 'date-fns';

import { getDateLocale } from './index';

/** A date, a timestamp or a "yyyy-MM" in the app's language; as it is when it is none of these. */
export function inWords(date: string | Date, pattern: string) {
  const moment = typeof date === 'string' ? parseISO(date) : date;
  return isValid(moment) ? format(moment, pattern, { locale: getDateLocale() }) : String(date);
}

/** "8h05", "0h59". */
export const inHours = (minutes: number) =>
  `${Math.floor(minutes / 60)}h${String(minutes % 60).padStart(2, '0')}`;

/** A date as the beginning of a line. */
export function inWordsFirst(date: string | Date, pattern: string) {
  const text = inWords(date, pattern);
  return text.charAt(0).toUpperCase() + text.slice(1);
}
