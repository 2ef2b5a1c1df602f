import { sumOf } from '@/data/balances';
import type { InvoiceStatus, InvoiceTotal } from '@/data/invoices';

type Totals = readonly InvoiceTotal[];

const invoicedIn = (totals: Totals) => sumOf(totals.map(({ total_mad }) => total_mad));

/** How many invoices have a status, or how many there are. */
export const countOf = (totals: Totals, status?: InvoiceStatus) =>
  totals.reduce((sum, one) => (status && one.status !== status ? sum : sum + one.invoices), 0);

/** Beside what the school has received altogether: every invoice counts, also those not yet due. */
export function schoolSums(totals: Totals, paid: number) {
  const invoiced = invoicedIn(totals);
  const remaining = Math.max(0, sumOf([invoiced, -paid]));
  return {
    invoiced,
    remaining,
    /** From 0 to 1. */
    paidShare: invoiced > 0 ? Math.min(1, paid / invoiced) : 0,
    dueShare: invoiced > 0 ? remaining / invoiced : 0,
    overdue: countOf(totals, 'en_retard'),
  };
}

/** An invoice paid in part counts as unpaid in full. */
export function listSums(totals: Totals) {
  const invoiced = invoicedIn(totals);
  const paid = invoicedIn(totals.filter(({ status }) => status === 'paye'));
  return { invoiced, paid, unpaid: sumOf([invoiced, -paid]) };
}
