/*
 * Checks the label of an account in each state, and how a family is named when one parent or both
 * are missing.
 */
import { accountState, familyInitials, parentsOf } from './parentAccounts';

const family = { father_name: 'Omar El Idrissi', mother_name: 'Salma Bennani' };

test('only an active account reads as one that can sign in', () => {
  const label = (parent_user_id: string | null, user_status: string | null) =>
    accountState({ parent_user_id, user_status }).label;
  expect(label(null, null)).toBe('parents.noAccount');
  expect(label('u', 'actif')).toBe('parents.active');
  // Any status but 'actif' reads as blocked, also a missing one, as long as there is an account.
  for (const status of ['bloque', 'inactif', null])
    expect(label('u', status)).toBe('parents.blocked');
});

test('a family is called by whichever parents are known', () => {
  // The initials come from the first two words of the joined names, here "Omar" and "El", so the
  // mother adds nothing.
  expect([parentsOf(family), familyInitials(family)]).toEqual([
    'Omar El Idrissi & Salma Bennani',
    'OE',
  ]);
  expect(parentsOf({ father_name: null, mother_name: 'Salma' })).toBe('Salma');
  expect(parentsOf({ father_name: '', mother_name: null })).toBe('—');
});
