/*
 * Loads the naps of a class for a day and offers `start` and `end` for one or several children.
 * Both build, for each child, an `apply` that puts a nap into the list and a `send` that calls the
 * backend, and pass them to the shared `write`.
 */
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';

import { localDay, localTime } from '@/data/day';
import { endNap, fetchNapStatus, startNap } from '@/data/journal';
import { ok } from '@/data/result';
import type { Student } from '@/data/students';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { type Load, shieldFinger, useChildWrites, useLoad } from '@/ui';

import { type Nap, withNap } from './napBoard';

/** The naps of a class, and how they start and end. Without a class there are none. */
export function useNaps(classId: string | undefined, day: string, children: Load<unknown>) {
  const { t } = useTranslation();
  const load = useLoad<readonly Nap[]>(
    async () => (classId ? fetchNapStatus(getSchoolId(), day, classId) : ok([])),
    [classId, day],
  );
  const { shown, writing, write } = useChildWrites<readonly Nap[], Nap>(load, children);

  return {
    load,
    shown,
    writing,
    start: useCallback(
      (children: readonly Student[]) => {
        // The button now does the opposite.
        shieldFinger();
        // The day and the time come from the same instant, so a press around midnight cannot pair
        // one day with the hour of the other.
        const now = new Date();
        const time = localTime(now);
        const starts = children.map((child) => {
          // A provisional nap that borrows the child's id. The id sent to the backend is another
          // one, given to `send`.
          const nap = {
            id: child.id,
            student_id: child.id,
            nap_start: time,
            nap_end: null,
            nap_quality: null,
          };
          return {
            child,
            // Without a `row` the provisional nap goes in; a row that is passed takes its place.
            apply: (naps: readonly Nap[], row: Nap = nap) => withNap(naps, row),
            send: (id: string) =>
              startNap(getSchoolId(), child.id, localDay(now), time, getUserId(), id),
          };
        });
        void write('start', starts, t('journal.enregistre'));
      },
      [t, write],
    ),
    end: useCallback(
      (places: readonly { child: Student; nap: Nap }[], quality: string) => {
        shieldFinger();
        const time = localTime();
        const ends = places.map(({ child, nap }) => ({
          child,
          // The default is a copy of the nap with its end and quality filled in, so the original
          // object is not changed.
          apply: (
            naps: readonly Nap[],
            row: Nap = { ...nap, nap_end: time, nap_quality: quality },
          ) => withNap(naps, row),
          // The nap is found by its own id, so `nap` must be the stored one and not the
          // provisional one made in `start`.
          send: () => endNap(nap.id, time, quality),
        }));
        void write('end', ends, t('journal.enregistre'));
      },
      [t, write],
    ),
  };
}
