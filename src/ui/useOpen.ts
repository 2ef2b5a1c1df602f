import { type Href, useRouter } from 'expo-router';
import { useCallback } from 'react';

import { shieldFinger, skipSecondTap } from './PressShield';

/** Opens a screen above this one: once, also when pressed twice. */
export function useOpen() {
  const { push } = useRouter();
  return useCallback(
    (href: Href) => {
      skipSecondTap();
      shieldFinger();
      push(href);
    },
    [push],
  );
}
