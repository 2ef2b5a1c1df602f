import { useEffect, useState } from 'react';

import { storage } from '@/device/storage';

const KEY = 'onboarding_done';

/** Undefined until it has been read; a failed read counts as "not done". */
export function useOnboardingDone() {
  const [done, setDone] = useState<boolean>();
  useEffect(() => {
    storage.getItem(KEY).then(
      (value) => setDone(value === 'true'),
      () => setDone(false),
    );
  }, []);
  return done;
}

export const markOnboardingDone = () => storage.setItem(KEY, 'true');
