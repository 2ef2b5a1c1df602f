const BARE = /^norvela:\/*$/;

/**
 * What the router is to open of a link. A recovery mail's link is taken by the root layout, and a bare
 * one, from the notification of an upload, only brings the app to the front.
 */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }) {
  const hasNoScreen = BARE.test(path) || /reset-password|type=recovery/.test(path);
  if (!hasNoScreen) return path;
  return initial ? '/' : null;
}
