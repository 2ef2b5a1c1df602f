import { useMomentCounts } from '@/moments/useMomentCounts';
import { useMomentsEnabled } from '@/moments/useMomentsEnabled';
import { useMomentStory } from '@/moments/useMomentStory';

/** What there is to watch of one child; nothing where the school has no Moments. */
export function useChildMoments(studentId: string) {
  const school = useMomentsEnabled();
  const { enabled } = school;
  const { counts, reload, markSeen } = useMomentCounts([studentId], enabled);
  const { story, open, close } = useMomentStory();
  const { total = 0, unseen = 0 } = counts[studentId] ?? {};
  return { school, enabled, total, unseen, reload, markSeen, story, open, close };
}

export type ChildMoments = ReturnType<typeof useChildMoments>;
