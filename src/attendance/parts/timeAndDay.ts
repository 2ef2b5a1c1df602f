import { format, isToday, parseISO } from 'date-fns';

import { getDateLocale } from '@/i18n';

/** "16:42", and the day when it is an earlier one: an authorisation may wait for days. */
export function timeAndDay(timestamp: string) {
  const date = parseISO(timestamp);
  return format(date, isToday(date) ? 'HH:mm' : 'HH:mm (d MMM)', { locale: getDateLocale() });
}
