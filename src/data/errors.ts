import { t } from '@/i18n';

/** What the backend calls it, and how the app words it. */
const KNOWN = [
  ['pe_daily_records_one_arrival', 'apiError.alreadyCheckedIn'],
  ['pe_daily_records_one_open_nap', 'apiError.napAlreadyInProgress'],
  ['DUPLICATE_INVOICE', 'apiError.duplicateInvoice'],
  ['invoices_one_per_child_and_period', 'apiError.duplicateInvoice'],
  ['INVOICE_HAS_PAYMENTS', 'apiError.cannotCancelWithPayments'],
  ['INVOICE_NOT_FOUND', 'apiError.invoiceNotFound'],
  ['INVOICE_CANCELLED', 'apiError.invoiceCancelled'],
  ['INVOICE_ALREADY_PAID', 'apiError.invoiceAlreadyPaid'],
  ['AMOUNT_EXCEEDS_REMAINING', 'apiError.amountExceedsRemaining'],
  ['AMOUNT_FULLY_COVERED', 'apiError.amountFullyCovered'],
  ['CLASS_HAS_STUDENTS', 'apiError.cannotDeleteClassWithStudents'],
  ['NO_SCHOOL_YEAR', 'apiError.noActiveSchoolYear'],
  ['DOSSIER_NOT_FOUND', 'apiError.dossierNotFound'],
  ['PICKUP_NOT_ACTIVE', 'pickup.noLongerActive'],
  ['CONTRACT_CHANGED', 'contract.changedMeanwhile'],
  ['Contrat non signable', 'contract.errorCannotSign'],
  ['Signataire non autorisé', 'contract.errorCannotSign'],
  ['invoice_lines_reduction_id_fkey', 'reductions.utiliseeDesactiver'],
] as const;

/** How browsers and phones report a request that got no answer. */
export const isOffline = (message: string) =>
  /failed to fetch|fetch failed|network request failed|networkerror|load failed|abort/i.test(
    message,
  );

/** What a person reads of an error that a data function answered. */
export function errorText(message: string): string {
  const known = KNOWN.find(([code]) => message.includes(code));
  if (known) return t(known[1]);
  if (isOffline(message)) return t('common.offline');
  return message.replace(/^[A-Z_]+: /, '') || t('common.error');
}
