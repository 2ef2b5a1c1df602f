/*
 * Runs the login screen against a faked fetch, so the form, its two requests and their messages
 * are tested together. Each row gives one kind of failure and the texts expected after signing in
 * and after asking for a recovery. The steps build on each other: first input that must send
 * nothing, then the failed sign-in, then the recovery.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import '@/i18n';

import { LoginScreen } from './LoginScreen';

const WRONG = 'Email ou mot de passe incorrect';
const OFFLINE = 'Hors connexion';
const SENT = /^Si cet email existe/;

/**
 * Builds a new Response for each call, because a body can be read only once and the same answer
 * serves both requests.
 */
const refusal = (status: number, code: string) => async () =>
  new Response(JSON.stringify({ error_code: code, msg: code }), { status });

afterEach(() => jest.restoreAllMocks());

test.each([
  ['a wrong password', refusal(400, 'invalid_credentials'), WRONG, SENT],
  ['a blocked account', refusal(400, 'user_banned'), 'Compte désactivé', SENT],
  ['no network', () => Promise.reject(new TypeError('Network request failed')), OFFLINE, OFFLINE],
  ['no answer in time', () => Promise.reject(new Error('NO_ANSWER')), OFFLINE, OFFLINE],
  [
    'too many attempts',
    refusal(429, 'over_request_rate_limit'),
    'Une erreur est survenue. Réessayez.',
    SENT,
  ],
])('%s is told for what it is', async (_, answer, signInText, recoveryText) => {
  const request = jest.spyOn(global, 'fetch').mockImplementation(answer);
  await render(<LoginScreen />);
  const email = screen.getByPlaceholderText('Email');
  const password = screen.getByPlaceholderText('Mot de passe');

  await fireEvent.press(screen.getByText('Mot de passe oublié ?'));
  expect(screen.getByText("Entrez d'abord votre email ci-dessus.")).toBeTruthy();
  await fireEvent.changeText(email, ' parent@ecole.test ');
  // Two spaces count as no password, so submitting them must not reach fetch.
  await fireEvent.changeText(password, '  ');
  await fireEvent(password, 'submitEditing');
  expect(request).not.toHaveBeenCalled();

  await fireEvent.changeText(password, ' Ecole2027');
  await fireEvent(password, 'submitEditing');
  await waitFor(() => screen.getByText(signInText));
  // The email loses its outer spaces, the password keeps its leading one.
  expect(JSON.parse(String(request.mock.calls[0]![1]!.body))).toMatchObject({
    email: 'parent@ecole.test',
    password: ' Ecole2027',
  });
  await fireEvent.changeText(password, 'E');
  expect(screen.queryByText(signInText)).toBeNull();

  await fireEvent.press(screen.getByText('Mot de passe oublié ?'));
  await waitFor(() => screen.getByText(recoveryText));
});
