import { create } from 'zustand';

import * as biometrics from '@/device/biometrics';
import { secureStore } from '@/device/secureStore';

/** The lock screen covers the app: whatever would lie above it hides while this is set. */
export const useBioLockStore = create<{ locked: boolean }>(() => ({ locked: false }));

/** A move to the background so soon after a prompt or a system screen is not the user leaving. */
export const PROMPT_GRACE_MS = 1500;
export const SYSTEM_UI_MAX_AWAY_MS = 300_000;

/** Decides from the app's changes of state whether it must lock. Times are milliseconds since 1970. */
export function createBioLockTracker() {
  let promptActive = false;
  let lastPromptEnd = -Infinity;
  let pendingLock = false;
  let systemUiDepth = 0;
  let lastSystemUiEnd = -Infinity;
  let awaySince: number | null = null;

  return {
    promptStarted() {
      promptActive = true;
    },
    promptEnded(now: number) {
      promptActive = false;
      lastPromptEnd = now;
      pendingLock = false;
    },
    systemUiStarted() {
      systemUiDepth += 1;
    },
    systemUiEnded(now: number) {
      systemUiDepth = Math.max(0, systemUiDepth - 1);
      lastSystemUiEnd = now;
    },
    onAppStateChange(state: string, now: number): boolean {
      if (promptActive) return false;
      if (state === 'background') {
        if (now - lastPromptEnd <= PROMPT_GRACE_MS) return false;
        if (systemUiDepth > 0 || now - lastSystemUiEnd <= PROMPT_GRACE_MS) awaySince ??= now;
        else pendingLock = true;
        return false;
      }
      if (state !== 'active') return false;
      const mustLock =
        pendingLock || (awaySince !== null && now - awaySince > SYSTEM_UI_MAX_AWAY_MS);
      pendingLock = false;
      awaySince = null;
      return mustLock;
    },
  };
}

export const bioLockTracker = createBioLockTracker();

/** Opens a picker, the camera, a share sheet or a permission request: coming back does not lock. */
export async function withSystemUi<T>(open: () => Promise<T>): Promise<T> {
  bioLockTracker.systemUiStarted();
  try {
    return await open();
  } finally {
    bioLockTracker.systemUiEnded(Date.now());
  }
}

const SWITCH = 'biometric_lock_enabled';

export const isBiometricAvailable = () => biometrics.isEnrolled().catch(() => false);

export const isBiometricLockEnabled = () =>
  secureStore.getItem(SWITCH).then(
    (value) => value === 'true',
    () => false,
  );

export const setBiometricLockEnabled = (on: boolean) =>
  secureStore.setItem(SWITCH, String(on)).catch(() => {});

export async function authenticateBiometric(promptMessage: string): Promise<boolean> {
  bioLockTracker.promptStarted();
  try {
    return await biometrics.authenticate(promptMessage);
  } catch {
    return false;
  } finally {
    bioLockTracker.promptEnded(Date.now());
  }
}

export const biometricKind = () => biometrics.kind().catch(() => 'generic' as const);
