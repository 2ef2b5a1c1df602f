/*
 * Checks the helpers that classify, search, order and count members. The fixtures hold only the
 * fields that the helper under test reads.
 */
import {
  classesOf,
  findMembers,
  headcount,
  isClassRole,
  type Member,
  newestMembers,
} from './members';

/**
 * The cast spares each test a complete member record.
 */
const member = (fields: object) => fields as Member;

// "Éducatrice" stands for a role that a school has added; an empty name and a parent are not staff
// and give false.
test.each([
  ['Enseignant', true],
  ['Assistant(e)', true],
  ['Éducatrice', true],
  ['Secrétaire', false],
  ['Comptable', false],
  ['Directrice', false],
  ['Parent', false],
  ['', false],
])('works with groups: %s is %s', (role, works) => expect(isClassRole(role)).toBe(works));

test('a search finds first name and start of the last name together, with their accents', () => {
  const members = [
    { first_name: 'Hélène', last_name: 'Amrani' },
    { first_name: 'Salma', last_name: 'Berrada' },
    { first_name: 'Salma', last_name: null },
  ];
  const found = (query: string) =>
    findMembers(members, query).map(({ first_name, last_name }) => `${first_name} ${last_name}`);
  // Blanks around the query and its case do not matter, but the blank inside must match the one
  // between first and last name.
  expect(found('  SALMA ber ')).toEqual(['Salma Berrada']);
  expect(found('hél')).toEqual(['Hélène Amrani']);
  expect(found('hel')).toEqual([]);
  // A blank query finds everyone, also the member without a last name.
  expect(found(' ')).toHaveLength(3);
});

test('the newest members come first, those of an unknown day last', () => {
  const staff = [
    member({ id: 'unknown', created_at: null }),
    member({ id: 'old', created_at: '2025-09-01T08:00:00Z' }),
    member({ id: 'new', created_at: '2026-09-01T08:00:00Z' }),
    member({ id: 'twin', created_at: '2026-09-01T08:00:00Z' }),
  ];
  // "new" and "twin" share their moment and keep the order of the list; the unknown day sorts last
  // and falls outside the three.
  expect(newestMembers(staff, 3).map(({ id }) => id)).toEqual(['new', 'twin', 'old']);
});

test('a member is shown with its groups and their levels', () => {
  const classes = (name: string | null, level?: string) => ({
    id: '',
    classes: name && { name, level: level && { name: level } },
  });
  // An assignment without a group is dropped, and a group without a level is shown without
  // brackets.
  expect(
    classesOf(
      member({ teacher_assignments: [classes('Lions', 'PS'), classes(null), classes('Tigres')] }),
    ),
  ).toBe('Lions (PS), Tigres');
});

test('the blocked count in the total, teachers by their very role', () => {
  const role = (role_name: string, actifs: number, total = actifs) => ({
    role_name,
    role_id: '',
    actifs,
    total,
  });
  // The secretary is blocked: 0 active but 1 in total, hence 3 active of 4. The assistant works
  // with groups but is not counted as a teacher.
  expect(
    headcount([role('Enseignant', 2), role('Assistant(e)', 1), role('Secrétaire', 0, 1)]),
  ).toEqual({ active: 3, teachers: 2, total: 4 });
});
