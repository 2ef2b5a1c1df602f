import { useRef, useState } from 'react';

import { mentionSuccess, showToast } from './Toast';
import {
  type ActionOptions,
  type Answer,
  type Ending,
  inToast,
  useOneAction,
} from './useOneAction';

type RowEnding<T> = Omit<Ending<T>, 'stores' | 'unchanged'> & {
  /** After a success, when no other row waits any more and no refusal is told. */
  last?: () => void;
};

/**
 * The actions of a list: a press on another row waits for its turn. Of one row only one runs or waits.
 *
 *     const { doing, run } = useRowActions({ reload });
 *     run(meal.id, 'cancel', () => cancelMeal(meal.id), { success: t('…') });
 *     <Button disabled={doing.has(meal.id)} loading={doing.get(meal.id) === 'cancel'} />
 */
export function useRowActions({ tell = inToast, ...options }: ActionOptions = {}) {
  /** What runs or waits, by row. */
  const [doing, setDoing] = useState<ReadonlyMap<string, string>>(new Map());
  // Two presses can come before the buttons are drawn anew.
  const taken = useRef(new Set<string>());
  const turn = useRef(Promise.resolve());
  // Whose refusal is told: it stays in sight while other rows have their turn.
  const refused = useRef<string | null>(null);
  const one = useOneAction({
    ...options,
    tell: (problem, row) => {
      if (problem === null && refused.current !== row) return;
      refused.current = problem && row;
      tell(problem, row);
    },
  });

  function run<T>(
    row: string,
    action: string,
    act: () => Promise<Answer<T>>,
    { success, done, last }: RowEnding<T> = {},
  ) {
    if (taken.current.has(row)) return;
    taken.current.add(row);
    setDoing((now) => new Map(now).set(row, action));
    const finish = (data: T) => {
      done?.(data);
      if (taken.current.size === 1 && refused.current === null) last?.();
      if (success) (refused.current === null ? showToast : mentionSuccess)(success);
    };
    const next = () => one.run(row, act, { done: finish });
    turn.current = turn.current.then(next, next).finally(() => {
      taken.current.delete(row);
      setDoing((now) => new Map([...now].filter(([other]) => other !== row)));
    });
  }
  return {
    doing,
    run,
    /** For a sheet that closes: opened anew, it tells of no refusal. */
    forget() {
      refused.current = null;
    },
  };
}
