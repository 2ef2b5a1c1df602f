import { speak } from '@/i18n';

import { runErrorText } from './runError';

test("a run tells in the reader's language what it has not billed", async () => {
  const unpaid = {
    kind: 'unpaid',
    name: 'Lina Alaoui',
    error: 'Lina Alaoui : première facture impayée, relancez ce mois après son paiement',
  };
  const ungrouped = { kind: 'ungrouped', year: '2026-2027', number: 7, error: '' };
  const failure = { name: 'Lina Alaoui', error: 'Lina Alaoui : Panne' };
  expect([unpaid, failure].map(runErrorText)).toEqual([unpaid.error, failure.error]);
  await speak('ar');
  expect([unpaid, ungrouped, failure].map(runErrorText)).toEqual([
    expect.stringMatching(/^\u2067\u2068Lina Alaoui\u2069 : الفاتورة/),
    expect.stringMatching(/\u20662026-2027\u2069 : 7$/),
    failure.error,
  ]);
});
