/*
 * Checks the way from a stored member to the form and back to what is saved. Most cases turn on
 * the access, which depends on the role as well as on the stored value. `stored` opens a form from
 * a few fields, and changesOf or newMember then shows what would be sent.
 */
import { changesOf, formOf, NEW_MEMBER, newMember } from './memberForm';

/**
 * Has no "Comptable", which the last test relies on for a role that cannot be found.
 */
const ROLES = [
  { id: 'r1', name: 'Enseignant' },
  { id: 'r2', name: 'Secrétaire' },
  { id: 'r3', name: 'Directeur' },
];
/**
 * The cast lets a test give only the fields it is about; `shown` is the access to use where none
 * has been decided.
 */
const stored = (fields: object, shown?: 'all') =>
  formOf(
    {
      first_name: 'Salma',
      last_name: 'Berrada',
      access_scope: null,
      roles: ROLES[0],
      ...fields,
    } as never,
    shown,
  );

test('a new member is sent in the form that is stored', () => {
  const form = {
    ...NEW_MEMBER,
    first_name: ' Rim ',
    last_name: 'Alami',
    email: ' Rim@Ecole.test ',
    phone: ' ',
  };
  // Names are trimmed, the address is also put in lower case, and a phone of blanks becomes null.
  expect(newMember(form, ['Arabe'])).toEqual({
    first_name: 'Rim',
    last_name: 'Alami',
    email: 'rim@ecole.test',
    civility: 'Mme',
    phone: null,
    cin: null,
    hire_date: null,
    contract_type: 'cdi',
    role_name: 'Enseignant',
    access_scope: 'assigned',
    teaching_specialties: ['Arabe'],
  });
  // A role without groups gets full access and loses its specialties, whatever the form held.
  expect(newMember({ ...form, role: 'Comptable' }, ['Arabe'])).toMatchObject({
    access_scope: 'all',
    teaching_specialties: [],
  });
});

test('the contract keeps its stored name, known or not', () => {
  const contract = (contract_type: string | null) => {
    const form = stored({ contract_type });
    return [form.contract, changesOf(form, 'Enseignant', ROLES).changes.contract_type];
  };
  // Shown under its listed name and saved in lower case; an unlisted contract passes through as it
  // is, and a missing one opens as CDI.
  expect(contract('cdd')).toEqual(['CDD', 'cdd']);
  expect(contract('intérim')).toEqual(['intérim', 'intérim']);
  expect(contract(null)).toEqual(['CDI', 'cdi']);
});

test.each([
  ['an empty access opens as the narrow one', {}, 'Enseignant', 'r1', 'assigned'],
  ['a full access stays', { access_scope: 'all' }, 'Enseignant', 'r1', 'all'],
  [
    'that of a role without groups does not',
    { access_scope: 'all', roles: ROLES[1] },
    'Enseignant',
    'r1',
    'assigned',
  ],
  ['the office sees every group', {}, 'Secrétaire', 'r2', 'all'],
  ['a director stays one', { roles: ROLES[2] }, 'Directeur', 'r3', 'all'],
])('%s', (_story, fields, role, role_id, access_scope) => {
  // Only the role is changed after opening. A stored secretary's "all" has by then opened as
  // "assigned", so switching to a teacher saves the narrow access.
  const form = { ...stored(fields), role };
  expect(changesOf(form, stored(fields).role, ROLES)).toMatchObject({
    roleKept: false,
    changes: { role_id, access_scope },
  });
});

test('an open form that shows the full access keeps it when a wrong role was stored in between', () => {
  const access = (role: object) =>
    stored({ access_scope: 'assigned', ...role }, 'all').access_scope;
  // The role works without groups, so its stored "assigned" does not count as decided and the
  // shown access wins.
  expect(access({ roles: ROLES[1] })).toBe('all');
  // For a teacher the stored value is a decision and beats the shown one.
  expect(access({})).toBe('assigned');
});

test('a new role that cannot be found leaves role and access as they are, and says so', () => {
  const { roleKept, changes } = changesOf(
    { ...stored({}), role: 'Comptable', phone: '06' },
    'Enseignant',
    ROLES,
  );
  // The flag lets the caller tell that the role was not changed, while the other fields, such as
  // the phone, are still saved.
  expect(roleKept).toBe(true);
  expect(changes.phone).toBe('06');
  expect(changes).not.toHaveProperty('role_id');
  expect(changes).not.toHaveProperty('access_scope');
});
