import { useState } from 'react';

import { useNow } from './useNow';

/**
 * The day that a page shows, or its month, or the Monday of its week. It stays while the clock moves
 * on, until the page follows the present:
 *
 *     const { shown, show, follow } = useShownDay(localDay);
 *     if (nothingTypedOrChosen) follow();
 */
export function useShownDay(read: () => string, first?: string) {
  const present = useNow(read);
  const [{ shown, last }, setState] = useState({ shown: first ?? present, last: present });
  return {
    shown,
    show: (day: string) => setState({ shown: day, last: present }),
    /** Called while drawing. Only a page that stood on the present moves with it. */
    follow() {
      if (last !== present) setState({ shown: shown === last ? present : shown, last: present });
    },
  };
}
