/*
 * Checks the rules of the enrolment form without rendering it: how it starts from stored rows,
 * what each step demands, and how the emergency contact follows the choice of parent and family.
 * The helpers build whole forms from the defaults, so a test names just the fields it is about.
 */
import type { EnrollmentDossier } from '@/data/enrolment';
import type { FeeType } from '@/data/fees';

import {
  type EnrolmentForm,
  isComplete,
  lastNameOf,
  startForm,
  withContact,
  withFamily,
} from './enrolmentForm';

/**
 * The order matters: 'late' comes before 'second', and "Réinscription" contains 'inscription', so
 * the first yearly match wins. The capitals of 'SCOLARITÉ' show that case is ignored.
 */
const feeTypes = [
  { id: 'late', name: "Réinscription d'été", frequency: 'annuel' },
  { id: 'school', name: 'SCOLARITÉ', frequency: 'mensuel' },
  { id: 'second', name: 'Inscription', frequency: 'annuel' },
] as FeeType[];
const start = (more = {}) => startForm({ feeTypes, reductions: [], ...more });

test('a file to correct keeps its answers, but for whom the family has named to call since', () => {
  const dossier = {
    child_first_name: 'Sara',
    health_has_pai: true,
    emergency_contact: 'Hind',
    emergency_phone: '0600000000',
    preferred_level_id: 'ps',
    preferred_services: ['meals'],
    preferred_duration: null,
  } as EnrollmentDossier;
  // A blank phone and no contact name: this row alone names nobody.
  const family = { id: 'f', father_name: 'Karim Tazi', city: null, emergency_phone: ' ' };
  // With a name the family's contact is taken whole, its blank phone included, and not mixed with
  // the number in the file.
  const form = start({ family: { ...family, emergency_contact: 'Nadia' }, dossier });
  expect(form).toMatchObject({
    father_name: 'Karim Tazi',
    city: 'Casablanca',
    child_first_name: 'Sara',
    health_has_pai: true,
    emergency_contact: 'Nadia',
    emergency_phone: ' ',
    preferred_duration: 'mensuel',
    preferred_services: ['meals', 'school', 'late'],
  });
  // Nobody is named in the family's row, so the contact of the file stands.
  expect(start({ family, dossier })).toMatchObject({
    emergency_contact: 'Hind',
    emergency_phone: '0600000000',
  });
  // Neither class nor level is known yet, so no mandatory fee is added.
  expect(start().preferred_services).toEqual([]);
});

/**
 * The second phone alone is enough.
 */
const family = { father_name: 'Karim Tazi', phone_secondary: '06' };
const papers = { doc_carnet_sante: 'a', doc_carte_identite: 'b', doc_certificat_naissance: 'c' };

// The columns are what is asked for, the step, whether a parent fills it in, then answers that
// suffice and answers that fall short.
test.each<[string, number, boolean, Partial<EnrolmentForm>, Partial<EnrolmentForm>]>([
  ['a parent and a phone', 0, false, family, { father_name: 'Karim', phone_primary: ' ' }],
  [
    'a known family',
    0,
    false,
    { useExistingFamily: true, selectedFamilyId: 'f' },
    { useExistingFamily: true },
  ],
  [
    'the names',
    1,
    false,
    { child_first_name: 'A', child_last_name: 'B' },
    { child_first_name: 'A' },
  ],
  ["a parent's three papers", 3, true, papers, { ...papers, doc_carnet_sante: null }],
  [
    'a level with services',
    4,
    true,
    { preferred_level_id: 'ps', preferred_services: ['x'] },
    { preferred_level_id: 'ps' },
  ],
  ['a class, the services come after it', 4, false, { class_id: 'c' }, {}],
  ['the services', 5, false, { class_id: 'c', preferred_services: ['x'] }, { class_id: 'c' }],
])('a step asks for %s', (_, step, parentMode, enough, tooLittle) => {
  // Null stands for an email check without an answer, which does not hold the step back.
  const rules = { parentMode, emailTaken: null, feeTypes };
  expect(isComplete(step, { ...start(), ...enough }, rules)).toBe(true);
  expect(isComplete(step, { ...start(), ...tooLittle }, rules)).toBe(false);
});

test('a taken address holds the family back, and a school without fees enrols all the same', () => {
  const form = { ...start(), ...family, email: 'a@b.ma', class_id: 'c' };
  expect(isComplete(0, form, { parentMode: false, emailTaken: true, feeTypes })).toBe(false);
  expect(isComplete(5, form, { parentMode: false, emailTaken: null, feeTypes: [] })).toBe(true);
});

test('the emergency contact follows the parents, and a typed one is not lost by a second press', () => {
  const parents = {
    father_name: 'Karim',
    mother_name: 'Nadia',
    phone_primary: '01',
    phone_secondary: '',
  };
  // The choice serves as the relation too, since its wording plays no part here.
  const press = (choice: 'pere' | 'mere' | 'autre', form: EnrolmentForm) => ({
    ...form,
    ...withContact(choice, choice, form, parents),
  });
  // The second phone is empty, so the mother gets the first one, '01'.
  const mother = press('mere', start());
  expect(mother).toMatchObject({ emergency_contact: 'Nadia', emergency_phone: '01' });
  // Leaving the mother clears her copied details; the name typed afterwards survives another press
  // on "other".
  const other = { ...press('autre', mother), emergency_contact: 'Oncle Ali' };
  expect(other.emergency_phone).toBe('');
  expect(press('autre', other).emergency_contact).toBe('Oncle Ali');

  const known = { useExistingFamily: true, selectedFamilyId: 'f' };
  const join = (form: EnrolmentForm) => ({ ...form, ...withFamily(form, known) });
  // Joining a family drops a contact copied from a parent.
  expect(join(mother)).toMatchObject({ emergencyChoice: '', emergency_contact: '' });
  expect(join(other).emergency_contact).toBe('Oncle Ali');
  // Joining the family already chosen changes nothing, so its father remains the contact.
  expect(join(press('pere', join(start()))).emergency_contact).toBe('Karim');
});

test.each([
  ['Karim El Idrissi', null, 'El Idrissi'],
  [null, 'Nadia', 'Nadia'],
  [null, null, ''],
])('the last name of %s and %s', (father_name, mother_name, name) => {
  expect(lastNameOf({ father_name, mother_name })).toBe(name);
});
