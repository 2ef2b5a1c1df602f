import { isOffline } from '@/data/errors';
import { fetchInvoiceById, type InvoiceDetail } from '@/data/invoices';
import { createPaymentRecord } from '@/data/payments';
import { ok, type Result } from '@/data/result';

type Payment = Parameters<typeof createPaymentRecord>[0];
type Recorded = InvoiceDetail['payments'][number];

/**
 * Records one payment of an invoice. When the answer to a try got lost, the money may be in the
 * books all the same: the next try looks there before it sends anything.
 */
export function paymentSender({ id, payments }: Pick<InvoiceDetail, 'id' | 'payments'>) {
  const before = new Set(payments.map((payment) => payment.id));
  let unanswered = false;

  return async function send(payment: Payment): Promise<Result<Recorded>> {
    if (unanswered) {
      const invoice = await fetchInvoiceById(id);
      if (invoice.error !== null) return invoice;
      const arrived = invoice.data.payments.find(
        (one) => !before.has(one.id) && one.received_by === payment.received_by,
      );
      if (arrived) return ok(arrived);
    }
    const answer = await createPaymentRecord(payment);
    unanswered = answer.error !== null && isOffline(answer.error);
    return answer;
  };
}
