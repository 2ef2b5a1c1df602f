import { useRef, useState } from 'react';

import { fetchStudentMealReservations } from '@/data/canteen';
import { keepIds } from '@/data/keepIds';
import { failed, type Result } from '@/data/result';
import { t } from '@/i18n';
import { showToast } from '@/ui';

import { mealErrorText } from './mealRules';

type Booked = { status: string };
type Failure = { day: string; message: string };
type Outcome = { success: string | null; refused: { day: string; reason: string }[] };

/** The server has not decided against the day: no answer came, or only the price was another one. */
const mayTryAgain = (message: string) => !/^(?!PRICE_CHANGED)[A-Z_]+:/.test(message);

const reasonOf = (message: string) =>
  message.startsWith('DAY_TAKEN') ? t('cantine.dejaReserve') : mealErrorText(message);

/** Beside a day, a reason that speaks of the week would lead the parent astray. */
const reasonOfDay = (message: string) => {
  if (message.startsWith('NO_OPEN_DAY')) return t('cantine.ecoleFermeeJour');
  return message.startsWith('DEADLINE') ? t('cantine.delaiJour') : reasonOf(message);
};

/** An answer can get lost on its way back: such a day is booked all the same. */
async function findBooked(childId: string | undefined, failures: readonly Failure[]) {
  const open = failures.filter(({ message }) => mayTryAgain(message)).map(({ day }) => day);
  if (!childId || open.length === 0) return [];
  const { data } = await fetchStudentMealReservations(childId, open[0], open.at(-1));
  return (data ?? []).filter(({ date }) => open.includes(date));
}

/**
 * Days that a parent chooses and books together. Each is a booking of its own: those refused are told
 * with their reason, and stay chosen while they can still be had.
 */
export function useDayBooking(childId: string | undefined, reload: () => Promise<unknown>) {
  const [selected, setSelected] = useState<readonly string[]>([]);
  const [asking, setAsking] = useState(false);
  const [busy, setBusy] = useState(false);
  const [outcome, setOutcome] = useState<Outcome | null>(null);
  // Two presses can come before the button is drawn anew.
  const taken = useRef(false);
  const [ids] = useState(keepIds);

  const toggle = (day: string) =>
    setSelected((days) =>
      days.includes(day) ? days.filter((other) => other !== day) : [...days, day].sort(),
    );
  const close = () => {
    setAsking(false);
    setOutcome(null);
  };

  async function book(
    days: readonly string[],
    order: (day: string, id: string) => Promise<Result<Booked>>,
  ) {
    if (taken.current || days.length === 0) return;
    taken.current = true;
    setBusy(true);
    const booked: Booked[] = [];
    const notBooked: Failure[] = [];
    for (const day of days) {
      const { data, error } = await ids
        .send(day, (idOf) => order(day, idOf()))
        .catch(() => failed(''));
      if (error === null) booked.push(data);
      else notBooked.push({ day, message: error });
    }
    const [found] = await Promise.all([findBooked(childId, notBooked), reload()]);
    for (const { date } of found) ids.forget(date);
    booked.push(...found);
    const failures = notBooked.filter(({ day }) => !found.some(({ date }) => date === day));
    setSelected(failures.filter(({ message }) => mayTryAgain(message)).map(({ day }) => day));
    taken.current = false;
    setBusy(false);

    const success = booked.some(({ status }) => status === 'en_attente')
      ? t('cantine.demandeEnvoyee')
      : `${booked.length} ${t('cantine.repasReserves', { count: booked.length })}`;
    const reasons = new Set(failures.map(({ message }) => reasonOf(message)));
    if (failures.length === 0) {
      close();
      showToast(success);
    } else if (booked.length === 0 && reasons.size === 1) {
      close();
      showToast([...reasons][0]!, 'error');
    } else {
      setOutcome({
        success: booked.length > 0 ? success : null,
        refused: failures.map(({ day, message }) => ({ day, reason: reasonOfDay(message) })),
      });
    }
  }

  return {
    selected,
    toggle,
    clear: () => {
      setSelected([]);
      ids.forgetAll();
    },
    /** The sheet that asks before booking is open, or the one that tells what was refused. */
    asking,
    ask: () => setAsking(true),
    close,
    busy,
    book,
    outcome,
  };
}

export type DayBooking = ReturnType<typeof useDayBooking>;
