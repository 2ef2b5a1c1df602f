/*
 * Pins the invoice page as text: its sums and order of words, the escaping of typed text, the
 * blocks that fall away, and the Arabic layout. The tests share one school and one invoice and
 * change them by copy, so a figure altered there moves the expected texts as well.
 */
import { speak, t } from '@/i18n';

import { formatAmount } from './amounts';
import { invoiceDocument } from './invoiceDocument';

type Invoice = Parameters<typeof invoiceDocument>[0];
type School = Parameters<typeof invoiceDocument>[1];

const school: School = {
  name: 'Les <Lilas>',
  address: null,
  city: 'Rabat',
  phone: null,
  email: null,
  logo_url: null,
  rc: '771',
  cnss: '42',
};
const payment = (status: string, amount_mad: number, notes: string | null = null) => ({
  status,
  amount_mad,
  notes,
  method: 'cheque',
  payment_date: '2027-01-05',
  reference: 'A & B',
});
/**
 * The figures hang together: 1000.5 less a reduction of 100 is 900.5, and with 300.25 confirmed
 * 600.25 remains. The 111 is still pending and must count nowhere.
 */
const invoice: Invoice = {
  invoice_number: 'F2027-00012',
  total_mad: 900.5,
  status: 'partiel',
  period: '2027-01',
  due_date: null,
  created_at: '2027-01-02T09:00:00Z',
  billed_parent_name: null,
  billed_child_name: 'Lina "Lili"',
  families: { father_name: null, mother_name: "Sanaa O'Hara", phone_primary: '0600000000' },
  students: null,
  invoice_lines: [
    { description: 'Frais <script>', amount_mad: 1000.5, reduction_amount: 100 },
    { description: 'Assurance', amount_mad: 0, reduction_amount: 0 },
  ],
  payments: [payment('confirme', 300.25, 'Reçu'), payment('en_attente', 111)],
};

/** The page's words as a reader sees them. */
const words = (page: string) =>
  page
    .replace(/<style>.*?<\/style>/s, '')
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ');

test('the page tells what is billed, what was received and what remains', () => {
  // Date and time are given because the footer prints them; month 0 is January.
  const page = words(invoiceDocument(invoice, school, t, new Date(2027, 0, 9, 8, 5)));
  for (const told of [
    'Partiel F2027-00012 Période : 2027-01 Émise le 02/01/2027 Échéance : —',
    `↳ Réduction -100 MAD Assurance 0 MAD TOTAL ${formatAmount(900.5)} MAD`,
    `Chèque 05/01/2027 · Réf: A &amp; B · Reçu +${formatAmount(300.25)} MAD`,
    `Payé ${formatAmount(300.25)} MAD Reste à payer ${formatAmount(600.25)} MAD`,
    'RC : 771 · CNSS : 42 Généré par Les &lt;Lilas&gt; — 09/01/2027 08:05',
  ]) {
    expect(page).toContain(told);
  }
  // 111 occurs in no other figure, so finding it would mean the pending payment was printed.
  expect(page).not.toContain('111');
});

test('what people typed prints as typed, never as markup', () => {
  const page = invoiceDocument(invoice, { ...school, logo_url: 'x" onerror="alert(1)' }, t);
  expect(page).toContain('Frais &lt;script&gt;');
  expect(page).toContain('O&#39;Hara');
  expect(page).toContain('Lina &quot;Lili&quot;');
  expect(page).toContain('src="x&quot; onerror=&quot;alert(1)"');
  expect(page).not.toMatch(/<script|" onerror/);
});

test('without received payments their block is absent', () => {
  // rc is emptied too: its label must go while the CNSS number stays.
  const page = words(invoiceDocument({ ...invoice, payments: [] }, { ...school, rc: '' }, t));
  expect(page).not.toContain('Paiements reçus');
  expect(page).toContain('CNSS : 42');
  expect(page).not.toContain('RC :');
});

test('in Arabic a label stands to the right of its value, and sums keep their order', async () => {
  await speak('ar');
  const page = invoiceDocument(invoice, school, t);
  // The language is shared by the whole file, so French is set again before the checks: a failing
  // one must not leave Arabic to other tests.
  await speak('fr');
  expect(page).toContain('<bdi dir="rtl">الطفل : Lina &quot;Lili&quot;</bdi>');
  expect(page).toContain('<bdi dir="rtl">05/01/2027 · المرجع: A &amp; B · Reçu</bdi>');
  expect(page).not.toMatch(/<bdi[^<]*MAD/);
});
