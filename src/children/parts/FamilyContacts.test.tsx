/*
 * Checks where a password reset is sent, by opening a contact and pressing the reset row as a user
 * would.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import '@/i18n';
import type { Tables } from '@/data/database.types';
import { fetchFamilyAccount } from '@/data/families';
import { ok } from '@/data/result';
import { resetPassword } from '@/data/users';

import { FamilyContacts } from './FamilyContacts';

// Jest lifts these calls above the imports, so the component gets the mocks too.
jest.mock('@/data/families');
jest.mock('@/data/users');

/**
 * With only a father's name there is a single contact to press.
 */
const family = { id: 'f', father_name: 'Karim', email: 'maison@tazi.test' } as Tables<'families'>;

test.each([
  ['the account', 'karim@tazi.test', 'karim@tazi.test'],
  ['the contact, where the other may not be read', null, 'maison@tazi.test'],
])('a new password goes to the address of %s', async (_, email, address) => {
  jest.mocked(fetchFamilyAccount).mockResolvedValue(ok({ status: 'actif', email }));
  jest.mocked(resetPassword).mockResolvedValue(ok(null));
  await render(<FamilyContacts family={family} />);
  await fireEvent.press(screen.getByText('Karim'));
  await fireEvent.press(screen.getByText('Réinitialiser le mot de passe'));
  // Looks at the last call, so one recorded in an earlier case does not count.
  await waitFor(() => expect(resetPassword).toHaveBeenLastCalledWith(address));
});
