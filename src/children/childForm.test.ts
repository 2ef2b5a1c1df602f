/*
 * Checks which columns childPatch writes for each pairing of opened section and kind of user,
 * starting from a form that childForm has filled.
 */
import type { ChildDetail } from './childFacts';
import { childForm, childPatch, sectionsOf } from './childForm';

const child = {
  first_name: 'Adam',
  last_name: 'Alami',
  birth_place: 'Rabat',
  gender: 'M',
  class_id: 'bees',
  pe_profile: { alimentation: 'solide', regime: 'sans porc' },
} as unknown as ChildDetail;

test('parents write the early-years profile alone, staff what they opened', () => {
  // A blank typed over 'Rabat' has to be saved as null. The hygiene and nap that the child lacks
  // come out as the form's defaults.
  const form = { ...childForm(child), birth_place: ' ' };
  const pe = {
    alimentation: 'solide',
    hygiene: 'couche',
    sieste: true,
    regime: 'sans porc',
    profile_color: null,
  };
  const identity = {
    first_name: 'Adam',
    last_name: 'Alami',
    birth_date: null,
    birth_place: null,
    nationality: null,
    gender: 'M',
    class_id: 'bees',
  };
  const written = (section: string | undefined, forParents: boolean) =>
    childPatch(form, sectionsOf(section, forParents));

  expect(written(undefined, true)).toEqual({ pe_profile: pe });
  // Parents who open the identity section have neither section to write, so the patch is empty.
  expect(written('identite', true)).toEqual({});
  expect(written('identite', false)).toEqual(identity);
  expect(written(undefined, false)).toEqual({ ...identity, pe_profile: pe });
});
