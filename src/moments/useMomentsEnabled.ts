import { useEffect, useState } from 'react';

import { fetchMomentSettings, type MomentSettings } from '@/data/moments';

/** Whether the school uses Moments; not while that is unknown. */
export function useMomentsEnabled() {
  const [settings, setSettings] = useState<MomentSettings | null>(null);
  useEffect(() => {
    let shown = true;
    fetchMomentSettings().then(({ data }) => {
      if (shown && data) setSettings(data);
    });
    return () => {
      shown = false;
    };
  }, []);
  return { enabled: settings?.enabled === true, settings };
}
