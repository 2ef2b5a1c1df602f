/*
 * Sorts a copy of the children by rank (unseen, seen, none), then by time.
 */
import type { MomentCounts } from '@/data/moments';

/** Whoever has something new comes first, the newest before the others. */
export function storyOrder<Child extends { id: string }>(
  children: readonly Child[],
  counts: MomentCounts,
): Child[] {
  const place = ({ id }: Child) => {
    const { unseen = 0, total = 0, latestAt, latestUnseenAt } = counts[id] ?? {};
    const rank = unseen > 0 ? 0 : total > 0 ? 1 : 2;
    // Unseen moments alone set the time in the first rank; a missing or unreadable time becomes 0
    // and sorts last in its rank.
    return { rank, time: Date.parse((unseen > 0 ? latestUnseenAt : latestAt) ?? '') || 0 };
  };
  return [...children].sort((a, b) => {
    const [first, second] = [place(a), place(b)];
    return first.rank - second.rank || second.time - first.time;
  });
}
