import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';

import { loadErrorText } from '@/data/errors';
import { failed, ok, type Result } from '@/data/result';

import { useLayersShown } from './front';
import { mentionProblem, showToast } from './Toast';

type Answer<T> = Promise<Result<T>>;
type Answers<T> = { [Part in keyof T]: Answer<T[Part]> };

export type Load<T> = {
  /** Undefined until the first answer; a failed reload keeps it. */
  data: T | undefined;
  /** Why there is nothing to show. A failed reload is told in a toast instead. */
  error: string | null;
  /** The answer to a pull is awaited. */
  refreshing: boolean;
  refresh: () => void;
  /** Asks again, quietly: after a change, or to try once more. */
  reload: () => Promise<void>;
  /** Changes what is shown before the backend has answered. */
  update(change: (data: T) => T): void;
};

type State<T> = Pick<Load<T>, 'data' | 'error' | 'refreshing'> & {
  dependencies: readonly unknown[];
};

const nothingYet = (dependencies: readonly unknown[]) => ({
  dependencies,
  data: undefined,
  error: null,
  refreshing: false,
});

export const sameItems = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((item, index) => Object.is(item, b[index]));

async function together<T>(parts: Answers<T>): Answer<T> {
  const names = Object.keys(parts) as (keyof T)[];
  const answers = await Promise.all(names.map((name) => parts[name]));
  const data = {} as T;
  for (const [index, answer] of answers.entries()) {
    if (answer.error !== null) return failed(answer.error);
    data[names[index]!] = answer.data;
  }
  return ok(data);
}

async function answerOf<T>(load: () => Answer<T> | Answers<T>): Answer<T> {
  try {
    const asked = load();
    return await ('then' in asked ? (asked as Answer<T>) : together(asked as Answers<T>));
  } catch (reason) {
    return failed(reason instanceof Error ? reason.message : String(reason));
  }
}

let unanswered = 0;

/** Something was sent without an answer: what is shown may be older than what is stored. */
export const noteUnanswered = () => {
  unanswered += 1;
};

type Options = {
  /** False where a return, to the screen or to the phone, must not undo what was typed there. */
  onFocus?: boolean;
};

/**
 * Loads what a screen shows: when it opens, each time it comes back into sight or the phone wakes up
 * with it, when a sheet over it closes after something was sent without an answer, and anew when a
 * dependency changes. Only the newest request counts.
 *
 *     const children = useLoad(() => fetchStudentsByClass(classId), [classId]);
 *     const day = useLoad(() => ({ meals: fetchMeals(date), naps: fetchNaps(date) }), [date]);
 */
export function useLoad<T>(
  load: () => Answer<T>,
  dependencies: readonly unknown[],
  options?: Options,
): Load<T>;
export function useLoad<T extends object>(
  load: () => Answers<T>,
  dependencies: readonly unknown[],
  options?: Options,
): Load<T>;
export function useLoad<T>(
  load: () => Answer<T> | Answers<T>,
  dependencies: readonly unknown[],
  { onFocus = true }: Options = {},
): Load<T> {
  const [state, setState] = useState<State<T>>(() => nothingYet(dependencies));
  // While drawing, so that one child's data is never seen under another child's name.
  if (!sameItems(state.dependencies, dependencies)) setState(nothingYet(dependencies));

  const drawn = useRef({ load, state });
  useEffect(() => {
    drawn.current = { load, state };
  });
  const newest = useRef(0);
  /** How much was unanswered when the shown data was asked for. */
  const known = useRef(0);
  const focused = useRef(false);

  const ask = useCallback(async (asking?: Partial<State<T>>) => {
    const mine = ++newest.current;
    const { dependencies } = drawn.current.state;
    const before = unanswered;
    const change = (next: Partial<State<T>>) =>
      setState((now) => (now.dependencies === dependencies ? { ...now, ...next } : now));

    change({ error: null, ...asking });
    const answer = await answerOf(drawn.current.load);
    if (mine !== newest.current) return;
    if (answer.error === null) {
      known.current = before;
      change({ data: answer.data, refreshing: false });
    } else if (drawn.current.state.data === undefined) {
      change({ error: answer.error, refreshing: false });
    } else {
      change({ refreshing: false });
      if (!focused.current) return;
      const problem = loadErrorText(answer.error);
      if (asking?.refreshing) showToast(problem, 'error');
      else mentionProblem(problem);
    }
  }, []);

  const { dependencies: current } = state;
  useFocusEffect(
    useCallback(() => {
      focused.current = true;
      const look = () => {
        if (onFocus || drawn.current.state.data === undefined) ask();
      };
      look();
      let away = false;
      const changes = AppState.addEventListener('change', (state) => {
        if (state === 'active' && away) look();
        away = state !== 'active';
      });
      const closing = useLayersShown.subscribe(({ layers }, { layers: before }) => {
        if (layers.length < before.length && known.current !== unanswered) look();
      });
      return () => {
        focused.current = false;
        closing();
        changes.remove();
      };
      // eslint-disable-next-line react-hooks/exhaustive-deps -- changed dependencies ask anew
    }, [ask, current, onFocus]),
  );

  const { data, error, refreshing } = state;
  return {
    data,
    error,
    refreshing,
    refresh: useCallback(() => void ask({ refreshing: true }), [ask]),
    reload: useCallback(() => ask(), [ask]),
    update: useCallback((change) => {
      if (drawn.current.state.data === undefined) return;
      // An answer that is still on its way does not know of this change.
      newest.current++;
      setState((now) =>
        now.data === undefined ? now : { ...now, data: change(now.data), refreshing: false },
      );
    }, []),
  };
}
