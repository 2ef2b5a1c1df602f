import type { Href } from 'expo-router';
import type { SharedValue } from 'react-native-reanimated';

import type { ChildDetail, childStatusLine } from '../childFacts';
import type { HealthRecord } from '../health';
import type { ChildMoments } from '../useChildMoments';

/** What both headers of the profile show and lead to. */
export type HeaderProps = {
  child: ChildDetail;
  health: HealthRecord | null;
  status: ReturnType<typeof childStatusLine>;
  /** How far the page is scrolled. */
  offset: SharedValue<number>;
  moments: ChildMoments;
  onOpen: (href: Href) => void;
  onHealth: () => void;
  onChanged: () => void;
};
