import type { TFunction } from 'i18next';

import { sumOf } from '@/data/balances';
import { phoneOf } from '@/data/families';
import { invoiceFamilyName, invoiceStudentName, type OverdueInvoice } from '@/data/invoices';
import type { ReminderChannel } from '@/data/reminders';
import { finds } from '@/i18n/fold';
import { T } from '@/theme/tokens';

import { formatAmount } from './amounts';

export function overdueColor(days: number): string {
  if (days > 30) return '#C0392B';
  return days > 15 ? T.red : T.orange;
}

/** How long invoices are overdue, in days. */
export const DELAYS = {
  upTo15: { from: 1, to: 15, label: 'reminders.upTo15' },
  upTo30: { from: 16, to: 30, label: 'reminders.upTo30' },
  over30: { from: 31, to: Infinity, label: 'reminders.over30' },
} as const;
export type Delay = keyof typeof DELAYS;

export const filterOverdue = (
  invoices: readonly OverdueInvoice[],
  delay: Delay | null,
  query: string,
) =>
  invoices.filter(
    (invoice) =>
      (delay === null ||
        (invoice.days_overdue >= DELAYS[delay].from && invoice.days_overdue <= DELAYS[delay].to)) &&
      finds(query, invoiceFamilyName(invoice), invoiceStudentName(invoice), invoice.invoice_number),
  );

export const totalDue = (invoices: readonly Pick<OverdueInvoice, 'remaining_mad'>[]) =>
  sumOf(invoices.map(({ remaining_mad }) => remaining_mad));

export const familiesOf = (invoices: readonly Pick<OverdueInvoice, 'family_id'>[]) =>
  new Set(invoices.map(({ family_id }) => family_id));

/** Where there is no number, people write "-" or "aucun". */
export const hasNumber = (phone: string) => /\d/.test(phone);

/** A WhatsApp chat takes one family at a time: the next one that has a number. */
export function readersOf(channel: ReminderChannel, invoices: readonly OverdueInvoice[]) {
  if (channel !== 'whatsapp') return invoices;
  const next = invoices.find(({ families }) => hasNumber(phoneOf(families)));
  return invoices.filter(({ family_id }) => family_id === next?.family_id);
}

/**
 * What the director is offered to send. Several families read the same text, so it tells none of
 * them what the others owe.
 */
export function reminderText(invoices: readonly OverdueInvoice[], t: TFunction): string {
  const [first, second] = invoices;
  if (!first || familiesOf(invoices).size > 1) return t('reminders.templateGeneric');
  const days = Math.max(...invoices.map(({ days_overdue }) => days_overdue));
  const amount = formatAmount(totalDue(invoices));
  if (second) return t('reminders.templateBulk', { count: invoices.length, days, amount });
  return t('reminders.templateDefault', {
    name: invoiceFamilyName(first),
    number: first.invoice_number,
    amount,
    days,
  });
}
