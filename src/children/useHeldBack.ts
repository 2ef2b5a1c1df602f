import { useEffect, useState } from 'react';

import type { Load } from '@/ui';

const LONGEST_MS = 1000;

/** First shows what is loaded when what is drawn above it is known too, but at most a second later. */
export function useHeldBack<T>(load: Load<T>, known: boolean): Load<T> {
  const [shown, setShown] = useState(false);
  const arrived = load.data !== undefined;
  if (arrived && known && !shown) setShown(true);
  useEffect(() => {
    if (!arrived) return;
    const timer = setTimeout(() => setShown(true), LONGEST_MS);
    return () => clearTimeout(timer);
  }, [arrived]);
  return shown ? load : { ...load, data: undefined };
}
