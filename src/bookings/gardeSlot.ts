import type { TFunction } from 'i18next';

import type { GardeSlot } from '@/data/childcare';
import { formatTime, parseTime } from '@/ui/timeSteps';

/** From Sunday on, the same in both languages. */
export const DAY_NAMES = ['Dim', 'Lun', 'Mar', 'Mer', 'Jeu', 'Ven', 'Sam'];

type Times = Pick<GardeSlot, 'start_time' | 'end_time'>;

/** "16:30 - 18:30" */
export const timesOf = ({ start_time, end_time }: Times) =>
  `${start_time.slice(0, 5)} - ${end_time.slice(0, 5)}`;

export const slotDay = ({ day_of_week }: Pick<GardeSlot, 'day_of_week'>, t: TFunction) =>
  day_of_week === null ? t('garde.tousLesJours') : DAY_NAMES[day_of_week]!;

const STEP = 5;

/** The hour and the minutes turn round by themselves: neither moves the other. */
export function turnTime(value: string, unit: 'hours' | 'minutes', direction: 1 | -1) {
  const { hours, minutes } = parseTime(value);
  return unit === 'hours'
    ? formatTime((hours + direction + 24) % 24, minutes)
    : formatTime(hours, (minutes + direction * STEP + 60) % 60);
}
