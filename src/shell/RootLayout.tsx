import { Stack, useRouter } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  ActivityIndicator,
  AppState,
  BackHandler,
  Keyboard,
  Linking,
  StyleSheet,
  View,
} from 'react-native';

import { supabase } from '@/data/client';
import { errorText, isSessionOver } from '@/data/errors';
import { changePassword, markPasswordChanged } from '@/data/users';
import { showAlert } from '@/device/alert';
import { cameTooLate } from '@/device/camera';
import { LayoutDirection } from '@/device/direction';
import { followLanguage } from '@/device/locale';
import { showWhileOpen } from '@/device/notifications';
import { languageKnown } from '@/i18n';
import { useBioLockStore } from '@/session/appLock';
import { loadSession, refreshProfile, signOut, useAuth } from '@/session/useAuth';
import { useSideInset } from '@/theme/insets';
import { T } from '@/theme/tokens';
import {
  ByItself,
  ChangePasswordModal,
  notePress,
  PressShield,
  rootPresses,
  screenLayout,
  showToast,
  Toasts,
} from '@/ui';

import { AppUpdateGate } from './AppUpdateGate';
import { LockScreen } from './LockScreen';
import { MaintenanceScreen } from './MaintenanceScreen';
import { removeLeftPictures } from './pictures';
import { useNotificationTaps, usePushRegistration } from './push';
import { isRecoveryLink, takeRecoveryLink, useRecovery, useSignedInHome } from './recovery';
import { useAppLock } from './useAppLock';

showWhileOpen();
void removeLeftPictures();

const WATCHDOG_MS = 5000;

/** Restores the session. One that comes too late still finds its way into the store. */
function useSessionLoad() {
  useEffect(() => {
    const watchdog = setTimeout(() => useAuth.setState({ loading: false }), WATCHDOG_MS);
    void loadSession().then(() => clearTimeout(watchdog));

    // Timers stand still in the background, and a token may have run out there.
    const changes = AppState.addEventListener('change', async (state) => {
      if (state !== 'active' || !useAuth.getState().session) return;
      const answer = await supabase.auth.getSession().catch(() => null);
      if (!answer?.data.session || !useAuth.getState().session) return;
      useAuth.setState({ session: answer.data.session });
      await refreshProfile();
    });
    return () => changes.remove();
  }, []);
}

/**
 * Says why the sign-in is asked for again, when it was the backend that ended the session. Whoever is just
 * signing in by a link is asked for nothing.
 */
function useLostSession() {
  useEffect(
    () =>
      useAuth.subscribe(({ session, leaving }, before) => {
        const byLink = useRecovery.getState().stage === 'taking';
        if (before.session && !session && !leaving && !byLink)
          showToast(errorText('UNAUTHENTICATED'), 'error');
      }),
    [],
  );
}

function useLanguageKnown() {
  const [known, setKnown] = useState(false);
  useEffect(() => {
    const tell = () => setKnown(true);
    const watchdog = setTimeout(tell, WATCHDOG_MS);
    void languageKnown.then(tell).then(() => clearTimeout(watchdog));
  }, []);
  return known;
}

/** Takes the links of recovery mails. Who is signed in nowhere is led on by the guards of the routes. */
function useRecoveryLinks() {
  const router = useRouter();
  useEffect(() => {
    const take = async (url: string | null | undefined, startedApp: boolean) => {
      if (!url || !isRecoveryLink(url)) return;
      if (await takeRecoveryLink(url, startedApp)) router.push('/(screens)/reset-password');
    };
    void Linking.getInitialURL().then((url) => take(url, true));
    const links = Linking.addEventListener('url', ({ url }) => take(url, false));
    return () => links.remove();
  }, [router]);
}

/** Of a session that is over nothing can be changed: only a new sign-in leads on. */
async function chooseOwnPassword(password: string) {
  const answer = await changePassword(password);
  if (answer.error !== null && isSessionOver(answer.error)) await signOut();
  return answer;
}

