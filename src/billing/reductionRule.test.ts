/*
 * Checks how the texts of the reduction form become a rule, how a stored rule fills the form, and
 * which period lengths are accepted.
 */
import type { Reduction } from '@/data/fees';

import { readLengths, reductionForm, reductionOfForm } from './reductionRule';

// A comma counts as the decimal sign. The limit of 100 holds for a percentage and not for a fixed
// sum, so 1500 passes as "fixe".
test.each([
  ['pourcentage', '100', 100],
  ['pourcentage', '12,5', 12.5],
  ['pourcentage', '100,5', null],
  ['fixe', '1500', 1500],
  ['fixe', '0', null],
  ['fixe', 'gratuit', null],
] as const)('a reduction "%s" of "%s" takes %j off', (type, value, expected) => {
  const form = { ...reductionForm(null, ['fee']), name: ' Fratrie ', type, value };
  expect(reductionOfForm(form)?.value ?? null).toBe(expected);
});

// An empty text and "0" both become the number 0, which falls back to 1.
test.each([
  ['', 1],
  ['0', 1],
  ['02', 2],
])('"%s" as the least number of children is %d', (min_children, expected) => {
  const form = { ...reductionForm(null, []), name: ' Fratrie ', value: '10', min_children };
  expect(reductionOfForm(form)).toMatchObject({ name: 'Fratrie', min_children: expected });
});

test('a rule for no fee in particular opens with all of them ticked', () => {
  const rule = { name: 'Fratrie', value: 10, applies_to: [] as string[] } as Reduction;
  expect(reductionForm(rule, ['a', 'b']).applies_to).toEqual(['a', 'b']);
  expect(reductionForm({ ...rule, applies_to: ['b'] }, ['a', 'b']).applies_to).toEqual(['b']);
});

// A trimester needs at least 2 months and the semester must be longer; an empty text counts as 0.
test.each([
  ['3', '12', true],
  ['2', '2', false],
  ['1', '5', false],
  ['3', '', false],
])('a trimester of "%s" and a semester of "%s" months: %s', (trimester, semester, valid) => {
  expect(readLengths(trimester, semester) !== null).toBe(valid);
});
