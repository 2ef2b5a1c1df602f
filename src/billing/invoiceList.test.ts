/*
 * Checks the counts and sums drawn from totals per status, to the centime and with more received
 * than invoiced.
 */
import { countOf, listSums, schoolSums } from './invoiceList';

const paid = { status: 'paye', invoices: 1, total_mad: 500 };
const totals = [
  paid,
  { status: 'en_attente', invoices: 1, total_mad: 1500.1 },
  { status: 'partiel', invoices: 1, total_mad: 900.2 },
  { status: 'en_retard', invoices: 2, total_mad: 1200 },
];

test('what is paid in part is unpaid in the list, but received for the school', () => {
  expect(countOf(totals)).toBe(5);
  expect(listSums(totals)).toEqual({ invoiced: 4100.3, paid: 500, unpaid: 3600.3 });
  expect(schoolSums(totals, 1025.08)).toMatchObject({
    invoiced: 4100.3,
    remaining: 3075.22,
    overdue: 2,
  });
});

// With nothing invoiced the shares are 0 instead of a division by zero. For 800 received on 500
// the share would be 1.6 and is cut to 1.
test.each([
  [[], 300, { invoiced: 0, remaining: 0, paidShare: 0, dueShare: 0 }],
  [[paid], 800, { invoiced: 500, remaining: 0, paidShare: 1, dueShare: 0 }],
])('more was received than invoiced: nothing is due', (some, received, sums) => {
  expect(schoolSums(some, received)).toMatchObject(sums);
});
