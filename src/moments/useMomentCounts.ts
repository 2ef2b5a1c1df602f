import { useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';

import { fetchMomentCounts, type MomentCounts } from '@/data/moments';

const NONE: MomentCounts = {};

/**
 * What there is to watch of some children, or of all that the person sees, asked for each time that
 * the screen is looked at.
 */
export function useMomentCounts(studentIds: readonly string[] | 'all', enabled: boolean) {
  const [counts, setCounts] = useState(NONE);
  const newest = useRef(0);
  const wanted = enabled ? String(studentIds) : '';

  const reload = useCallback(async () => {
    if (!wanted) return;
    const mine = ++newest.current;
    const { data } = await fetchMomentCounts(wanted === 'all' ? [] : wanted.split(','));
    if (data && mine === newest.current) setCounts(data);
  }, [wanted]);
  useFocusEffect(
    useCallback(() => {
      reload();
    }, [reload]),
  );

  /** One less to watch, before the backend is asked again. */
  const markSeen = useCallback((studentId: string) => {
    setCounts((now) => {
      const count = now[studentId];
      if (!count) return now;
      return { ...now, [studentId]: { ...count, unseen: Math.max(0, count.unseen - 1) } };
    });
  }, []);

  return { counts: wanted ? counts : NONE, reload, markSeen };
}
