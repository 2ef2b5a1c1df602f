import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { errorText, isAlreadySent, isOffline, type Wording } from '@/data/errors';
import { type IdOf, keepIds } from '@/data/keepIds';
import { failed } from '@/data/result';

import { shieldFinger, shieldList, usePress } from './PressShield';
import { showToast } from './Toast';
import { noteUnanswered } from './useLoad';

export type { IdOf };

/** Null: what was told before no longer holds. */
type Tell = (problem: string | null, action: string) => void;

export const inToast: Tell = (problem) => {
  if (problem !== null) showToast(problem, 'error');
};

export type ActionOptions = {
  /** Shows what the backend has made of it. */
  reload?: () => Promise<void>;
  /** Also after a failure: a colleague may have been faster. */
  reloadAlways?: boolean;
  /** A list whose answered rows leave it: the others move up. */
  rowsLeave?: boolean;
  /** A form keeps its problem in sight, beside the fields. */
  tell?: Tell;
  /** The form's, for whoever has left it before the answer came: a toast tells them the problem. */
  title?: string;
  /** Where the screen keeps its own words for the backend's refusals. */
  wording?: Wording;
};

/** What data functions answer, or only how it went. */
export type Answer<T> = {
  data?: T | null;
  error: string | null;
  /**
   * Told in that toast in place of title and problem, by a form that writes for several children: it names those
   * for whom it failed.
   */
  missed?: string;
};
export type Ending<T> = {
  success?: string;
  done?: (data: T) => void;
  /** False where something is only shared, printed, picked or opened: what fails is no save. */
  stores?: boolean;
  /**
   * Given when the form holds what it was opened with: done in place of sending that, for somebody else may have
   * changed it meanwhile. A try that got no answer may be stored, so after one it is sent all the same.
   */
  unchanged?: false | (() => void);
};

/**
 * Runs one action at a time and tells how it ended.
 *
 *     const { running, run } = useOneAction({ reload });
 *     run('pay', (idOf) => createPayment({ id: idOf(), amount }), { success: t('…'), done: close });
 */
export function useOneAction({
  reload,
  reloadAlways = false,
  rowsLeave = false,
  tell = inToast,
  title,
  wording,
}: ActionOptions = {}) {
  const { t } = useTranslation();
  const [running, setRunning] = useState<string | null>(null);
  // Two presses can come before the buttons are drawn anew.
  const taken = useRef(false);
  const open = useRef(false);
  useEffect(() => {
    open.current = true;
    return () => {
      open.current = false;
    };
  }, []);
  const [ids] = useState(keepIds);
  const [unanswered, setUnanswered] = useState(false);

  async function run<T>(
    name: string,
    act: (idOf: IdOf) => Promise<Answer<T>>,
    { success, done, stores = true, unchanged }: Ending<T> = {},
  ) {
    if (taken.current) return;
    if (unchanged && !unanswered) return unchanged();
    taken.current = true;
    const press = usePress.getState();
    setRunning(name);
    try {
      tell(null, name);
      const { data, error, missed } = await ids.send(name, act).catch((): Answer<T> => failed(''));
      if (error !== null) {
        if (isOffline(error)) {
          setUnanswered(true);
          noteUnanswered();
        }
        const known = errorText(error, wording);
        const unexpected = known === t('common.error');
        const problem = stores && unexpected ? t('journal.erreurSauvegarde') : known;
        tell(problem, name);
        if (!open.current)
          showToast(missed ?? [title, problem].filter(Boolean).join('\n'), 'error');
      } else {
        setUnanswered(false);
        done?.(data as T);
        if (success) showToast(success);
      }
      if (reload && (error === null || isAlreadySent(error) || reloadAlways)) {
        await reload();
        if (!rowsLeave) shieldFinger(press.place);
        // Gone by now is only a screen that was left: the answered row is taken down after this.
        else if (open.current) shieldList(press);
      }
    } finally {
      taken.current = false;
      setRunning(null);
    }
  }
  return {
    running,
    run,
    /** What was sent may be stored although no answer came: a text that was put back since then is sent too. */
    unanswered,
  };
}
