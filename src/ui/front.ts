import { createContext, useContext } from 'react';
import { create } from 'zustand';

/** How many layers lie around it: one that is opened from another covers that. */
type Shown = { depth: number };

type Layers = {
  /** In the order in which they came. */
  layers: readonly Shown[];
  /** When the last one came, on the clock of `performance`; 0 once one has gone since. */
  cameAt: number;
};

/** The layers over the screens. */
export const useLayersShown = create<Layers>(() => ({ layers: [], cameAt: 0 }));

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
