/*
 * Checks the days that a period covers, the month headings put between payments, and the figures
 * of an empty list.
 */
import { daysOf, figuresOf, type Period, withMonths } from './paymentHistory';

// A day in January makes the earlier months cross into the year before.
test.each<[Period, object]>([
  ['all', {}],
  ['this_month', { from: '2027-01-01', to: '2027-01-15' }],
  ['last_month', { from: '2026-12-01', to: '2026-12-31' }],
  ['3_months', { from: '2026-11-01', to: '2027-01-15' }],
])('in January, "%s" is %j', (period, days) => {
  expect(daysOf(period, '2027-01-15')).toEqual(days);
});

// The heading takes month_mad from the month's first payment instead of adding up: two February
// rows of 0.3 give 0.3, not 0.6.
test('each month begins with what it adds up to', () => {
  const [march, late, early] = [
    { payment_date: '2027-03-03', month_mad: 50 },
    { payment_date: '2027-02-28', month_mad: 0.3 },
    { payment_date: '2027-02-01', month_mad: 0.3 },
  ];
  expect(withMonths([march, late, early])).toEqual([
    { month: '2027-03', total: 50 },
    march,
    { month: '2027-02', total: 0.3 },
    late,
    early,
  ]);
});

test('the figures of a month without payments name cash', () => {
  expect(figuresOf([])).toEqual({ total: 0, count: 0, method: 'especes' });
});
