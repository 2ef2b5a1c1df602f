import { inWords } from '@/i18n/dates';

/** One school day of the shown week, as the parent may book it. */
export type DayState = {
  day: string;
  date: Date;
  bookable: boolean;
  selected: boolean;
  /** How an own booking of that day stands. */
  booked: string | undefined;
};

/** "lun", "خميس" */
export const shortWeekday = (date: Date) => inWords(date, 'EEE').replace('.', '');
