/*
 * Reminds parents of invoices through notifications in the app, and keeps the school's reminder
 * settings and log. `sendManualReminder` checks the family's account, then lets `remind` notify
 * and update each invoice, and finally logs the whole round once. Some reminders may fail while
 * others go out, so its answer is a count.
 */
import { t } from '@/i18n';

import { supabase } from './client';
import type { Tables, TablesInsert } from './database.types';
import { type Answered, done, failed, ok, type Result, wrap } from './result';
import { configGroup } from './schoolConfig';

/**
 * The pair reads and writes the same columns, so a new setting needs to be named only here.
 */
export const [fetchReminderConfig, updateReminderConfig] = configGroup(
  'reminder_j_minus_3_enabled',
  'reminder_j_plus_1_enabled',
  'reminder_j_plus_7_enabled',
  'reminder_j_plus_15_enabled',
  'reminder_j_plus_30_enabled',
  'reminder_popup_enabled',
  'reminder_popup_threshold_days',
  'reminder_popup_frequency',
  'reminder_popup_snooze_hours',
  'reminder_banner_enabled',
  'parent_billing_visible',
  'auto_send_credentials',
);
export type ReminderConfig = Answered<typeof fetchReminderConfig>;

export type ReminderChannel = 'push' | 'sms' | 'whatsapp' | 'call';

/**
 * `reminder_count` is part of it because `remind` writes back the count it was given plus one.
 */
type Billed = Pick<
  Tables<'invoices'>,
  'id' | 'invoice_number' | 'total_mad' | 'period' | 'reminder_count'
>;

/** "Facture F2027-00012 — 1500 MAD (2027-01)" */
const wordsFor = ({ invoice_number, total_mad, period }: Billed) =>
  `${t('notif.facture')} ${invoice_number} — ${total_mad} MAD${period ? ` (${period})` : ''}`;

async function remind(schoolId: string, parentId: string, invoice: Billed, text: string) {
  const notified = await done(
    supabase.rpc('create_notification', {
      p_school_id: schoolId,
      p_user_id: parentId,
      p_title: t('notif.rappelPaiement'),
      p_body: text || wordsFor(invoice),
      p_module: 'facturation',
      p_entity_type: 'invoice',
      p_entity_id: invoice.id,
      p_notification_type: 'payment_reminder',
      p_action_url: `/(screens)/facturation-detail?invoiceId=${invoice.id}`,
      p_is_urgent: true,
    }),
  );
  // The invoice is marked only once the notification exists; a failed attempt leaves its count and
  // date alone.
  if (notified.error === null) {
    await supabase
      .from('invoices')
      .update({
        last_reminder_at: new Date().toISOString(),
        reminder_count: invoice.reminder_count + 1,
      })
      .eq('id', invoice.id);
  }
  return notified;
}

/**
 * Reminds a family in the app of some of its invoices. Answers how many reminders went out: none
 * for a family without an account, or with a blocked one.
 */
export async function sendManualReminder(
  schoolId: string,
  familyId: string,
  invoiceIds: string[],
  sentBy: string,
  message?: string | null,
): Promise<Result<number>> {
  const [family, invoices] = await Promise.all([
    wrap(
      supabase
        .from('families')
        .select('parent:users!families_parent_user_id_fkey(id, status)')
        .eq('id', familyId)
        .single(),
    ),
    wrap(
      supabase
        .from('invoices')
        .select('id, invoice_number, total_mad, period, reminder_count')
        .in('id', invoiceIds),
    ),
  ]);
  if (family.error !== null) return family;
  if (invoices.error !== null) return invoices;
  const { parent } = family.data;
  // Also true when the family has no parent account, as the status is then undefined.
  if (parent?.status !== 'actif') return ok(0);

  // A missing or blank message becomes empty text, for which `remind` puts each invoice's own
  // words.
  const text = message?.trim() ?? '';
  // Each call answers with its own result, so one failed notification does not hold up the others.
  const sent = await Promise.all(
    invoices.data.map((invoice) => remind(schoolId, parent.id, invoice, text)),
  );
  const count = sent.filter(({ error }) => error === null).length;
  // With no invoices found the answer is 0; if every reminder failed, it is the first error.
  if (count === 0) return sent[0]?.error ? failed(sent[0].error) : ok(0);
  // One entry covers the round, however many invoices it had. A null message means that the
  // standard words were used.
  await logReminderSent({
    school_id: schoolId,
    family_id: familyId,
    invoice_ids: invoiceIds,
    channel: 'push',
    message: text || null,
    sent_by: sentBy,
  });
  return ok(count);
}

/**
 * Answers with the stored row, including what the database filled in.
 */
export const logReminderSent = (
  reminder: Pick<
    TablesInsert<'reminder_messages'>,
    'school_id' | 'family_id' | 'invoice_ids' | 'message' | 'sent_by'
  > & { channel: ReminderChannel },
) => wrap(supabase.from('reminder_messages').insert(reminder).select().single());

/**
 * Newest first; without a family id, or with an empty one, for the whole school.
 */
export const fetchReminderHistory = (schoolId: string, familyId?: string | null) => {
  const reminders = supabase
    .from('reminder_messages')
    .select()
    .eq('school_id', schoolId)
    .order('created_at', { ascending: false });
  // The query is sent only when awaited, so the filter can still be added after the sorting.
  return wrap(familyId ? reminders.eq('family_id', familyId) : reminders);
};
