import { createContext, useContext } from 'react';
import { create } from 'zustand';

/** How many layers lie around it: one that is opened from another covers that. */
type Shown = { depth: number };

/** The layers over the screens, in the order in which they came. */
export const useLayersShown = create<{ layers: readonly Shown[] }>(() => ({ layers: [] }));

/** The layer in which something is drawn; null on the screens themselves. */
export const Place = createContext<Shown | null>(null);

export const useDepth = () => useContext(Place)?.depth ?? 0;

/** Whether nothing covers what is drawn here. */
export function useInFront() {
  const here = useContext(Place);
  return useLayersShown(
    ({ layers }) =>
      here ===
      layers.reduce<Shown | null>(
        (front, one) => (one.depth < (front?.depth ?? 0) ? front : one),
        null,
      ),
  );
}
