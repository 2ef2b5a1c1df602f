/*
 * Picks the confirmation sheet that fits the question and passes the loading state and both
 * callbacks through to it. A plain clock-in and one without a position are settled by the question
 * alone; the undo reads the latest clock-in from `day`. Nothing is saved here: the caller acts in
 * onConfirm.
 */
import { useTranslation } from 'react-i18next';

import { localTime } from '@/data/day';
import type { ClockType } from '@/data/staffClock';
import { T } from '@/theme/tokens';
import { ConfirmSheet } from '@/ui';

import { type ClockDay, lastClock } from '../clock';
import type { PointageLocationResult } from '../pointageLocation';

/**
 * The keys are checked against the location statuses and also feed the Question type, so a status
 * added here becomes a valid question.
 */
const WITHOUT_POSITION = {
  services_off: 'pointageStaff.geoOffMsg',
  denied: 'pointageStaff.geoDeniedMsg',
  error: 'pointageStaff.geoErrorMsg',
} as const satisfies Partial<Record<PointageLocationResult['status'], string>>;

/**
 * An undo carries no type, because lastClock finds out what would be taken back.
 */
export type Question =
  { about: 'undo' } | { about: 'clock' | keyof typeof WITHOUT_POSITION; type: ClockType };

type Props = {
  question: Question;
  day: ClockDay;
  loading: boolean;
  onClose: () => void;
  onConfirm: () => void;
};

/** Asks before a clock-in, before one without a position, and before one is taken back. */
export function ClockQuestion({ question, day, ...sheet }: Props) {
  const { t } = useTranslation();
  if (question.about === 'clock') {
    const arrival = question.type === 'arrivee';
    return (
      <ConfirmSheet
        {...sheet}
        visible
        title={t(arrival ? 'pointageStaff.confirmerArrivee' : 'pointageStaff.confirmerDepart')}
        message={t('pointageStaff.confirmerMsg', { time: localTime() })}
        confirmColor={arrival ? T.green : T.blue}
      />
    );
  }
  // Only the three position problems are left here, which is what allows the lookup in
  // WITHOUT_POSITION.
  if (question.about !== 'undo') {
    return (
      <ConfirmSheet
        {...sheet}
        visible
        title={t('pointageStaff.geoOffTitle')}
        message={t(WITHOUT_POSITION[question.about])}
        confirmLabel={t('pointageStaff.pointerQuandMeme')}
        confirmColor={T.orange}
        cancelLabel={t('common.cancel')}
      />
    );
  }
  // A departure comes before an arrival: with both clocked, the sheet names the departure and its
  // time.
  const last = lastClock(day);
  // With nothing clocked that day there is nothing to take back, and no sheet appears.
  if (!last) return null;
  const { type, at } = last;
  return (
    <ConfirmSheet
      {...sheet}
      visible
      title={t('pointageStaff.annulerMienTitre')}
      message={t(
        type === 'arrivee' ? 'pointageStaff.annulerMsgArrivee' : 'pointageStaff.annulerMsgDepart',
        { time: localTime(at) },
      )}
      confirmLabel={t('pointageStaff.annulerConfirm')}
      cancelLabel={t('pointageStaff.garder')}
    />
  );
}
