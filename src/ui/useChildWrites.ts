import { useCallback, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { localDay } from '@/data/day';
import { errorText } from '@/data/errors';
import { keepIds } from '@/data/keepIds';
import type { Result } from '@/data/result';
import { nameOf } from '@/i18n/names';

import { showToast } from './Toast';
import type { Load } from './useLoad';

type ChildWrite<Day, Row = unknown> = {
  child: { id: string; first_name: string; last_name: string };
  /** What it changes in the day: at first without the row that the backend answers. */
  apply: (day: Day, row?: Row) => Day;
  /** The id is that of a new row: the same at each try, until one succeeded. */
  send: (id: string) => Promise<Result<Row>>;
};

/** Shows what is written for children at once, and takes back what the backend refuses. */
export function useChildWrites<Day, Row = unknown>(
  { data, update, reload }: Load<Day>,
  /** Read again too: a child who has changed group since would stay in its former one. */
  { reload: reloadChildren }: Pick<Load<unknown>, 'reload'>,
) {
  const { t } = useTranslation();
  const [running, setRunning] = useState<readonly ChildWrite<Day, Row>[]>([]);
  // Two presses can come before the row is drawn anew.
  const busy = useRef(new Set<string>());
  const [ids] = useState(keepIds);

  const write = useCallback(
    async (
      /** Names the press, as in `run` of `useOneAction`. */
      action: string,
      asked: readonly ChildWrite<Day, Row>[],
      message: string,
      /** What is told in its place, when the answers show that somebody has to act. */
      warning: () => string | null = () => null,
    ) => {
      const writes = asked.filter(({ child }) => !busy.current.has(child.id));
      if (writes.length === 0) return;
      for (const { child } of writes) busy.current.add(child.id);
      setRunning((all) => [...all, ...writes]);

      const answers = await Promise.all(
        writes.map(({ child, send }) =>
          ids.send(`${localDay()} ${action} ${child.id}`, (idOf) => send(idOf())),
        ),
      );
      for (const { child } of writes) busy.current.delete(child.id);
      setRunning((all) => all.filter((one) => !writes.includes(one)));
      update((day) =>
        answers.reduce(
          (now, answer, index) =>
            answer.error === null ? writes[index]!.apply(now, answer.data) : now,
          day,
        ),
      );

      const errors = answers.flatMap(({ error }) => error ?? []);
      if (errors.length === 0) {
        const problem = warning();
        showToast(problem ?? message, problem === null ? 'success' : 'error');
      } else {
        // By now the next child may be at hand.
        const [ok, ko] = [writes.length - errors.length, errors.length];
        const what =
          writes.length === 1
            ? nameOf(writes[0]!.child)
            : t('journal.plusieursEnEchec', { ok, ko });
        showToast(`${what}\n${errorText(errors[0]!)}`, 'error');
      }
      // Also after a refusal: mostly a colleague was faster.
      reload();
      reloadChildren();
    },
    [t, ids, update, reload, reloadChildren],
  );

  return {
    write,
    shown: useMemo(
      () => data && running.reduce<Day>((day, { apply }) => apply(day), data),
      [data, running],
    ),
    /** The children for whom an answer is awaited. */
    writing: useMemo(() => new Set(running.map(({ child }) => child.id)), [running]),
  };
}
