import { useCallback, useRef, useState } from 'react';

import { fetchMoments, type Moment } from '@/data/moments';

import { groupByDay } from './momentTimes';

export type MomentStory = {
  studentId: string;
  /** The oldest first. */
  items: Moment[];
  mode: 'unseen' | 'browse';
};

const LONGEST = 200;

/** What a child's ring plays: all that is new, else the newest day. The newest come first. */
export function storyOf(studentId: string, moments: readonly Moment[]): MomentStory | null {
  const unseen = moments.filter(({ seen }) => !seen);
  const [newestDay] = groupByDay(moments);
  if (unseen.length > 0) return { studentId, items: unseen.reverse(), mode: 'unseen' };
  return newestDay ? { studentId, items: newestDay.items.reverse(), mode: 'browse' } : null;
}

export function useMomentStory() {
  const [story, setStory] = useState<MomentStory | null>(null);
  const [loadingId, setLoadingId] = useState<string | null>(null);
  const newest = useRef(0);

  /** Answers false when there is nothing to play. */
  const open = useCallback(async (studentId: string) => {
    const mine = ++newest.current;
    setLoadingId(studentId);
    const { data } = await fetchMoments(studentId, undefined, LONGEST);
    if (mine !== newest.current) return false;
    setLoadingId(null);
    const found = storyOf(studentId, data ?? []);
    if (found) setStory(found);
    return found !== null;
  }, []);
  const close = useCallback(() => setStory(null), []);

  return { story, open, close, loadingId };
}
