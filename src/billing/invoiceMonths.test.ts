/*
 * Checks how school years become lists of months, and how invoices are grouped, summed and given
 * one state per month.
 */
import {
  chunkRows,
  getSchoolMonths,
  invoicesByMonth,
  monthKey,
  monthStatus,
  totalOf,
  usualSchoolYear,
} from './invoiceMonths';

const monthsOf = (start: string, end: string) => getSchoolMonths(start, end).map(monthKey);

// Calendar months count, not days: 31 August to 1 September makes two. A reversed or unreadable
// span gives none.
test.each([
  ['2026-09-15', '2027-01-03', ['2026-09', '2026-10', '2026-11', '2026-12', '2027-01']],
  ['2026-08-31', '2026-09-01', ['2026-08', '2026-09']],
  ['2027-06-30', '2026-09-01', []],
  ['', '2026-09-01', []],
])('the school year from %s to %s', (start, end, months) => {
  expect(monthsOf(start, end)).toEqual(months);
});

// January 2024 to June 2026 would be 30 months.
test('a school year that is too long is cut after two years', () => {
  expect(monthsOf('2024-01-01', '2026-06-30')).toHaveLength(24);
});

// `Date` counts months from 0, so these are 31 August and 1 September, either side of the change.
test.each([
  [new Date(2027, 7, 31), '2026-09-01', '2027-06-30'],
  [new Date(2027, 8, 1), '2027-09-01', '2028-06-30'],
])('without a school year, on %s', (today, start_date, end_date) => {
  expect(usualSchoolYear(today)).toEqual({ start_date, end_date });
});

// The months add up to more than was invoiced, and the invoice of 900 without months appears in
// none.
test('an invoice counts in full in every month that it bills', () => {
  const invoice = (total_mad: number, ...months: string[]) => ({
    total_mad,
    months,
    status: 'en_attente',
  });
  const months = invoicesByMonth([
    invoice(3000.1, '2026-10', '2026-11', '2026-12'),
    invoice(500.2, '2026-11'),
    invoice(900),
  ]);
  expect([...months].map(([month, invoices]) => [month, totalOf(invoices)])).toEqual([
    ['2026-10', 3000.1],
    ['2026-11', 3500.3],
    ['2026-12', 3000.1],
  ]);
});

// One late invoice outweighs the rest; paid beside waiting makes the month partly paid.
test.each([
  [['paye', 'paye'], 'paye'],
  [['paye', 'en_attente'], 'partiel'],
  [['paye', 'en_retard', 'partiel'], 'en_retard'],
  [['en_attente', 'partiel'], 'partiel'],
  [['en_attente'], 'en_attente'],
])('a month with %j is %s', (statuses, state) => {
  expect(monthStatus(statuses.map((status) => ({ status })))).toBe(state);
});

test('the months stand in rows of four', () => {
  expect(chunkRows([1, 2, 3, 4, 5])).toEqual([[1, 2, 3, 4], [5]]);
});
