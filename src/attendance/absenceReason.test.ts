/*
 * Checks that a stored reason survives being opened and saved again, in either language.
 */
import { speak, t } from '@/i18n';

import { choiceOf, textOf } from './absenceReason';

// The language is shared by the whole module, so the Arabic test would otherwise leak into later
// ones.
afterEach(() => speak('fr'));

test.each([
  [null, { reason: null, text: '' }],
  ['Maladie', { reason: 'rMaladie', text: '' }],
  ['Grève des bus', { reason: 'rAutre', text: 'Grève des bus' }],
])('the stored reason %p opens as it was chosen, and is kept', (stored, choice) => {
  expect(choiceOf(stored, t)).toEqual(choice);
  expect(textOf(choiceOf(stored, t), t)).toBe(stored ?? '');
});

test('a reason saved in the other language is kept as free text', async () => {
  await speak('ar');
  // In Arabic no label equals "Maladie", so the search finds nothing.
  expect(choiceOf('Maladie', t)).toEqual({ reason: 'rAutre', text: 'Maladie' });
});

test('blanks are no reason', () => {
  expect(textOf({ reason: 'rAutre', text: '  ' }, t)).toBe('');
});
