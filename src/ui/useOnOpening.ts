import { useState } from 'react';

/** For a sheet that stays in place while it is closed: sets back, each time it opens, what was typed the last time. */
export function useOnOpening(visible: boolean, reset: () => void) {
  const [shown, setShown] = useState(visible);
  if (shown === visible) return;
  setShown(visible);
  if (visible) reset();
}
