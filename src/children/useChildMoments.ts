import { useMomentCounts } from '@/moments/useMomentCounts';
import { useMomentsEnabled } from '@/moments/useMomentsEnabled';
import { useMomentStory } from '@/moments/useMomentStory';

/** What there is to watch of one child; nothing where the school has no Moments. */
export function useChildMoments(studentId: string) {
  const school = useMomentsEnabled();
  const { enabled, settings } = school;
  // Asked for beside the settings, not after them: what comes late pushes the page down.
  const { counts, counted, reload, markSeen } = useMomentCounts(
    [studentId],
    settings?.enabled !== false,
  );
  const { story, open, close } = useMomentStory();
  const { total = 0, unseen = 0 } = (enabled && counts[studentId]) || {};
  const known = settings !== null && (!enabled || counted);
  return { school, enabled, known, total, unseen, reload, markSeen, story, open, close };
}

export type ChildMoments = ReturnType<typeof useChildMoments>;
