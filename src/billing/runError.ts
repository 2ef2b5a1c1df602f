import type { AutoInvoiceError } from '@/data/autoInvoices';
import { i18n } from '@/i18n';
import { beginning, leftToRight } from '@/i18n/leftToRight';

/** What a run has not billed, in the reader's language where the backend tells its kind. */
export function runErrorText({ error, kind, name, year, month, ...details }: AutoInvoiceError) {
  const key = `autoInvoice.erreur_${kind}`;
  if (!i18n.exists(key)) return error;
  const reason = i18n.t(key as 'common.error', {
    ...details,
    year: year && leftToRight(year),
    month: month && leftToRight(month),
  });
  return name ? beginning(name, ` : ${reason}`) : reason;
}
