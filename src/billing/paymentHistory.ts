import { format, parseISO, startOfMonth, subMonths } from 'date-fns';

import { sumOf } from '@/data/balances';
import { monthEndDate } from '@/data/day';
import { invoiceFamilyName } from '@/data/invoices';
import type { PaymentMethod, PaymentRow } from '@/data/payments';
import { finds } from '@/i18n/fold';

export const PERIODS = {
  all: 'common.all',
  this_month: 'facture.ceMois',
  last_month: 'facture.moisDernier',
  '3_months': 'facture.troisMois',
} as const;
export type Period = keyof typeof PERIODS;

export type Filter = { method: PaymentMethod | null; period: Period; query: string };

const monthsAgo = (today: string, months: number) =>
  format(startOfMonth(subMonths(parseISO(today), months)), 'yyyy-MM-dd');

function isWithin(period: Period, day: string, today: string) {
  if (period === 'all') return true;
  if (period === 'last_month') {
    const first = monthsAgo(today, 1);
    return day >= first && day <= monthEndDate(first.slice(0, 7));
  }
  return day >= monthsAgo(today, period === 'this_month' ? 0 : 2) && day <= today;
}

export const payerOf = ({ families, invoices }: Pick<PaymentRow, 'families' | 'invoices'>) =>
  invoiceFamilyName({ families, billed_parent_name: invoices?.billed_parent_name ?? null });

export const filterPayments = (
  payments: readonly PaymentRow[],
  { method, period, query }: Filter,
  today: string,
) =>
  payments.filter(
    (payment) =>
      (method === null || payment.method === method) &&
      isWithin(period, payment.payment_date, today) &&
      finds(query, payerOf(payment), payment.invoices?.invoice_number),
  );

type Paid = Pick<PaymentRow, 'payment_date' | 'amount_mad' | 'method'>;

const totalOf = (payments: readonly Paid[]) => sumOf(payments.map(({ amount_mad }) => amount_mad));

/** What has come in since the first of the month, and how most of it was paid. */
export function monthFigures(payments: readonly Paid[], today: string) {
  const first = monthsAgo(today, 0);
  const received = payments.filter(({ payment_date }) => payment_date >= first);
  const uses = new Map<string, number>();
  for (const { method } of received) uses.set(method, (uses.get(method) ?? 0) + 1);
  // The sort keeps the newest payment's method first among equals.
  const [most] = [...uses].sort(([, a], [, b]) => b - a);
  return { total: totalOf(received), count: received.length, method: most?.[0] ?? 'especes' };
}

/** Newest month first, as the payments come. */
export function groupByMonth<P extends Paid>(payments: readonly P[]) {
  const months = new Map<string, P[]>();
  for (const payment of payments) {
    const month = payment.payment_date.slice(0, 7);
    const group = months.get(month);
    if (group) group.push(payment);
    else months.set(month, [payment]);
  }
  return [...months].map(([month, data]) => ({ month, data, total: totalOf(data) }));
}
