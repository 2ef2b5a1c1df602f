import type { ParentAccount } from '@/data/families';

import { accountState, familyInitials, isFound, parentsOf } from './parentAccounts';

const family = {
  father_name: 'Omar El Idrissi',
  mother_name: 'Salma Bennani',
  phone_primary: '06.61-20 45 18',
  phone_secondary: null,
  email: 'maison@ecole.test',
  user_email: 'parent@ecole.test',
  children: [{ id: 'c', first_name: 'Lina', last_name: 'El Idrissi', class_name: 'PS A' }],
} as ParentAccount;

test.each([
  ['  ', true],
  ['idrissi salma', true],
  ['PARENT@', true],
  ['lina el', true],
  ['0661 204 518', true],
  ['45 1', true],
  ['51', false],
  ['Rayan', false],
])('looking for "%s"', (query, found) => {
  expect(isFound(family, query)).toBe(found);
});

test('only an active account reads as one that can sign in', () => {
  const label = (parent_user_id: string | null, user_status: string | null) =>
    accountState({ parent_user_id, user_status }).label;
  expect(label(null, null)).toBe('parents.noAccount');
  expect(label('u', 'actif')).toBe('parents.active');
  for (const status of ['bloque', 'inactif', null])
    expect(label('u', status)).toBe('parents.blocked');
});

test('a family is called by whichever parents are known', () => {
  expect([parentsOf(family), familyInitials(family)]).toEqual([
    'Omar El Idrissi & Salma Bennani',
    'OE',
  ]);
  expect(parentsOf({ father_name: null, mother_name: 'Salma' })).toBe('Salma');
  expect(parentsOf({ father_name: '', mother_name: null })).toBe('—');
});
