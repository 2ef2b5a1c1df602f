/*
 * Starts the app's root layout on a small set of simple routes and checks where a person ends up:
 * behind the lock, on the home, the login or the reset screen. start plays the beginning of a run:
 * it writes the stored session and profile, lets the auth client report the same session, resets
 * both stores and renders the router. Whatever the start itself depends on, such as the lock
 * setting or the link, has to be mocked before it is called. Device access and the network are
 * faked, while navigation and stores are the app's own.
 */
import { AuthRetryableFetchError, AuthSessionMissingError } from '@supabase/supabase-js';
import { act, cleanup, fireEvent, waitFor } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { AppState, Linking, Text } from 'react-native';

import { supabase } from '@/data/client';
import * as biometrics from '@/device/biometrics';
import { secureStore } from '@/device/secureStore';
import { storage } from '@/device/storage';
import * as root from '@/routes/_layout';
import { signOut, useAuth } from '@/session/useAuth';
import { showToast } from '@/ui';

import { Index } from './Index';
import { useRecovery } from './recovery';
import { ScreensLayout } from './ScreensLayout';

jest.mock('@/device/biometrics', () => ({ authenticate: jest.fn() }));
jest.mock('@/device/notifications', () => jest.requireActual('@/device/notifications.web'));
jest.mock('@/device/secureStore', () => ({ secureStore: { getItem: jest.fn() } }));

/**
 * Makes a screen that draws only its name, so a test can tell by the text which route is open.
 */
const page = (name: string) =>
  function Page() {
    return <Text>{name}</Text>;
  };
/**
 * The keys are route files as expo-router names them. Groups in brackets do not show in the path,
 * so '(tabs)/index' is opened at '/'. The notifications route throws on purpose, to bring up the
 * error view.
 */
const routes = {
  _layout: root,
  index: Index,
  login: page('login'),
  onboarding: page('onboarding'),
  '(tabs)/_layout': () => <Stack />,
  '(tabs)/index': page('home'),
  '(screens)/_layout': ScreensLayout,
  '(screens)/sieste': page('naps'),
  '(screens)/reset-password': page('reset password'),
  '(screens)/notifications'() {
    throw new Error('odd data');
  },
};

/**
 * Has the three dotted parts of a JWT, but only the middle one means anything: for 'anna' it is
 * the base64 of {"sub":"anna"}. That is enough for code that reads the payload without verifying
 * the signature.
 */
const tokenFor = (sub: string) => `x.${btoa(JSON.stringify({ sub }))}.x`;
/**
 * expires_at counts seconds, so 4e9 lies in the year 2096 and the session does not expire during a
 * test.
 */
const sessionFor = (id: string) => ({
  access_token: tokenFor(id),
  refresh_token: 'r',
  expires_at: 4e9,
  user: { id },
});

/** Starts the app for the person who was signed in last, if any. */
async function start(signedIn?: string) {
  // Some tests start more than once, and the tree of the earlier start has to be gone first.
  await cleanup();
  const session = signedIn ? sessionFor(signedIn) : null;
  // With nobody signed in this stores the text 'null', and the cached profile below has no
  // auth_id, because JSON.stringify leaves out undefined.
  await storage.setItem('auth_session', JSON.stringify(session));
  await storage.setItem(
    'cached_profile',
    JSON.stringify({ auth_id: signedIn, role_name: 'parent' }),
  );
  jest
    .spyOn(supabase.auth, 'getSession')
    .mockResolvedValue({ data: { session }, error: null } as never);
  // The stores live in their modules and outlast the unmounted tree, so a second start would
  // otherwise begin with the state of the first.
  useAuth.setState({ session: null, profile: null, loading: true });
  useRecovery.setState({ stage: 'none' });
  await renderRouter(routes);
  // An empty act lets promises that are still pending settle before the test looks at the screen.
  await act(async () => {});
}

// The common ground of the tests: onboarding done, no link used yet, no lock and no network.
// Without the first, a start with nobody signed in would lead to the slides and not to the login.
beforeEach(async () => {
  await storage.setItem('onboarding_done', 'true');
  await storage.removeItem('opened_links');
  jest.mocked(secureStore.getItem).mockResolvedValue(null);
  global.fetch = () => Promise.reject(new TypeError('Network request failed'));
});

test('a locked app opens for its owner only, and locks again when it was left', async () => {
  jest.mocked(secureStore.getItem).mockResolvedValue('true');
  // The refusal answers the attempt made at the start, so the lock screen stays; the approval
  // answers the press on the unlock button.
  jest.mocked(biometrics.authenticate).mockResolvedValueOnce(false).mockResolvedValue(true);
  // Has to be in place before the start, as it records the listeners that are called by hand
  // below.
  const changes = jest.spyOn(AppState, 'addEventListener');
  await start('anna');
  expect(screen.getByText('Norvela verrouillé')).toBeTruthy();
  expect(screen.queryByText('home')).toBeNull();

  await fireEvent.press(screen.getByText('Déverrouiller'));
  expect(screen.getByText('home')).toBeTruthy();
  expect(screen.queryByText('Norvela verrouillé')).toBeNull();

  jest.mocked(biometrics.authenticate).mockResolvedValue(false);
  // The argument is worked out while the spy still passes through to the actual clock; from then
  // on the time stands still ten seconds ahead.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 10_000);
  for (const state of ['background', 'active'] as const) {
    await act(async () => changes.mock.calls.forEach(([, listener]) => listener(state)));
  }
  expect(screen.getByText('Norvela verrouillé')).toBeTruthy();
});

