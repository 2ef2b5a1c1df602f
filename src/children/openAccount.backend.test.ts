/*
 * Runs openNewFamily against a real backend and reads the families table to see what was written.
 * Both tests use the same father's name, and the second expects exactly one such family, so the
 * first must leave none behind.
 */
import { supabase } from '@/data/client';
import { newId } from '@/device/newId';
import { signIn, signOut, useAuth } from '@/session/useAuth';

import { NEW_PARENTS, openNewFamily } from './openAccount';

const parents = { ...NEW_PARENTS, father_name: 'Ali Naciri', phone_primary: '0600000001' };

/**
 * The account is joined through the family's parent user. A failed query throws, so it can't pass
 * for an empty result.
 */
const familiesNamed = async (father: string) =>
  (
    await supabase
      .from('families')
      .select('phone_primary, account:users!families_parent_user_id_fkey(email)')
      .eq('father_name', father)
      .throwOnError()
  ).data;

beforeAll(() => signIn('directrice@ecole.test', 'Ecole2027'));

test('an address that a member of staff uses is refused, and nothing is left behind', async () => {
  // The blanks and the capital belong to the test: openAccount trims the address and puts it in
  // small letters before looking it up.
  const answer = await openNewFamily(newId(), { ...parents, email: ' Enseignante@ecole.test ' });
  expect(answer.error).toBe('Cet email est déjà utilisé par un autre compte');
  expect(await familiesNamed('Ali Naciri')).toEqual([]);
});

test('another try goes on with the family of the first, and a lost answer is given again', async () => {
  const id = newId();
  // openAccount makes the family before the account, so a refused account can leave a family that
  // the next try takes up under the same id.
  const wrong = await openNewFamily(id, { ...parents, email: 'ali@' });
  expect(wrong.error).toBe('BAD_EMAIL: Adresse email invalide');

  const right = { ...parents, phone_primary: '0600000002', email: 'ali@ecole.test' };
  const lost = await openNewFamily(id, right);
  // The address is in use by now, but by the account with this very id, so it must not be refused.
  const given = await openNewFamily(id, right);
  expect([lost.error, given.error]).toEqual([null, null]);
  // One family, with the second phone number: the later try updated the row and added no other.
  expect(await familiesNamed('Ali Naciri')).toEqual([
    { phone_primary: '0600000002', account: { email: 'ali@ecole.test' } },
  ]);

  await signOut();
  // Signing in proves that the password of the repeated answer is one that works.
  await signIn('ali@ecole.test', given.data!.temp_password);
  expect(useAuth.getState().profile).toMatchObject({ family_id: id, must_change_password: true });
});
