import { useCallback, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { localDay, localTime } from '@/data/day';
import { errorText, isOffline } from '@/data/errors';
import { endNap, fetchNapStatus, startNap } from '@/data/journal';
import { ok, type Result } from '@/data/result';
import type { Student } from '@/data/students';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { showToast, useLoad } from '@/ui';

import { type Nap, withNap } from './napBoard';

const DOUBLE_TAP_MS = 400;

type Change = { child: Student; nap: Nap };

/** The naps of a class, and how they start and end. Without a class there are none. */
export function useNaps(classId: string | undefined, day: string) {
  const { t } = useTranslation();
  const load = useLoad<readonly Nap[]>(
    async () => (classId ? fetchNapStatus(getSchoolId(), day, classId) : ok([])),
    [classId, day],
  );
  const { update, reload } = load;
  const [writing, setWriting] = useState<readonly Nap[]>([]);
  const pressedAt = useRef(0);

  /** Shows the changes at once and takes back those that the backend refuses. */
  const write = useCallback(
    async (changes: readonly Change[], send: (nap: Nap) => Promise<Result<Nap>>) => {
      if (changes.length === 0) return;
      // A row that moves leaves its place to another child's button, which a second tap would hit.
      const now = Date.now();
      if (now - pressedAt.current < DOUBLE_TAP_MS) return;
      pressedAt.current = now;

      const naps = changes.map(({ nap }) => nap);
      setWriting((others) => [...others, ...naps]);
      const answers = await Promise.all(naps.map(send));
      setWriting((all) => all.filter((nap) => !naps.includes(nap)));
      update((all) => answers.reduce((now, { data }) => (data ? withNap(now, data) : now), all));

      const errors = answers.flatMap(({ error }) => error ?? []);
      if (errors.length === 0) showToast(t('journal.enregistre'));
      else {
        const [{ child }] = changes as [Change];
        const what =
          changes.length === 1
            ? `${child.first_name} ${child.last_name}`
            : t('journal.siestesEnEchec', {
                ok: changes.length - errors.length,
                ko: errors.length,
              });
        showToast(`${what}\n${errorText(errors[0]!)}`, 'error');
      }
      // Without a connection it would only cover this message with its own.
      if (!errors.some(isOffline)) reload();
    },
    [t, update, reload],
  );

  return {
    load,
    shown: useMemo(() => load.data && writing.reduce(withNap, load.data), [load.data, writing]),
    writing: useMemo(() => new Set(writing.map(({ student_id }) => student_id)), [writing]),
    start: useCallback(
      (children: readonly Student[]) => {
        const now = new Date();
        const time = localTime(now);
        const starting = children.map((child) => ({
          child,
          nap: {
            id: child.id,
            student_id: child.id,
            nap_start: time,
            nap_end: null,
            nap_quality: null,
          },
        }));
        write(starting, ({ student_id }) =>
          startNap(getSchoolId(), student_id, localDay(now), time, getUserId()),
        );
      },
      [write],
    ),
    end: useCallback(
      (places: readonly Change[], quality: string) => {
        const time = localTime();
        const ending = places.map(({ child, nap }) => ({
          child,
          nap: { ...nap, nap_end: time, nap_quality: quality },
        }));
        write(ending, ({ id }) => endNap(id, time, quality));
      },
      [write],
    ),
  };
}
