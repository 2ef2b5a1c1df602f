/*
 * Checks how activityOf merges invoices, payments and dossiers into one list, and how
 * fetchActivity copes when sources fail. Small builders make rows with the fields the merge reads.
 * The first test feeds them straight to activityOf; the second mocks the three fetchers and passes
 * the answer on, so both halves are exercised together.
 */
import { fetchRecentDossiers } from '@/data/enrolment';
import { fetchInvoices } from '@/data/invoices';
import { fetchPayments } from '@/data/payments';
import { failed, ok } from '@/data/result';
import { t } from '@/i18n';

import { activityOf, type ActivitySources, fetchActivity } from './schoolActivity';

jest.mock('@/data/enrolment');
// Only the fetcher is replaced: activityOf needs the real invoiceFamilyName from this module to
// build its titles.
jest.mock('@/data/invoices', () => ({
  ...jest.requireActual('@/data/invoices'),
  fetchInvoices: jest.fn(),
}));
jest.mock('@/data/payments');

const invoice = (id: string, created_at: string, status = 'en_attente') => ({
  id,
  created_at,
  status,
  invoice_number: id,
  total_mad: 100,
  families: { father_name: 'Alami' },
});
const payment = (id: string, invoice_id: string, payment_date: string) => ({
  id,
  invoice_id,
  payment_date,
  amount_mad: 50,
  method: 'especes',
  families: { father_name: null, mother_name: 'Berrada' },
  invoices: { invoice_number: invoice_id, billed_parent_name: null },
});
const dossier = (id: string, status: string, submitted_at: string | null) => ({
  id,
  status,
  submitted_at,
  validated_at: null,
  child_first_name: 'Adam',
  child_last_name: 'Alami',
});

const sources = (parts: object) =>
  ({ invoices: [], payments: [], dossiers: [], ...parts }) as unknown as ActivitySources;
const ids = (parts: object) => activityOf(sources(parts), t).map(({ id }) => id);

test('the newest comes first, and a payment of a listed invoice is not told twice', () => {
  const parts = {
    invoices: [invoice('F2', '2027-01-04T09:00:00Z'), invoice('F1', '2027-01-02T09:00:00Z')],
    payments: [payment('P2', 'F1', '2027-01-05'), payment('P1', 'F0', '2027-01-04')],
    dossiers: [dossier('D2', 'brouillon', null), dossier('D1', 'soumis', '2027-01-03T10:00:00Z')],
  };
  // P2 is dropped because its invoice F1 is listed. P1 carries a bare day, which sorts just below
  // F2's instant on that day, and D2 has no date, so it ends the list.
  expect(ids(parts)).toEqual(['inv-F2', 'pay-P1', 'dos-D1', 'inv-F1', 'dos-D2']);
  expect(activityOf(sources(parts), t)[1]).toMatchObject({
    title: 'Paiement · Berrada',
    subtitle: '50\u00a0MAD · Espèces · F0',
    href: { pathname: '/facturation-detail', params: { invoiceId: 'F0' } },
  });
});

test('one part that cannot be read leaves the others, and what it showed', async () => {
  jest.mocked(fetchInvoices).mockResolvedValue(failed('Failed to fetch'));
  jest.mocked(fetchPayments).mockResolvedValue(ok([payment('P1', 'F0', '2027-01-04')]) as never);
  jest.mocked(fetchRecentDossiers).mockResolvedValue(ok([]));
  const shown = sources({ invoices: [invoice('F1', '2027-01-02T09:00:00Z')] });
  const { data } = await fetchActivity('s', shown);
  // The failed invoices fall back to F1 from what was shown, while the payments come from the new
  // answer.
  expect(activityOf(data!, t).map(({ id }) => id)).toEqual(['pay-P1', 'inv-F1']);

  jest.mocked(fetchPayments).mockResolvedValue(failed('Failed to fetch'));
  jest.mocked(fetchRecentDossiers).mockResolvedValue(failed('Failed to fetch'));
  // The invoices mock still fails from above, so now all three fail and the error itself comes
  // back.
  expect(await fetchActivity('s')).toEqual(failed('Failed to fetch'));
});
