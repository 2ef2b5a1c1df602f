import type { PaymentRow } from '@/data/payments';

import { type Filter, filterPayments, groupByMonth, monthFigures } from './paymentHistory';

const paid = (payment_date: string, amount_mad = 100, method = 'especes') =>
  ({
    payment_date,
    amount_mad,
    method,
    families: { father_name: 'Hélène Alami', mother_name: null },
    invoices: { invoice_number: 'F2027-00012', billed_parent_name: null },
  }) as PaymentRow;

const days = (payments: PaymentRow[]) => payments.map(({ payment_date }) => payment_date);
const all: Filter = { method: null, period: 'all', query: '' };

test('a period ends today, and the last month is whole, also in January', () => {
  const payments = [
    '2027-01-16',
    '2027-01-15',
    '2026-12-31',
    '2026-12-01',
    '2026-11-01',
    '2026-10-31',
  ];
  const of = (period: Filter['period']) =>
    days(
      filterPayments(
        payments.map((day) => paid(day)),
        { ...all, period },
        '2027-01-15',
      ),
    );
  expect(of('all')).toEqual(payments);
  expect(of('this_month')).toEqual(['2027-01-15']);
  expect(of('last_month')).toEqual(['2026-12-31', '2026-12-01']);
  expect(of('3_months')).toEqual(payments.slice(1, 5));
});

test.each([
  ['helene', 1],
  [' 00012 ', 1],
  ['Adam', 0],
])('looking for "%s" finds %i payment', (query, count) => {
  expect(filterPayments([paid('2027-01-15')], { ...all, query }, '2027-01-15')).toHaveLength(count);
});

test('months add up to the centime, the newest first', () => {
  const payments = [paid('2027-03-03', 50), paid('2027-02-28', 0.1), paid('2027-02-01', 0.2)];
  expect(groupByMonth(payments).map(({ month, total }) => [month, total])).toEqual([
    ['2027-03', 50],
    ['2027-02', 0.3],
  ]);
});

test("the month's figures count what is dated ahead; the newest of two equal methods wins", () => {
  const payments = [
    paid('2027-01-20', 10, 'cheque'),
    paid('2027-01-10', 10, 'especes'),
    paid('2026-12-31', 10, 'especes'),
  ];
  expect(monthFigures(payments, '2027-01-15')).toEqual({ total: 20, count: 2, method: 'cheque' });
  expect(monthFigures(payments, '2027-02-01')).toEqual({ total: 0, count: 0, method: 'especes' });
});
