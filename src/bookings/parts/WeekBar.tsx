/*
 * Names a week by its number and leaves the drawing to `SpanBar`.
 */
import { addWeeks } from 'date-fns';
import { useTranslation } from 'react-i18next';

import { getWeekNumber } from '../week';

import { type Direction, SpanBar } from './SpanBar';

type Props = {
  monday: Date;
  /** The days of the week in words. */
  range: string;
  /**
   * The direction doubles as a number of weeks: -1 or 1.
   */
  onMove: (weeks: Direction) => void;
  onToday?: () => void;
};

export function WeekBar({ monday, range, onMove, onToday }: Props) {
  const { t } = useTranslation();
  // Serves the title and both arrows, so each arrow is named after the week it leads to, counted
  // from `monday`.
  const titleOf = (week: Date) => `${t('cantine.semaine')} ${getWeekNumber(week)}`;
  return (
    <SpanBar
      title={titleOf(monday)}
      note={range}
      labelOf={(weeks) => titleOf(addWeeks(monday, weeks))}
      onStep={onMove}
      onTitle={onToday}
    />
  );
}
