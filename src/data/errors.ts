import { i18n, t } from '@/i18n';

import { isArabic } from '../../supabase/functions/_shared/arabic.ts';

/** What has a text under another name than the backend's code. */
const KNOWN = [
  ['pe_daily_records_one_arrival', 'apiError.alreadyCheckedIn'],
  ['ALREADY_CHECKED_IN', 'apiError.alreadyCheckedIn'],
  ['pe_daily_records_one_open_nap', 'apiError.napAlreadyInProgress'],
  ['DUPLICATE_INVOICE', 'apiError.duplicateInvoice'],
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
  ['MESSAGES_OFF', 'messagerie.disabledBanner'],
  ['CONTRACT_CHANGED', 'contract.changedMeanwhile'],
  ['BAD_STATE', 'contract.errorCannotSign'],
  ['BAD_SIGNER', 'contract.errorCannotSign'],
  ['invoice_lines_reduction_id_fkey', 'reductions.utiliseeDesactiver'],
  ['school_years_school_id_name_key', 'apiError.yearExists'],
  // Somebody else has just set this price.
  ['level_fees_level_id_fee_type_id_key', 'journal.erreurSauvegarde'],
  ['EMAIL_TAKEN', 'home.emailDejaUtilise'],
  // What data functions answer themselves.
  ['Email required', 'apiError.emailRequired'],
  ['Aucun destinataire', 'apiError.noRecipient'],
  ['Spécialité invalide', 'apiError.BAD_REQUEST'],
  ['Not authenticated', 'apiError.UNAUTHENTICATED'],
  ['User auth_id not found', 'apiError.ACCOUNT_NOT_FOUND'],
  ['Staff not found', 'apiError.ACCOUNT_NOT_FOUND'],
  ['Membre introuvable', 'apiError.ACCOUNT_NOT_FOUND'],
  ['Élève introuvable', 'apiError.NOT_FOUND'],
  ['Contrat déjà signé ou annulé', 'apiError.CONTRACT_STATE'],
  ['Contrat non relançable', 'apiError.contractNotRemindable'],
  ['Seul un contrat annulé ou refusé', 'apiError.contractStillOpen'],
  ['régénération interdite', 'apiError.contractSigned'],
  ['Aucune facture associée', 'apiError.contractWithoutInvoice'],
  // In the database's words.
  ['field overflow', 'apiError.numberTooLarge'],
  ['out of range for type', 'apiError.numberTooLarge'],
  // Behind the name that the client gives it.
  ['NO_ANSWER', 'apiError.NO_ANSWER'],
  // In the words of the sign-in service.
  ['different from the old password', 'apiError.samePassword'],
  ['Password should', 'apiError.weakPassword'],
  ['Password is known', 'apiError.weakPassword'],
  ['rate limit', 'apiError.tooManyTries'],
  ['For security purposes', 'apiError.tooManyTries'],
  ['Error sending', 'apiError.SERVICE_FAILED'],
  ['Auth session missing', 'apiError.UNAUTHENTICATED'],
  ['already been registered', 'home.emailDejaUtilise'],
] as const;

/** One code can read differently from screen to screen: where each keeps its own wording. */
const WORDINGS = ['cantine.err_', 'annonces.err_', 'enfant.archiveErr_', 'moments.err.'] as const;
export type Wording = (typeof WORDINGS)[number];

/** "SLOT_FULL: Ce créneau est complet" → "SLOT_FULL" */
const codeOf = (message: string) => /^[A-Z][A-Z_]+(?=:|$)/.exec(message)?.[0];

/** The row stands already, with other content than this try would have given it. */
export const isAlreadySent = (message: string) => codeOf(message) === 'ALREADY_SENT';

/** The person may not know of the row: that it is not found says nothing. */
export const isDenied = (message: string) => codeOf(message) === 'ACCESS_DENIED';

/** Of a row that an earlier try stored and that was cancelled, refused or used up since. */
export const cancelledId = (message: string | null) =>
  /^CANCELLED_SINCE: (.+)/.exec(message ?? '')?.[1];

/** The direction has given the person another password, or the session was ended elsewhere. */
export const isSessionOver = (message: string) => message.includes('Auth session missing');

/** There is no such row, or none that this person may read. A link can lack the id, too. */
export const isMissing = (message: string) =>
  /single JSON object|input syntax for type uuid/.test(message) ||
  codeOf(message)?.endsWith('NOT_FOUND') === true;

/** The answer did not come in time: the backend may have done its work. */
export const isUnanswered = (message: string) => message.includes('NO_ANSWER');

/** How the client, browsers and phones report a request that got no answer. */
export const isOffline = (message: string) =>
  isUnanswered(message) ||
  /failed to fetch|fetch failed|network request failed|networkerror|load failed|^network$/i.test(
    message,
  );

/**
 * The backend's own words, which tell nothing to a person. None that a file of theirs is likely to have in its name: a
 * refused "signature.pdf" is told by it.
 */
const ENGINE =
  /^$|^error |violates|deadlock|duplicate key|permission denied|invalid input|does not exist|timeout|timed out|out of range|json object|schema cache|could not|cannot|jwt|syntax|null value|too long|too many conn|upload failed|invalid ?signature|signature verification|object not found|exceeded|not supported|internal server|database (\w+ )?error|gateway|upstream|unavailable|non-2xx|<html|http \d/i;

/** What a person reads of an error that a data function answered; first in the screen's own words. */
export function errorText(message: string, wording?: Wording): string {
  const code = codeOf(message);
  const told = (place: string) => i18n.exists(`${place}${code}`);
  if (code && wording && told(wording)) return i18n.t(`${wording}${code}` as 'common.error');
  const known = KNOWN.find(([name]) => message.includes(name));
  if (known) return t(known[1]);
  const place = code && ['apiError.', ...WORDINGS].find(told);
  if (place) return i18n.t(`${place}${code}` as 'common.error');
  if (isOffline(message)) return t('common.offline');
  if (isMissing(message)) return t('apiError.NOT_FOUND');
  const isForeign = i18n.language === 'ar' && !isArabic(message);
  return isForeign || ENGINE.test(message) ? t('common.error') : message.replace(/^[A-Z_]+: /, '');
}

/** The same of a failed load, which cannot have stored anything. */
export const loadErrorText = (message: string) =>
  isUnanswered(message) ? t('common.noAnswer') : errorText(message);
