/*
 * Holds a signed-in person behind a biometric prompt. The stored switch is read at mount and again
 * when `bioLockTracker` says that a change of the app's state calls for it. `locked` is derived
 * from the switch, the sign-in and `unlocked`, and its turning true starts the prompt. A prompt
 * that is not passed leaves the lock on, and `unlock` can then be called for another try.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';

import { languageKnown, t } from '@/i18n';
import { authenticateBiometric, bioLockTracker, isBiometricLockEnabled } from '@/session/appLock';

/** Locks a signed-in person's app at the start and when it was left. */
export function useAppLock(signedIn: boolean) {
  const [enabled, setEnabled] = useState<boolean>();
  const [unlocked, setUnlocked] = useState(false);
  const prompting = useRef(false);
  const locked = enabled === true && signedIn && !unlocked;

  useEffect(() => {
    void isBiometricLockEnabled().then(setEnabled);
    const changes = AppState.addEventListener('change', async (state) => {
      if (!bioLockTracker.onAppStateChange(state, Date.now())) return;
      const on = await isBiometricLockEnabled();
      setEnabled(on);
      if (on) setUnlocked(false);
    });
    return () => changes.remove();
  }, []);

  const unlock = useCallback(() => {
    // A ref and not state, so that a second call before the next render is already turned away.
    if (prompting.current) return;
    prompting.current = true;
    void languageKnown
      .then(() => authenticateBiometric(t('profil.verrouPrompt')))
      .then((passed) => {
        prompting.current = false;
        if (passed) setUnlocked(true);
      });
  }, []);

  useEffect(() => {
    if (locked) unlock();
  }, [locked, unlock]);

  /** Until the switch has been read, nothing may be shown. */
  return { known: enabled !== undefined, locked, unlock };
}
