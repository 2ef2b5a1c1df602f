import { useMomentCounts } from '@/moments/useMomentCounts';
import { useMomentsEnabled } from '@/moments/useMomentsEnabled';
import { useMomentStory } from '@/moments/useMomentStory';

/** What there is to watch of a family's children; nothing where the school has no Moments. */
export function useChildrenMoments(children: readonly { id: string }[]) {
  const { enabled } = useMomentsEnabled();
  const counts = useMomentCounts(
    children.map(({ id }) => id),
    enabled,
  );
  return { ...counts, ...useMomentStory() };
}

export type ChildrenMoments = ReturnType<typeof useChildrenMoments>;
