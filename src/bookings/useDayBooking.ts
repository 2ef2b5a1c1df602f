import { useRef, useState } from 'react';

import { failed, type Result } from '@/data/result';
import { newId } from '@/device/newId';
import { t } from '@/i18n';
import { showToast } from '@/ui';

import { mealErrorText } from './mealRules';

type Booked = { status: string };
type Outcome = { success: string | null; refused: { day: string; reason: string }[] };

/** The server has not decided against the day: no answer came, or only the price was another one. */
const mayTryAgain = (message: string) => !/^(?!PRICE_CHANGED)[A-Z_]+:/.test(message);

/** Told of a whole week, the reason would lead the parent astray. */
const reasonOf = (message: string) =>
  message.startsWith('DAY_TAKEN') ? t('cantine.dejaReserve') : mealErrorText(message);

/**
 * Days that a parent chooses and books together. Each is a booking of its own: those refused are told
 * with their reason, and stay chosen while they can still be had.
 */
export function useDayBooking(reload: () => Promise<unknown>) {
  const [selected, setSelected] = useState<readonly string[]>([]);
  const [asking, setAsking] = useState(false);
  const [busy, setBusy] = useState(false);
  const [outcome, setOutcome] = useState<Outcome | null>(null);
  // Two presses can come before the button is drawn anew.
  const taken = useRef(false);
  // Of days whose answer got lost: the next try must not book them again.
  const ids = useRef(new Map<string, string>());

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
    const failures: { day: string; message: string }[] = [];
    for (const day of days) {
      const id = ids.current.get(day) ?? newId();
      ids.current.set(day, id);
      const { data, error } = await order(day, id).catch(() => failed(''));
      if (error === null) booked.push(data);
      else failures.push({ day, message: error });
      if (error === null || !mayTryAgain(error)) ids.current.delete(day);
    }
    await reload();
    setSelected(failures.filter(({ message }) => mayTryAgain(message)).map(({ day }) => day));
    taken.current = false;
    setBusy(false);

    const success = booked.some(({ status }) => status === 'en_attente')
      ? t('cantine.demandeEnvoyee')
      : `${booked.length} ${t('cantine.repasReserves', { count: booked.length })}`;
    const refused = failures.map(({ day, message }) => ({ day, reason: reasonOf(message) }));
    if (refused.length === 0) {
      close();
      showToast(success);
    } else if (booked.length === 0 && new Set(refused.map(({ reason }) => reason)).size === 1) {
      close();
      showToast(refused[0]!.reason, 'error');
    } else {
      setOutcome({ success: booked.length > 0 ? success : null, refused });
    }
  }

  return {
    selected,
    toggle,
    clear: () => {
      setSelected([]);
      ids.current.clear();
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
