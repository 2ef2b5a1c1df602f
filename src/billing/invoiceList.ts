import { sumOf } from '@/data/balances';
import { type InvoiceRow, type InvoiceStatus, invoiceStudentName } from '@/data/invoices';
import { finds } from '@/i18n/fold';

type Sums = Pick<InvoiceRow, 'status' | 'total_mad'>;

const totalOf = (invoices: readonly Sums[]) => sumOf(invoices.map(({ total_mad }) => total_mad));

/** Beside what the school has received altogether: every invoice counts, also those not yet due. */
export function schoolSums(invoices: readonly Sums[], paid: number) {
  const invoiced = totalOf(invoices);
  const remaining = Math.max(0, sumOf([invoiced, -paid]));
  return {
    invoiced,
    remaining,
    /** From 0 to 1. */
    paidShare: invoiced > 0 ? Math.min(1, paid / invoiced) : 0,
    dueShare: invoiced > 0 ? remaining / invoiced : 0,
    overdue: invoices.filter(({ status }) => status === 'en_retard').length,
  };
}

/** An invoice paid in part counts as unpaid in full. */
export function listSums(invoices: readonly Sums[]) {
  const invoiced = totalOf(invoices);
  const paid = totalOf(invoices.filter(({ status }) => status === 'paye'));
  return { invoiced, paid, unpaid: sumOf([invoiced, -paid]) };
}

const URGENCY = ['en_retard', 'partiel', 'en_attente', 'paye'];

/** Equal ones stay in the order in which they come: the newest first. */
export const mostUrgentFirst = <I extends Pick<InvoiceRow, 'status'>>(invoices: readonly I[]) =>
  [...invoices].sort((a, b) => URGENCY.indexOf(a.status) - URGENCY.indexOf(b.status));

export type InvoiceSort = 'recent' | 'overdue' | 'amount';
export type InvoiceFilter = { status: InvoiceStatus | 'all'; query: string; sort: InvoiceSort };

export function listedInvoices(
  invoices: readonly InvoiceRow[],
  { status, query, sort }: InvoiceFilter,
): readonly InvoiceRow[] {
  const found = invoices.filter(
    (invoice) =>
      (status === 'all' || invoice.status === status) &&
      finds(
        query,
        [
          invoice.families?.father_name,
          invoice.families?.mother_name,
          invoice.billed_parent_name,
        ].join(' '),
        invoiceStudentName(invoice),
        invoice.invoice_number,
      ),
  );
  if (sort === 'overdue') return mostUrgentFirst(found);
  return sort === 'amount' ? found.sort((a, b) => b.total_mad - a.total_mad) : found;
}
