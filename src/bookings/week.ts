import {
  addDays,
  getDay,
  getDayOfYear,
  isValid,
  parseISO,
  startOfWeek,
  startOfYear,
} from 'date-fns';

import { localDay } from '@/data/day';

/** The day so many days after another one. */
export const dayAfter = (day: string, count: number) => localDay(addDays(parseISO(day), count));

/** A school week, Monday to Friday, so many weeks from that of a day. Each lasts until Sunday. */
export function getWeekDates(offset: number, from = new Date()) {
  const start = addDays(startOfWeek(from, { weekStartsOn: 1 }), 7 * offset);
  const dates = [0, 1, 2, 3, 4].map((count) => addDays(start, count));
  return { start, end: dates[4]!, dates };
}

/** The Monday of a day's week; of the current one for what is no day. */
export function mondayOf(day = '') {
  const date = parseISO(day);
  return localDay(getWeekDates(0, isValid(date) ? date : undefined).start);
}

/** Weeks are counted from Sunday to Saturday, and week 1 holds the 1st of January. */
export const getWeekNumber = (date: Date) =>
  Math.floor((getDayOfYear(date) - 1 + getDay(startOfYear(date))) / 7) + 1;
