import type { InvoiceRow } from '@/data/invoices';

import { type InvoiceFilter, listedInvoices, listSums, schoolSums } from './invoiceList';

const ROWS: [number: string, status: string, total: number, father: string, child: string][] = [
  ['F-7', 'paye', 500, 'Alami', 'Adam Alami'],
  ['F-6', 'en_attente', 1500.1, 'Bennis', 'Lina Bennis'],
  ['F-5', 'en_retard', 500, 'Aït Lahcen', 'Aya Aït Lahcen'],
  ['F-4', 'partiel', 900.2, 'Alami', 'Sami Alami'],
  ['F-3', 'en_retard', 700, 'Chraibi', 'Zaid Chraibi'],
];

const invoices = ROWS.map(
  ([invoice_number, status, total_mad, father_name, billed_child_name]) =>
    ({
      invoice_number,
      status,
      total_mad,
      billed_parent_name: null,
      billed_child_name,
      families: { father_name, mother_name: 'Nadia' },
    }) as InvoiceRow,
);

test.each<[Partial<InvoiceFilter>, string]>([
  [{}, '76543'],
  [{ query: '  ' }, '76543'],
  [{ sort: 'overdue' }, '53467'],
  [{ sort: 'amount' }, '64375'],
  [{ status: 'en_retard' }, '53'],
  [{ query: 'alami nad' }, '74'],
  [{ query: 'f-6' }, '6'],
  [{ query: 'sami' }, '4'],
  [{ query: 'alami', status: 'paye' }, '7'],
])('%j lists the invoices %s', (filter, numbers) => {
  const listed = listedInvoices(invoices, { status: 'all', query: '', sort: 'recent', ...filter });
  expect(listed.map((one) => one.invoice_number.slice(2)).join('')).toBe(numbers);
});

test('what is paid in part is unpaid in the list, but received for the school', () => {
  expect(listSums(invoices)).toEqual({ invoiced: 4100.3, paid: 500, unpaid: 3600.3 });
  expect(schoolSums(invoices, 1025.08)).toMatchObject({
    invoiced: 4100.3,
    remaining: 3075.22,
    overdue: 2,
  });
});

test.each([
  [[], 300, { invoiced: 0, remaining: 0, paidShare: 0, dueShare: 0 }],
  [invoices.slice(0, 1), 800, { invoiced: 500, remaining: 0, paidShare: 1, dueShare: 0 }],
])('more was received than invoiced: nothing is due', (some, paid, sums) => {
  expect(schoolSums(some, paid)).toMatchObject(sums);
});
