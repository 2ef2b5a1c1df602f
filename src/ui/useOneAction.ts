import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { errorText, isAlreadySent, type Wording } from '@/data/errors';
import { failed } from '@/data/result';
import { newId } from '@/device/newId';

import { showToast } from './Toast';

/** Null: what was told before no longer holds. */
type Tell = (problem: string | null) => void;

const inToast: Tell = (problem) => {
  if (problem !== null) showToast(problem, 'error');
};

type Options = {
  /** Shows what the backend has made of it. */
  reload?: () => Promise<void>;
  /** Also after a failure: a colleague may have been faster. */
  reloadAlways?: boolean;
  /** A form keeps its problem in sight, beside the fields. */
  tell?: Tell;
  /** Where the screen keeps its own words for the backend's refusals. */
  wording?: Wording;
};

/** What data functions answer, or only how it went. */
type Answer<T> = { data?: T | null; error: string | null };
type Ending<T> = { success?: string; done?: (data: T) => void };

/** The id of a new row: the same at each try, until one succeeded. Several rows need a name each. */
export type IdOf = (row?: string) => string;

/**
 * Runs one action at a time and tells how it ended.
 *
 *     const { running, run } = useOneAction({ reload });
 *     run('pay', (idOf) => createPayment({ id: idOf(), amount }), { success: t('…'), done: close });
 */
export function useOneAction({
  reload,
  reloadAlways = false,
  tell = inToast,
  wording,
}: Options = {}) {
  const { t } = useTranslation();
  const [running, setRunning] = useState<string | null>(null);
  // Two presses can come before the buttons are drawn anew.
  const taken = useRef(false);
  // An answer can get lost after the row was stored: the next try must not store another.
  const ids = useRef(new Map<string, Map<string, string>>());

  async function run<T>(
    name: string,
    act: (idOf: IdOf) => Promise<Answer<T>>,
    { success, done }: Ending<T> = {},
  ) {
    if (taken.current) return;
    taken.current = true;
    setRunning(name);
    tell(null);
    const rows = ids.current.get(name) ?? new Map<string, string>();
    ids.current.set(name, rows);
    const idOf: IdOf = (row = '') => {
      const id = rows.get(row) ?? newId();
      rows.set(row, id);
      return id;
    };
    const { data, error } = await act(idOf).catch((): Answer<T> => failed(t('common.error')));
    const settled = error === null || isAlreadySent(error);
    if (settled) ids.current.delete(name);
    if (error !== null) tell(errorText(error, wording));
    else {
      done?.(data as T);
      if (success) showToast(success);
    }
    if (settled || reloadAlways) await reload?.();
    taken.current = false;
    setRunning(null);
  }
  return { running, run };
}
