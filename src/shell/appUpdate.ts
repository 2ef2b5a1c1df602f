/*
 * Decides from the installed version and the backend's policy whether an update is required,
 * advised or neither, and picks the link for it. The clock and the snooze are handed in and
 * nothing is stored here, so the caller has to keep the snooze.
 */
import { APP_VERSION_RE, type AppUpdatePolicy } from '@/data/appUpdate';
import { appVersion } from '@/device/appInfo';

export type Snooze = { version: string; until: number };

export type Decision =
  { kind: 'none' } | { kind: 'advised'; latest: string } | { kind: 'required'; latest: string };

/**
 * One day: 24 × 60 × 60 × 1000 milliseconds.
 */
export const SNOOZE_MS = 86_400_000;

export const installedAppVersion = () => (APP_VERSION_RE.test(appVersion) ? appVersion : null);

/** Below 0 when the first is older; null when one of them is no version. */
export function compareVersions(first: string, second: string): number | null {
  if (!APP_VERSION_RE.test(first) || !APP_VERSION_RE.test(second)) return null;
  const others = second.split('.').map(Number);
  // Compared as numbers, the first difference deciding: 1.10.0 against 1.9.9 gives 0, 1, -9, so
  // the answer is 1.
  const differences = first.split('.').map((part, index) => Number(part) - others[index]!);
  return differences.find((difference) => difference !== 0) ?? 0;
}

/**
 * What cannot be compared counts as not older, so a malformed version never asks for an update.
 */
const isOlder = (version: string, than: string | null) =>
  than !== null && (compareVersions(version, than) ?? 0) < 0;

export function decideUpdate(
  installed: string | null,
  policy: AppUpdatePolicy | null,
  snooze: Snooze | null,
  now: number,
): Decision {
  if (!policy?.enabled || installed === null) return { kind: 'none' };
  const { latest, min } = policy;
  // Comes before the snooze, which therefore cannot silence a required update. min is not null
  // here, or isOlder had said no.
  if (isOlder(installed, min)) return { kind: 'required', latest: (latest ?? min)! };
  if (latest === null || !isOlder(installed, latest)) return { kind: 'none' };
  if (snooze?.version === latest && snooze.until > now) return { kind: 'none' };
  return { kind: 'advised', latest };
}

const secure = (url: string | null) => (url && /^https:\/\/[^/\s]/i.test(url) ? url : null);

/** An app that came from the store is renewed there. */
export function pickUpdateUrl(
  isPlayBuild: boolean,
  { store_url, apk_url }: Pick<AppUpdatePolicy, 'store_url' | 'apk_url'>,
): string | null {
  const [store, apk] = [secure(store_url), secure(apk_url)];
  return isPlayBuild ? (store ?? apk) : (apk ?? store);
}
