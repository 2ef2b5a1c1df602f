/*
 * Checks how `wishedDecision` turns a family's wishes into a decision, and what it falls back to
 * when a wish is missing or cannot be met.
 */
import type { AccessibleClass } from '@/data/classes';
import type { Reduction } from '@/data/fees';

import { wishedDecision } from './decision';

const reduction = (id: string, applies_to_duration: string, is_auto: boolean) =>
  ({ id, applies_to_duration, is_auto }) as Reduction;
/**
 * For 'annuel' just 'year' qualifies: 'asked for' is not automatic, and 'tous' is compared
 * literally, so 'always' does not match.
 */
const reductions = [
  reduction('year', 'annuel', true),
  reduction('asked for', 'annuel', false),
  reduction('always', 'tous', true),
  reduction('month', 'mensuel', true),
];
/**
 * Two classes of one level, to show that the first in the list is taken.
 */
const classes = [
  { id: 'ps a', level_id: 'ps' },
  { id: 'ps b', level_id: 'ps' },
] as AccessibleClass[];
const wishes = { preferred_level_id: 'ps', preferred_services: ['meals'] };

test('a decision begins with the wishes of the parents and what the school grants for them', () => {
  expect(wishedDecision({ ...wishes, preferred_duration: 'annuel' }, classes, reductions)).toEqual({
    classId: 'ps a',
    services: ['meals'],
    duration: 'annuel',
    reductions: ['year'],
  });
});

test.each([
  ['a level without a class', { preferred_level_id: 'gs' }],
  ['no level', { preferred_level_id: null }],
])('%s leaves the class open', (_, wish) => {
  // Without a duration 'mensuel' applies, which brings 'month'.
  const dossier = { ...wishes, ...wish, preferred_duration: null };
  expect(wishedDecision(dossier, classes, reductions)).toMatchObject({
    classId: null,
    duration: 'mensuel',
    reductions: ['month'],
  });
});
