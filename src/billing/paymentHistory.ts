import { format, parseISO, startOfMonth, subMonths } from 'date-fns';

import { sumOf } from '@/data/balances';
import { monthEndDate } from '@/data/day';
import type { ListedPayment, PaymentTotal } from '@/data/payments';

export const PERIODS = {
  all: 'common.all',
  this_month: 'facture.ceMois',
  last_month: 'facture.moisDernier',
  '3_months': 'facture.troisMois',
} as const;
export type Period = keyof typeof PERIODS;

const monthsAgo = (today: string, months: number) =>
  format(startOfMonth(subMonths(parseISO(today), months)), 'yyyy-MM-dd');

export const monthStart = (today: string) => monthsAgo(today, 0);

/** The first and the last day of a period; payments dated ahead are in none but "all". */
export function daysOf(period: Period, today: string): { from?: string; to?: string } {
  if (period === 'all') return {};
  if (period === 'last_month') {
    const from = monthsAgo(today, 1);
    return { from, to: monthEndDate(from.slice(0, 7)) };
  }
  return { from: monthsAgo(today, period === 'this_month' ? 0 : 2), to: today };
}

/** What has come in, and how most of it was paid. */
export const figuresOf = (totals: readonly PaymentTotal[]) => ({
  total: sumOf(totals.map(({ amount_mad }) => amount_mad)),
  count: totals.reduce((sum, { payments }) => sum + payments, 0),
  method: totals[0]?.method ?? 'especes',
});

type Dated = Pick<ListedPayment, 'payment_date' | 'month_mad'>;

/** One list, so that only the rows in sight are drawn: each month's heading, then its payments. */
export const withMonths = <P extends Dated>(payments: readonly P[]) =>
  payments.flatMap((payment, index) => {
    const month = payment.payment_date.slice(0, 7);
    const continued = payments[index - 1]?.payment_date.startsWith(month);
    return continued ? [payment] : [{ month, total: payment.month_mad }, payment];
  });
