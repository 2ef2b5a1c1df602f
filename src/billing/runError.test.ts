/*
 * Checks the text for what a run has not billed, first in the starting language and then in
 * Arabic.
 */
import { speak } from '@/i18n';

import { runErrorText } from './runError';

test("a run tells in the reader's language what it has not billed", async () => {
  const cancelled = {
    kind: 'cancelled',
    name: 'Lina Alaoui',
    error: 'Lina Alaoui : facture annulée, non refaite',
  };
  const ungrouped = { kind: 'ungrouped', year: '2026-2027', number: 7, error: '' };
  const late = { kind: 'late', month: '2026-10', number: 3, error: '' };
  // Without a kind there is no translation to find, so the error comes back as it is in both
  // languages.
  const failure = { name: 'Lina Alaoui', error: 'Lina Alaoui : Panne' };
  expect([cancelled, failure].map(runErrorText)).toEqual([cancelled.error, failure.error]);
  await speak('ar');
  // The escapes are Unicode isolates, closed by 2069: they keep a name or a year in its own
  // direction within the Arabic sentence.
  expect([cancelled, ungrouped, late, failure].map(runErrorText)).toEqual([
    expect.stringMatching(/^\u2067\u2068Lina Alaoui\u2069 : فاتورة/),
    expect.stringMatching(/\u20662026-2027\u2069 : 7$/),
    expect.stringMatching(/\u20662026-10\u2069 : 3$/),
    failure.error,
  ]);
});
