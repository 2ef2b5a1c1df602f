import { phoneOf } from '@/data/families';
import type { OverdueInvoice } from '@/data/invoices';
import { logReminderSent, type ReminderChannel, sendManualReminder } from '@/data/reminders';
import { openExternalUrl } from '@/device/links';
import { callLink, firstNumber } from '@/device/phoneNumber';
import { t } from '@/i18n';
import { getSchoolId, getUserId } from '@/session/useAuth';

import { hasNumber } from './overdue';

/** A call has no text. */
export type WrittenChannel = Exclude<ReminderChannel, 'call'>;

/** With the country code and without its "+". A number without one is Moroccan. */
export function phoneE164(phone: string): string {
  const first = firstNumber(phone);
  const digits = first.replace(/^((?:\+|00).*)\(0\)/, '$1').replace(/\D/g, '');
  if (first.startsWith('+')) return digits;
  return digits.startsWith('00') ? digits.slice(2) : digits.replace(/^0/, '212');
}

type Family = { id: string; phone: string; invoiceIds: string[] };

function byFamily(invoices: readonly OverdueInvoice[]): Family[] {
  const families = new Map<string, Family>();
  for (const { id, family_id, families: family } of invoices) {
    const known = families.get(family_id);
    if (known) known.invoiceIds.push(id);
    else families.set(family_id, { id: family_id, phone: phoneOf(family), invoiceIds: [id] });
  }
  return [...families.values()];
}

const log = (family: Family, channel: ReminderChannel, message: string | null) =>
  logReminderSent({
    school_id: getSchoolId(),
    family_id: family.id,
    invoice_ids: family.invoiceIds,
    channel,
    message,
    sent_by: getUserId(),
  });

export type Sent = {
  /** The invoices of the families that have been reminded. */
  reminded: string[];
  /** How many notifications went out in the app: one for each invoice. */
  notified: number;
  /** Chosen families that have not been reminded. */
  left: number;
  /** Some may have been reminded all the same. */
  error: string | null;
};

/**
 * Reminds families of their invoices. In a messenger the person still presses "send"; a WhatsApp
 * chat takes one family at a time.
 */
export async function sendReminders(
  channel: WrittenChannel,
  invoices: readonly OverdueInvoice[],
  text: string,
): Promise<Sent> {
  const families = byFamily(invoices);
  const outcome = (reached: Family[], error: string | null, notified = 0): Sent => ({
    reminded: reached.flatMap(({ invoiceIds }) => invoiceIds),
    notified,
    left: families.length - reached.length,
    error,
  });

  if (channel === 'push') {
    const reached = [];
    let notified = 0;
    for (const family of families) {
      const { id, invoiceIds } = family;
      const sent = await sendManualReminder(getSchoolId(), id, invoiceIds, getUserId(), text);
      if (sent.error !== null) return outcome(reached, sent.error, notified);
      if (sent.data > 0) reached.push(family);
      notified += sent.data;
    }
    return outcome(reached, notified > 0 ? null : t('reminders.noAccount'), notified);
  }

  const callable = families.filter(({ phone }) => hasNumber(phone));
  const reached = channel === 'sms' ? callable : callable.slice(0, 1);
  if (reached.length === 0) return outcome([], t('reminders.noPhone'));
  const numbers = reached.map(({ phone }) => phoneE164(phone));
  const address =
    channel === 'sms'
      ? `sms:${numbers.map((number) => `+${number}`).join(',')}?body=`
      : `https://wa.me/${numbers[0]}?text=`;
  // When it does not open, the phone has told why.
  if (!(await openExternalUrl(address + encodeURIComponent(text)))) return outcome([], null);
  const logged = await Promise.all(reached.map((family) => log(family, channel, text)));
  return outcome(reached, logged.find(({ error }) => error !== null)?.error ?? null);
}

export async function callFamily(invoice: OverdueInvoice): Promise<{ error: string | null }> {
  const [family] = byFamily([invoice]);
  const opened = await openExternalUrl(callLink(family!.phone));
  return opened ? log(family!, 'call', null) : { error: null };
}