/** Says why a form is gone in which a picture was being taken. */
function useLostPicture(ready: boolean) {
  const { t } = useTranslation();
  useEffect(() => {
    if (!ready) return;
    void cameTooLate().then((lost) => lost && showAlert('', t('common.pictureLost')));
  }, [ready, t]);
}

/** Whatever lies above the screens hides, and neither keyboard nor back button reaches them. */
function useCover(covered: boolean) {
  useLayoutEffect(() => {
    useBioLockStore.setState({ locked: covered });
    if (!covered) return;
    Keyboard.dismiss();
    const back = BackHandler.addEventListener('hardwareBackPress', () => true);
    return () => back.remove();
  }, [covered]);
}

export function RootLayout() {
  const { session, loading, leaving, profile, profileFresh, maintenance } = useAuth();
  const stage = useRecovery((recovery) => recovery.stage);
  const home = useSignedInHome();
  const signedIn = session !== null;
  const lock = useAppLock(signedIn);
  const spoken = useLanguageKnown();
  const side = useSideInset();
  const [updateRequired, setUpdateRequired] = useState(false);
  const [started, setStarted] = useState(false);

  useEffect(followLanguage, []);
  useLostSession();
  useSessionLoad();
  useRecoveryLinks();
  usePushRegistration();
  useCover(lock.locked || updateRequired || leaving);

  const waiting = loading || !spoken || !lock.known || (stage === 'taking' && !signedIn);
  // From then on the routes stay: a sign-in only covers them.
  if (!waiting && !started) setStarted(true);
  useNotificationTaps(signedIn && !waiting);
  useLostPicture(signedIn && !waiting && !lock.locked);

  if (signedIn && !waiting && maintenance.enabled) {
    return (
      <LayoutDirection>
        <StatusBar style="dark" />
        <MaintenanceScreen message={maintenance.message} />
      </LayoutDirection>
    );
  }
  return (
    <LayoutDirection>
      <StatusBar style="dark" />
      {started && (
        <View
          aria-hidden={lock.locked || updateRequired || leaving}
          // A phone tells touches, a browser pointers.
          onTouchStart={({ nativeEvent }) => notePress(nativeEvent.changedTouches[0]!)}
          onPointerDown={({ nativeEvent }) => notePress(nativeEvent)}
          {...rootPresses}
          style={[styles.routes, { paddingHorizontal: side }]}
        >
          <Stack screenLayout={screenLayout} screenOptions={{ headerShown: false }}>
            <Stack.Protected guard={!signedIn} redirectTo={home}>
              <Stack.Screen name="onboarding" />
              <Stack.Screen name="login" />
            </Stack.Protected>
            <Stack.Screen name="index" />
            <Stack.Protected guard={signedIn} redirectTo="/login">
              <Stack.Screen name="(tabs)" />
              <Stack.Screen name="(screens)" options={{ presentation: 'card' }} />
            </Stack.Protected>
          </Stack>
          <PressShield />
        </View>
      )}
      <Toasts />
      <ByItself
        // What somebody typed is not for the next person on this phone.
        key={profile?.id}
        layer="password"
        due={
          signedIn &&
          !waiting &&
          stage === 'none' &&
          profileFresh &&
          profile?.must_change_password === true
        }
      >
        {(visible) => (
          <ChangePasswordModal
            visible={visible}
            onChangePassword={chooseOwnPassword}
            onDone={() => {
              if (!profile) return;
              void markPasswordChanged(profile.id);
              useAuth.setState({ profile: { ...profile, must_change_password: false } });
            }}
          />
        )}
      </ByItself>
      {lock.locked && <LockScreen onUnlock={lock.unlock} />}
      {!waiting && <AppUpdateGate onRequired={setUpdateRequired} />}
      {(waiting || leaving) && (
        <View style={styles.waiting}>
          <ActivityIndicator size="large" color={T.green} />
        </View>
      )}
    </LayoutDirection>
  );
}

const styles = StyleSheet.create({
  routes: { flex: 1, backgroundColor: T.bg },
  waiting: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.card,
  },
});
