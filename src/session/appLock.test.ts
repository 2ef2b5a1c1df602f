/*
 * Feeds lock trackers invented clock times and checks what the return to 'active' answers. The two
 * tables build a fresh tracker per row, so no row inherits state from another. The last test goes
 * through withSystemUi and the shared bioLockTracker instead, so its times must follow the real
 * clock.
 */
import { createBioLockTracker, withSystemUi, bioLockTracker } from './appLock';

const MINUTE = 60_000;

test.each([
  ['leaving for the home screen', () => {}, 2000, true],
  ['a picker for two minutes', 'systemUi', 2 * MINUTE, false],
  ['a picker for exactly five minutes', 'systemUi', 5 * MINUTE, false],
  ['a picker for a millisecond longer', 'systemUi', 5 * MINUTE + 1, true],
])('%s', (_name, way, away, locks) => {
  const tracker = createBioLockTracker();
  if (way === 'systemUi') tracker.systemUiStarted();
  tracker.onAppStateChange('background', 10_000);
  // Passing through 'inactive' must neither lock nor clear what 'background' noted; 'active'
  // settles it.
  tracker.onAppStateChange('inactive', 10_001);
  expect(tracker.onAppStateChange('active', 10_000 + away)).toBe(locks);
});

test.each([
  ['prompt', 1500, false],
  ['prompt', 1501, true],
  ['picker', 1500, false],
  ['picker', 1501, true],
])('going to the background after a %s ended %i ms ago', (kind, since, locks) => {
  const tracker = createBioLockTracker();
  if (kind === 'prompt') {
    tracker.promptStarted();
    tracker.promptEnded(10_000);
  } else {
    tracker.systemUiStarted();
    tracker.systemUiEnded(10_000);
  }
  // At 1500 ms the grace still holds; for the picker awaySince becomes 11,500, and 8,500 ms away
  // is too short to lock. At 1501 pendingLock is set.
  tracker.onAppStateChange('background', 10_000 + since);
  expect(tracker.onAppStateChange('active', 20_000)).toBe(locks);
});

test('a failing system screen still counts as closed', async () => {
  await expect(withSystemUi(() => Promise.reject(new Error('cancelled')))).rejects.toThrow();
  // Ten seconds outlast the grace, so a depth left at 1 would be the one thing to prevent the
  // lock.
  const later = Date.now() + 10_000;
  bioLockTracker.onAppStateChange('background', later);
  expect(bioLockTracker.onAppStateChange('active', later + 1)).toBe(true);
});
