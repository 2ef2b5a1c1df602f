/*
 * Names one day and lets the user step to the weekday on either side; the day itself is held by
 * the caller.
 */
import { useTranslation } from 'react-i18next';

import { localDay } from '@/data/day';
import { inWords } from '@/i18n/dates';

import { neighbourDay } from '../gardeDay';

import { SpanBar } from './SpanBar';

type Props = { day: string; onDay: (day: string) => void };

export const dayName = (day: string) => inWords(day, 'EEEE d MMMM yyyy');

/** Steps over the weekends. */
export function DayBar({ day, onDay }: Props) {
  const { t } = useTranslation();
  // Label and step use the same neighbourDay call, so the label names the day the step opens.
  return (
    <SpanBar
      title={dayName(day)}
      note={day === localDay() && t('garde.aujourdhui')}
      labelOf={(direction) => dayName(neighbourDay(day, direction))}
      onStep={(direction) => onDay(neighbourDay(day, direction))}
      onTitle={() => onDay(localDay())}
    />
  );
}
