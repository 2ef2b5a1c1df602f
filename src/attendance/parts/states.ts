import { T } from '@/theme/tokens';

import type { ChildState } from '../classDay';

/** How the counters and the rows show each state. */
export const STATES = {
  arrived: {
    counter: 'pointage.arrives',
    badge: 'pointage.arrive',
    color: T.green,
    badgeColor: T.green,
  },
  expected: {
    counter: 'pointage.attendus',
    badge: 'pointage.attendus',
    color: T.orange,
    badgeColor: T.orange,
  },
  left: { counter: 'pointage.partis', badge: 'pointage.partis', color: T.blue, badgeColor: T.g },
  absent: {
    counter: 'pointage.absents',
    badge: 'pointage.absents',
    color: T.red,
    badgeColor: T.red,
  },
} as const satisfies Record<ChildState, object>;
