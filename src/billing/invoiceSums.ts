import { sumOf } from '@/data/balances';
import type { InvoiceStatus } from '@/data/invoices';
import { isDirection, isParent } from '@/session/roles';

type Payment = { amount_mad: number; status: string };
type Invoice = { total_mad: number; status: string; payments: readonly Payment[] };

/** In dirhams. Only received money counts as paid; what parents declare waits for the school. */
export function invoiceSums({ total_mad, status, payments }: Invoice) {
  const sumWith = (status: string) =>
    sumOf(payments.filter((payment) => payment.status === status).map((one) => one.amount_mad));
  const paid = sumWith('confirme');
  const pending = sumWith('en_attente');
  // Nobody owes a cancelled invoice.
  const due = status === 'annule' ? 0 : total_mad;
  return {
    paid,
    pending,
    remaining: Math.max(0, sumOf([due, -paid])),
    /** What a parent has neither paid nor declared. */
    undeclared: Math.max(0, sumOf([due, -paid, -pending])),
  };
}

/** What a role may do with an invoice as it stands. */
export function invoiceActions(role: string, invoice: Invoice) {
  const { undeclared } = invoiceSums(invoice);
  const direction = isDirection(role);
  const open = invoice.status !== 'paye' && invoice.status !== 'annule';
  return {
    declare: isParent(role) && open && undeclared > 0,
    record: direction && open,
    /** Confirm or refuse what parents declare. */
    decide: direction,
    takeBack: direction && invoice.payments.some(({ status }) => status === 'confirme'),
    cancel: direction && invoice.status === ('en_attente' satisfies InvoiceStatus),
  };
}
