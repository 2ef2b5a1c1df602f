import { useMomentCounts } from '@/moments/useMomentCounts';
import { useMomentsEnabled } from '@/moments/useMomentsEnabled';
import { useMomentStory } from '@/moments/useMomentStory';

/** What there is to watch of a family's children; nothing where the school has no Moments. */
export function useChildrenMoments() {
  const school = useMomentsEnabled();
  // Asked for beside the settings, not after them.
  const { counts, ...rest } = useMomentCounts('all', school.settings?.enabled !== false);
  return { ...rest, school, counts: school.enabled ? counts : {}, ...useMomentStory() };
}

export type ChildrenMoments = ReturnType<typeof useChildrenMoments>;
