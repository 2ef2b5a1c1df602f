/*
 * Records, decides on and lists the payments of a school. New ones go through a database function
 * that answers with an id, by which the full row is then read. A declared payment waits as
 * `en_attente` until `confirmPayment` makes it `confirme` or `rejectPayment` makes it `annule`.
 * These changes, and the taking back of a payment, go through `orStands` or `orGone`, so a failed
 * call is judged by the state in which the row stands.
 */
import { readBase64 } from '@/device/fileTransfer';

import { supabase } from './client';
import type { Tables } from './database.types';
import { localDay } from './day';
import { orGone, orStands, standing } from './once';
import {
  allPages,
  type Answered,
  changed,
  counted,
  done,
  failed,
  mapped,
  parameters,
  record,
  type Result,
  wrap,
} from './result';
import { configGroup, readConfig } from './schoolConfig';
import { uploadSigned } from './signedFiles';

export type PaymentMethod = 'especes' | 'cheque' | 'virement' | 'versement';
type Payment = Tables<'payments'>;
type NewPayment = {
  /**
   * A retry must send the same id again: by it the payment is taken only once.
   */
  id?: string;
  invoice_id: string;
  family_id: string;
  school_id: string;
  amount_mad: number;
  method: PaymentMethod;
  payment_date?: string;
  reference?: string | null;
  notes?: string | null;
};

/**
 * A payment without a date gets the current day, one that has a date keeps it. The generic type
 * carries along the fields that only one kind of payment has, such as `received_by`.
 */
const dated = <T extends NewPayment>(payment: T) =>
  parameters({ ...payment, payment_date: payment.payment_date ?? localDay() });

/**
 * Works in two steps, so an error does not prove that nothing was stored: the payment may stand
 * while reading it back failed.
 */
async function paymentMade(
  request: Promise<Result<{ payment_id?: string }>>,
  otherwise: string,
): Promise<Result<Payment>> {
  const made = await request;
  if (made.error !== null) return made;
  // A call that succeeds without naming a payment leaves no row to read, so it counts as failed,
  // with the caller's words.
  if (!made.data?.payment_id) return failed(otherwise);
  return wrap(supabase.from('payments').select().eq('id', made.data.payment_id).single());
}

/** Money that the school has received. */
export const createPaymentRecord = (payment: NewPayment & { received_by: string }) =>
  paymentMade(
    record(supabase.rpc('rpc_create_payment', dated(payment))),
    'Payment creation failed',
  );

/** What a parent says to have paid; it waits for the school. */
export const declarePayment = (
  payment: NewPayment & { declared_by: string; receipt_url?: string | null },
) =>
  paymentMade(
    record(supabase.rpc('rpc_declare_payment', dated(payment))),
    'Payment declaration failed',
  );

/** Rejects when the file cannot be read. */
export async function uploadPaymentReceipt(
  schoolId: string,
  fileKey: string,
  uri: string,
  contentType: string,
): Promise<Result<string>> {
  // A PDF is named by its type whatever its address says. Otherwise the ending counts, in the case
  // it was written: `scan.PNG` gives `PNG`, and an address that does not end in a dot with letters
  // or digits gives `jpg`.
  const extension =
    contentType === 'application/pdf' ? 'pdf' : (/\.([a-z0-9]+)$/i.exec(uri)?.[1] ?? 'jpg');
  // The file is read before the upload begins, so one that cannot be read sends nothing.
  return uploadSigned(
    'payment-receipts',
    `payment-receipts/${schoolId}/${fileKey}.${extension}`,
    await readBase64(uri),
    contentType,
  );
}

/**
 * With a limit this answers the newest confirmed payments up to that number, without one all of
 * them, page by page. A limit of 0 counts as none.
 */
