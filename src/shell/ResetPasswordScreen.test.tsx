/*
 * Takes the reset screen through one refusal and one success with mocked data calls, and renders
 * the toasts beside it because the messages appear there. The order of the answers matters: the
 * first press gets the error and must leave the session alone, the second gets none and must lead
 * to markPasswordChanged and signOut.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import { changePassword, fetchUserProfile, markPasswordChanged } from '@/data/users';
import '@/i18n';
import { signOut } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { ResetPasswordScreen } from './ResetPasswordScreen';

jest.mock('@/data/users');
// Only signOut is replaced; the rest of the module stays as it is, so the screen still reads the
// actual auth store.
jest.mock('@/session/useAuth', () => ({
  ...jest.requireActual('@/session/useAuth'),
  signOut: jest.fn(),
}));

test('a refused password can be sent again, an accepted one is its own and ends the session', async () => {
  jest.mocked(fetchUserProfile).mockResolvedValue({ data: { id: 'me' }, error: null } as never);
  jest
    .mocked(changePassword)
    .mockResolvedValueOnce({ data: null, error: 'Network request failed' })
    .mockResolvedValueOnce({ data: null, error: null });
  await render(
    <>
      <ResetPasswordScreen />
      <Toasts />
    </>,
  );
  // The outer spaces are deliberate: changePassword is expected to receive them unchanged.
  for (const field of ['Nouveau mot de passe', 'Confirmer le mot de passe']) {
    await fireEvent.changeText(screen.getByPlaceholderText(field), ' Abcdef1 ');
  }

  await fireEvent.press(screen.getByText('Mettre à jour'));
  expect(screen.getByText('Hors connexion')).toBeTruthy();
  expect(signOut).not.toHaveBeenCalled();

  await fireEvent.press(screen.getByText('Mettre à jour'));
  expect(changePassword).toHaveBeenLastCalledWith(' Abcdef1 ');
  expect(screen.getByText('Mot de passe mis à jour. Connectez-vous.')).toBeTruthy();
  // Else the next sign-in would ask for one more.
  expect(markPasswordChanged).toHaveBeenCalledWith('me');
  expect(signOut).toHaveBeenCalledTimes(1);
});
