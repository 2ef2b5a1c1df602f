/*
 * Fetches the update policy for a platform and passes on only values of the expected form. A
 * malformed version or a blank text becomes null on its own, while an error or an empty answer
 * fails the whole call.
 */
import { supabase } from './client';
import { failed, ok, type Result, wrap } from './result';

/** Three groups of one to four digits; any other text counts as no version. */
export const APP_VERSION_RE = /^\d{1,4}\.\d{1,4}\.\d{1,4}$/;

export type AppUpdatePolicy = {
  enabled: boolean;
  latest: string | null;
  min: string | null;
  store_url: string | null;
  apk_url: string | null;
  message_fr: string | null;
  message_ar: string | null;
};

/**
 * Blank text and other types become null; text that passes keeps its outer spaces.
 */
const text = (value: unknown) => (typeof value === 'string' && value.trim()) || null;
const version = (value: unknown) =>
  typeof value === 'string' && APP_VERSION_RE.test(value) ? value : null;

export async function fetchAppUpdatePolicy(platform: string): Promise<Result<AppUpdatePolicy>> {
  const { data, error } = await wrap(
    supabase.rpc('get_app_update_policy', { p_platform: platform }),
  );
  if (error !== null || !data) return failed(error ?? 'no data');
  // The fields are typed as unknown, so each has to go through a check below.
  const policy = data as Record<keyof AppUpdatePolicy, unknown>;
  return ok({
    enabled: policy.enabled === true,
    latest: version(policy.latest),
    min: version(policy.min),
    store_url: text(policy.store_url),
    apk_url: text(policy.apk_url),
    message_fr: text(policy.message_fr),
    message_ar: text(policy.message_ar),
  });
}
