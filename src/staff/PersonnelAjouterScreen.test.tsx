/*
 * Checks that the answer to a slow account creation still reaches a director who has gone on to
 * another screen, with the password and the new member's name. The creation is held open by a
 * promise, which the test resolves only after it has left the form and opened the directory.
 */
import { act, userEvent } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';

import '@/i18n';
import { ok } from '@/data/result';
import { createStaffMember, fetchStaffSpecialties } from '@/data/staff';
import { checkEmailExists } from '@/data/users';
import { useAuth } from '@/session/useAuth';
import { NewCredentials, screenLayout } from '@/ui';

import { PersonnelAjouterScreen } from './PersonnelAjouterScreen';

jest.mock('@/data/staff');
jest.mock('@/data/users');

test("a new member's password is handed over once, also to a director who has left the form", async () => {
  useAuth.setState({ profile: { id: 'director', school_id: 's' } as never });
  jest.mocked(fetchStaffSpecialties).mockResolvedValue([]);
  jest.mocked(checkEmailExists).mockResolvedValue(false);
  let answer!: (account: Awaited<ReturnType<typeof createStaffMember>>) => void;
  // Stays pending until `answer` is called, so that the form is left while the creation is still
  // running.
  jest.mocked(createStaffMember).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  await renderRouter({
    _layout: () => <Stack screenLayout={screenLayout} />,
    index: () => <NewCredentials />,
    'personnel-ajouter': PersonnelAjouterScreen,
    'personnel-annuaire': () => <NewCredentials />,
  });
  await act(async () => router.push('/personnel-ajouter'));

  const user = userEvent.setup();
  await user.type(screen.getByLabelText(/^Prénom/), 'Salma');
  await user.type(screen.getByLabelText(/^Nom/), 'Berrada');
  await user.type(screen.getByLabelText(/^Email/), 'salma@ecole.test');
  await user.press(screen.getByRole('button', { name: 'Ajouter un membre' }));
  await act(async () => router.back());
  await act(async () => router.push('/personnel-annuaire'));
  await act(async () => answer(ok({ temp_password: 'Qt7uXm2pLk9a' } as never)));
  // `findByText` waits for the text and fails on more than one match among the elements that are
  // not hidden, so the password may not be shown twice on the open screen.
  await screen.findByText('Qt7uXm2pLk9a');
  screen.getByText('Salma Berrada', { includeHiddenElements: true });
});
