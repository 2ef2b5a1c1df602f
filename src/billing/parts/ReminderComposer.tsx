/*
 * Lets the user read and edit a reminder before it is sent to the families of overdue invoices.
 * The parent owns the reminder, and its presence opens the sheet; each edit goes up through
 * onText. Sending can succeed for some families and fail for others, so the result is judged first
 * by who was reminded and then by the error.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput, View } from 'react-native';

import { errorText } from '@/data/errors';
import { invoiceFamilyName, type OverdueInvoice } from '@/data/invoices';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { Field, FormSheet, Icon, type IconName, showToast, useOneAction } from '@/ui';

import { familiesOf, readersOf } from '../overdue';
import { type Sent, sendReminders, type WrittenChannel } from '../sendReminders';

/**
 * The text is one for all the invoices, whatever their number.
 */
export type Reminder = { channel: WrittenChannel; invoices: OverdueInvoice[]; text: string };

type Props = {
  reminder: Reminder | null;
  onText: (text: string) => void;
  onClose: () => void;
  /** Tells the invoices of the families that have been reminded. */
  onSent: (invoiceIds: string[]) => void;
};

/**
 * The satisfies check asks for exactly one entry per channel, so a new channel without an icon
 * does not compile, while the const assertion keeps the icon names as literals.
 */
const ICONS = {
  whatsapp: { name: 'logo-whatsapp', color: T.green },
  sms: { name: 'chatbubble-outline', color: T.blue },
  push: { name: 'notifications-outline', color: T.purple },
} as const satisfies Record<WrittenChannel, { name: IconName; color: string }>;

/** The last look at a reminder before it goes out. */
export function ReminderComposer({ reminder, onText, onClose, onSent }: Props) {
  const { t } = useTranslation();
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ tell: setProblem });
  // The component remains mounted when the sheet is hidden, so the message has to be cleared here
  // or it would greet the next reminder.
  const close = () => {
    setProblem(null);
    onClose();
  };

  // Push reports how many were notified, while SMS can only say that the message was opened for
  // sending. What is left over is WhatsApp: with 2 still left the text announces the next ones,
  // with 0 it says that all is done.
  const success = (channel: WrittenChannel, { notified, left }: Sent) => {
    if (channel === 'push') return t('reminders.sentCount', { count: notified });
    if (channel === 'sms') return t('reminders.smsOpened');
    return left > 0 ? t('reminders.waNext', { count: left }) : t('reminders.waDone');
  };
  const send = ({ channel, invoices, text }: Reminder) =>
    run('send', async () => {
      const sent = await sendReminders(channel, invoices, text);
      // With nobody reminded, the text stays for another try.
      if (sent.reminded.length === 0) return sent;
      // Some were reminded, so the outcome goes to a toast, which does not depend on the sheet
      // staying open. A failure part of the way is told in the same manner.
      if (sent.error === null) showToast(success(channel, sent));
      else showToast(errorText(sent.error), 'error');
      // Passes on the reminded invoices alone, also after a partial failure, so that the parent
      // does not count the others as done.
      onSent(sent.reminded);
      // Any error has been shown by now; returning it as well would have run tell it a second
      // time.
      return { error: null };
    });

  // The heading is based on the invoices that readersOf picks for this channel, which need not be
  // all of the reminder's. The number shown is that of families, not of invoices.
  const read = reminder ? readersOf(reminder.channel, reminder.invoices) : [];
  const readers = familiesOf(read);
  // Undefined when nobody can be reached, hence the check before the name is read.
  const [next] = read;
  return (
    <FormSheet
      visible={reminder !== null}
      onClose={close}
      title={t('reminders.composeTitle')}
      running={running !== null}
      problem={problem}
      action={{
        icon: 'send',
        label: t('reminders.send'),
        disabled: !reminder?.text.trim(),
        // The check also narrows the type, as send needs a reminder that is not null.
        onPress: () => reminder && send(reminder),
      }}
    >
      {reminder && (
        <>
          <View style={styles.head}>
            <Icon {...ICONS[reminder.channel]} size={28} />
            <Text style={styles.hint}>
              {readers.size > 1
                ? t('reminders.composeBulk', { count: readers.size })
                : inLine(next && invoiceFamilyName(next), t('reminders.composeSingle'))}
            </Text>
          </View>
          <Field title={t('reminders.message')}>
            <TextInput
              multiline
              accessibilityLabel={t('reminders.message')}
              placeholder={t('reminders.templateGeneric')}
              placeholderTextColor={T.placeholder}
              editable={running === null}
              value={reminder.text}
              onChangeText={onText}
              style={styles.input}
            />
          </Field>
          <Text style={styles.hint}>{t('reminders.composeHint')}</Text>
        </>
      )}
    </FormSheet>
  );
}

/**
 * The hint may shrink so that it wraps beside the icon and does not run off the edge. On Android a
 * multiline input needs textAlignVertical to begin at the top.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  hint: { flexShrink: 1, fontSize: 14, lineHeight: 20, color: ink(T.placeholder) },
  input: {
    minHeight: 120,
    marginBottom: 8,
    padding: 14,
    borderRadius: R.cell,
    fontSize: 16,
    lineHeight: 22,
    textAlignVertical: 'top',
    color: T.label,
    backgroundColor: T.bg,
  },
});
