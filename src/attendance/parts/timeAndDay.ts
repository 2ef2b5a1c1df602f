import { isToday, parseISO } from 'date-fns';

import { inWords } from '@/i18n/dates';

/** "16:42", and the day when it is an earlier one: an authorisation may wait for days. */
export function timeAndDay(timestamp: string) {
  const date = parseISO(timestamp);
  return inWords(date, isToday(date) ? 'HH:mm' : 'HH:mm (d MMM)');
}
