/*
 * Helps to page through a member's months and to list and colour their days. Months travel as
 * "yyyy-MM" text, and shifting goes through a real date, so "2027-12" plus 1 becomes "2028-01".
 */
import { addMonths, format, parseISO } from 'date-fns';

import { fetchStaffMonth } from '@/data/presence';
import type { PresenceStatus, StaffMonthDay } from '@/data/presenceDays';
import { T } from '@/theme/tokens';

/** "yyyy-MM" */
export const shiftMonth = (month: string, by: number) =>
  format(addMonths(parseISO(`${month}-01`), by), 'yyyy-MM');

/**
 * Splits the text into numbers, with January as 1: "2027-03" gives 2027 and 3.
 */
export const fetchMonth = (schoolId: string, userId: string, month: string) =>
  fetchStaffMonth(schoolId, userId, Number(month.slice(0, 4)), Number(month.slice(5)));

/** The days to talk about, the latest first. */
export const listedDays = (days: readonly StaffMonthDay[]) =>
  days.filter(({ status }) => status !== 'closed' && status !== 'future').reverse();

/**
 * Both bounds belong to the better colour: 80 is green, 79 orange, 50 orange, 49 red.
 */
export const rateColor = (rate: number) => (rate >= 80 ? T.green : rate >= 50 ? T.orange : T.red);

export const DAY_COLORS: Record<PresenceStatus, string> = {
  present: T.green,
  late: T.orange,
  absent: T.red,
  absent_justified: T.indigo,
  pending: T.blue,
  closed: T.placeholder,
  future: T.separator,
};