export function fetchPayments(
  schoolId: string,
  method?: PaymentMethod | null,
  limit?: number | null,
) {
  const page = (from: number, to: number) => {
    // The id settles the order of payments with the same date and moment. Without it a row could
    // appear on two pages or on none. The exact count is asked for only when all pages are
    // fetched.
    const rows = supabase
      .from('payments')
      .select(
        '*, families(father_name, mother_name), invoices(invoice_number, billed_parent_name)',
        { count: limit ? undefined : 'exact' },
      )
      .eq('school_id', schoolId)
      .eq('status', 'confirme')
      .order('payment_date', { ascending: false })
      .order('created_at', { ascending: false })
      .order('id')
      .range(from, to);
    return method ? rows.eq('method', method) : rows;
  };
  // Both ends of a range are included, so a limit of 20 asks for rows 0 to 19.
  return limit ? wrap(page(0, limit - 1)) : allPages(page);
}
export type PaymentRow = Answered<typeof fetchPayments>[number];

/** What has come in by each method since a day, the most used one first. */
export const fetchPaymentTotals = (schoolId: string, from: string) =>
  wrap(supabase.rpc('get_payment_totals', parameters({ school_id: schoolId, from })));
export type PaymentTotal = Answered<typeof fetchPaymentTotals>[number];

type PaymentFilter = {
  /**
   * Null stands for every method: it is turned into undefined, which leaves the parameter out of
   * the request.
   */
  method: PaymentMethod | null;
  /** Days; without one the list is open on that side. */
  from?: string;
  to?: string;
  query: string;
};

/** A page of what the school has received, behind the last payment shown. */
export const fetchPaymentPage = (
  schoolId: string,
  { method, from, to, query }: PaymentFilter,
  limit: number,
  last?: { id: string },
) =>
  wrap(
    supabase.rpc('list_payments', {
      p_school_id: schoolId,
      p_limit: limit,
      p_after: last?.id,
      p_method: method ?? undefined,
      p_from: from,
      p_to: to,
      p_query: query.trim(),
    }),
  );
export type ListedPayment = Answered<typeof fetchPaymentPage>[number];

export const fetchPendingPayments = (schoolId: string) =>
  wrap(supabase.rpc('fetch_pending_payments_with_types', { p_school_id: schoolId }));
export type PendingPaymentDeclaration = Answered<typeof fetchPendingPayments>[number];

export const fetchPendingPaymentsCount = (schoolId: string) =>
  counted(
    supabase
      .from('payments')
      .select('id', { count: 'exact', head: true })
      .eq('school_id', schoolId)
      .eq('status', 'en_attente'),
  );

/**
 * A query runs only once it is awaited, so `standing` can be handed over here and costs no request
 * when the confirmation succeeds. If it fails, a payment that is confirmed anyway counts as done,
 * while a refused one keeps the error.
 */
export const confirmPayment = (paymentId: string) =>
  orStands(
    done(supabase.rpc('rpc_confirm_payment', { p_payment_id: paymentId })),
    standing('payments', paymentId, 'confirme'),
  );

/** Only what still waits can be refused: meanwhile somebody else may have confirmed it. */
export const rejectPayment = (paymentId: string): Promise<Result<null>> =>
  mapped(
    orStands(
      changed(
        supabase
          .from('payments')
          .update({ status: 'annule', updated_at: new Date().toISOString() })
          .eq('id', paymentId)
          .eq('status', 'en_attente')
          .select('id'),
      ),
      standing('payments', paymentId, 'annule'),
    ),
    () => null,
  );

/** Takes a confirmed payment back. A second press must find it gone, or it would take back the one before. */
export const cancelPayment = (paymentId: string) =>
  orGone(
    done(supabase.rpc('rpc_cancel_payment', { p_payment_id: paymentId })),
    standing('payments', paymentId, 'confirme'),
  );

export async function fetchParentPaymentDeclarationEnabled(schoolId: string): Promise<boolean> {
  const { data } = await readConfig(schoolId, ['parent_payment_declaration_enabled']);
  // A setting that is missing or could not be read counts as switched on. Only a stored false
  // turns declarations off.
  return data?.parent_payment_declaration_enabled ?? true;
}

/** Where parents send their money. */
export const [fetchBankInfo, updateBankInfo] = configGroup(
  'bank_name',
  'bank_rib',
  'bank_account_holder',
);
export type BankInfo = Answered<typeof fetchBankInfo>;
