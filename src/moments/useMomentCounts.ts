import { useCallback } from 'react';

import { fetchMomentCounts, type MomentCounts } from '@/data/moments';
import { ok } from '@/data/result';
import { useLoad } from '@/ui';

const NONE: MomentCounts = {};

/** What there is to watch of some children, or of all that the person sees. */
export function useMomentCounts(studentIds: readonly string[] | 'all', enabled: boolean) {
  const wanted = enabled ? String(studentIds) : '';
  const { data, reload, update } = useLoad<MomentCounts>(
    async () => (wanted ? fetchMomentCounts(wanted === 'all' ? [] : wanted.split(',')) : ok(NONE)),
    [wanted],
  );

  /** One less to watch, before the backend is asked again. */
  const markSeen = useCallback(
    (studentId: string) =>
      update((now) => {
        const count = now[studentId];
        if (!count) return now;
        return { ...now, [studentId]: { ...count, unseen: Math.max(0, count.unseen - 1) } };
      }),
    [update],
  );

  return { counts: data ?? NONE, counted: data !== undefined, reload, markSeen };
}
