import { fetchMomentSettings } from '@/data/moments';
import { useLoad } from '@/ui';

/** Whether the school uses Moments; not while that is unknown. */
export function useMomentsEnabled() {
  // Without a network it asks again when the screen is next looked at.
  const { data: settings = null, reload } = useLoad(fetchMomentSettings, [], { onFocus: false });
  return { enabled: settings?.enabled === true, settings, reload };
}