test('a screen that is not for the person gives way to the tabs below it', async () => {
  await start('parent');
  await act(async () => router.push('/(screens)/sieste'));
  expect(screen).toHavePathname('/');
  expect(screen.getByText('home')).toBeTruthy();
  // The refused screen must not stay in the history either, or going back would open it again.
  expect(router.canGoBack()).toBe(false);
});

test('from a screen that cannot be drawn one goes back', async () => {
  // React logs errors thrown while rendering, and this one is expected.
  jest.spyOn(console, 'error').mockReturnValue();
  await start('parent');
  await act(async () => router.push('/(screens)/notifications'));
  expect(screen.getByText('Réessayer')).toBeTruthy();
  await fireEvent.press(screen.getByLabelText('Retour'));
  expect(screen).toHavePathname('/');
  expect(screen.getByText('home')).toBeTruthy();
});

test('whose session was ended by another password is led to the login and told so', async () => {
  await start('anna');
  jest
    .spyOn(supabase.auth, 'updateUser')
    .mockResolvedValue({ data: { user: null }, error: new AuthSessionMissingError() });
  // A fresh profile with this flag brings up the form for a new password, which is filled in
  // below.
  await act(async () =>
    useAuth.setState({ profile: { must_change_password: true } as never, profileFresh: true }),
  );
  await fireEvent.changeText(screen.getByPlaceholderText('Nouveau mot de passe'), 'Abcdefg1');
  await fireEvent.changeText(screen.getByPlaceholderText('Confirmer le mot de passe'), 'Abcdefg1');
  await fireEvent.press(screen.getByText('Confirmer'));
  await waitFor(() => expect(screen).toHavePathname('/login'));
  await screen.findByText('Session expirée, reconnectez-vous');
  expect(screen.queryByText('Confirmer')).toBeNull();
});

test('whose session the backend refuses to renew is told so, and who signs out is not', async () => {
  const told = () => screen.queryByText('Session expirée, reconnectez-vous');
  await start('anna');
  await act(async () => showToast('Enregistré ✓'));
  await act(async () => void (await signOut()));
  expect(screen).toHavePathname('/login');
  expect(told()).toBeNull();

  await start('anna');
  // Emptying the store without calling signOut is how the test plays a session that ended against
  // the person's will.
  await act(async () => useAuth.setState({ session: null, profile: null }));
  expect(screen).toHavePathname('/login');
  expect(told()).toBeTruthy();
});

/**
 * The tokens follow the #, and the access token carries its owner in sub, so a link can be told
 * apart from the person who is signed in.
 */
const link = (id: string) =>
  `norvela://reset-password#access_token=${tokenFor(id)}&refresh_token=r&type=recovery`;

// A link for somebody else leaves the signed-in person at home. Replacing 'refresh' turns
// refresh_token into x_token, so only the access token is left, and half a pair counts as little
// as none.
test.each([
  ['nobody is signed in', undefined, link('anna'), '/reset-password'],
  ['its owner is signed in', 'anna', link('anna'), '/reset-password'],
  ['somebody else is signed in', 'bilal', link('anna'), '/'],
  ['it holds only half of the tokens', undefined, link('anna').replace('refresh', 'x'), '/login'],
  ['it holds no token', undefined, 'norvela://reset-password', '/login'],
])('a start by a recovery link when %s', async (_when, signedIn, url, path) => {
  jest.spyOn(Linking, 'getInitialURL').mockResolvedValue(url);
  jest.spyOn(supabase.auth, 'getUser').mockResolvedValue({ error: null } as never);
  // By then whoever is signed in already sees the home.
  let answer = (_: never) => {};
  // The promise stays open until the test calls answer, so the session of the link arrives only
  // after the start has been drawn. Its executor runs at once, which means answer is already set
  // by then.
  jest
    .spyOn(supabase.auth, 'setSession')
    .mockReturnValue(new Promise((resolve) => (answer = resolve)));
  await start(signedIn);
  await act(async () => answer({ data: { session: sessionFor('anna') }, error: null } as never));
  expect(screen).toHavePathname(path);
});

// The same link comes at three starts. The first fails for want of a network and must not use the
// link up, the second opens the reset screen, and the third has to ignore it.
test('a link that the phone hands over again at later starts is taken once, when there is an answer', async () => {
  jest.spyOn(Linking, 'getInitialURL').mockResolvedValue(link('anna'));
  const setSession = jest.spyOn(supabase.auth, 'setSession').mockResolvedValueOnce({
    data: { user: null, session: null },
    error: new AuthRetryableFetchError('Network request failed', 0),
  });
  await start();
  expect(screen).toHavePathname('/login');

  setSession.mockResolvedValue({ data: { session: sessionFor('anna') }, error: null } as never);
  await start();
  expect(screen).toHavePathname('/reset-password');

  // Forgets the calls of the first two starts, so the last expectation speaks of the third alone.
  setSession.mockClear();
  await start('anna');
  expect(screen).toHavePathname('/');
  expect(setSession).not.toHaveBeenCalled();
});
