import {
  addDays,
  differenceInCalendarWeeks,
  getDay,
  getDayOfYear,
  parseISO,
  startOfWeek,
  startOfYear,
} from 'date-fns';

import { localDay } from '@/data/day';

/** The day so many days after another one. */
export const dayAfter = (day: string, count: number) => localDay(addDays(parseISO(day), count));

/** A school week, Monday to Friday. 0 is the current one, which lasts until Sunday. */
export function getWeekDates(offset: number) {
  const start = addDays(startOfWeek(new Date(), { weekStartsOn: 1 }), 7 * offset);
  const dates = [0, 1, 2, 3, 4].map((count) => addDays(start, count));
  return { start, end: dates[4]!, dates };
}

/** How many weeks from the current one a day lies; 0 also for what is no day. */
export const weeksUntil = (day = '') =>
  differenceInCalendarWeeks(parseISO(day), new Date(), { weekStartsOn: 1 }) || 0;

/** Weeks are counted from Sunday to Saturday, and week 1 holds the 1st of January. */
export const getWeekNumber = (date: Date) =>
  Math.floor((getDayOfYear(date) - 1 + getDay(startOfYear(date))) / 7) + 1;
