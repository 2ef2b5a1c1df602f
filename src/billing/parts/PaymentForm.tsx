/*
 * Takes in a payment for one invoice and has it recorded. The method, date, reference and notes
 * live with the parent and go back to it piece by piece through onChange, so they can outlast this
 * form, while the typed sum is kept here. A press on the footer button checks the sum against what
 * remains, sends the record and then either reports the booked sum or has the invoice reloaded.
 * For a bank transfer the form also shows the school's account, ready to be copied.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import { type InvoiceDetail, invoiceFamilyName } from '@/data/invoices';
import { isOffline } from '@/data/errors';
import { type BankInfo, createPaymentRecord, type PaymentMethod } from '@/data/payments';
import { copyText } from '@/device/clipboard';
import { inLine } from '@/i18n/leftToRight';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  AccountNumber,
  Button,
  DatePickerField,
  Field,
  FormScroll,
  Pills,
  showToast,
  SumField,
  TextField,
  useNow,
  useOneAction,
} from '@/ui';

import { mad, readAmount } from '../amounts';
import { formatRib } from '../bankDetails';
import { invoiceSums } from '../invoiceSums';
import { methodLook, PAYMENT_METHODS } from '../paymentMethods';

import { InvoiceBalance } from './InvoiceBalance';

/** What may hold for several invoices in a row, such as one cheque for two. */
export type PaymentDetails = {
  method: PaymentMethod;
  /** Null: the present day, also for a page that was left open overnight. */
  date: string | null;
  /**
   * Kept just as typed, spaces included; trimming happens when the payment is sent.
   */
  reference: string;
  notes: string;
};

type Props = {
  invoice: InvoiceDetail;
  bank: BankInfo | null;
  details: PaymentDetails;
  /**
   * Takes the changed fields alone; the parent has to merge them into the details it holds.
   */
  onChange: (part: Partial<PaymentDetails>) => void;
  /**
   * Set by the parent once the payment stands. It disables the button, so that the same form does
   * not book a second payment.
   */
  recorded: boolean;
  /** Tells the sum that stands in the books. */
  onRecorded: (amount: number) => void;
  /** Shows the invoice as it stands. */
  reload: () => Promise<void>;
};

/** Money that the school has received for one invoice. */
export function PaymentForm({
  invoice,
  bank,
  details,
  onChange,
  recorded,
  onRecorded,
  reload,
}: Props) {
  const { t } = useTranslation();
  const { remaining } = invoiceSums(invoice);
  // Starts with the whole remainder, so a remainder of 500 shows as "500" and a full payment needs
  // no typing. The initializer runs on mount alone: a reload that changes the remainder leaves the
  // typed text as it is.
  const [typed, setTyped] = useState(() => String(remaining));
  const { running, run } = useOneAction({
    title: inLine(t('home.enregistrerPaiement'), invoiceFamilyName(invoice)),
  });
  const { method, reference, notes } = details;
  const today = useNow(localDay);
  // The fallback is not written back to the details. They stay null until a day is picked, which
  // lets the date sent move on with the clock.
  const date = details.date ?? today;
  // Null when the text cannot be read as an amount; that disables the button and makes record
  // return at once.
  const amount = readAmount(typed);

  const record = () => {
    if (amount === null) return;
    // With 300 remaining, 350 is turned down here with a message and nothing is sent, while 300
    // itself passes. The limit applies as long as something remains; at zero or below there is no
    // remainder to compare with.
    if (remaining > 0 && amount > remaining) {
      showToast(`${t('home.montant')} > ${mad(remaining)}`, 'error');
      return;
    }
    run('record', async (idOf) => {
      // The id comes from idOf and not from the server, so that a repeated press can send the same
      // payment under the same id. Reference and notes that hold nothing but spaces become
      // undefined and not empty text.
      const answer = await createPaymentRecord({
        id: idOf(),
        invoice_id: invoice.id,
        family_id: invoice.family_id,
        school_id: getSchoolId(),
        amount_mad: amount,
        method,
        reference: reference.trim() || undefined,
        notes: notes.trim() || undefined,
        received_by: getUserId(),
        payment_date: date,
      });
      // Passes on the sum from the answer, not the typed one, because the parent is to be told
      // what was really booked.
      if (answer.error === null) onRecorded(answer.data.amount_mad);
      // Refused: a colleague may have been faster. Without an answer the next press sends the same one.
      else if (!isOffline(answer.error)) await reload();
      // Handed back whole, so that run sees a failure too and not just the reload above.
      return answer;
    });
  };

  // An unreadable sum shows as 0 in the button label, but the button is disabled then. Cash
  // ('especes') has no reference field, and a cheque gets its own title for it. The account card
  // needs both the transfer method and a stored RIB, so a missing bank or an empty RIB leaves it
  // out.
  return (
    <FormScroll
      footer={
        <Button
          icon="checkmark"
          label={`${t('common.confirm')} — ${mad(amount ?? 0)}`}
          loading={running !== null}
          disabled={amount === null || recorded}
          onPress={record}
        />
      }
    >
      <InvoiceBalance invoice={invoice} />
      <SumField onPage title={`${t('home.montant')} (MAD)`} value={typed} onChangeText={setTyped} />
      <Field title={t('journal.type')}>
        <Pills
          items={PAYMENT_METHODS.map((id) => {
            const { label, color } = methodLook(id);
            // The id is what gets stored; the label is a translation key and has to go through t.
            return { id, label: t(label), color };
          })}
          selected={method}
          onChange={(chosen) => onChange({ method: chosen })}
        />
      </Field>
      <Field title={t('home.datePaiement')}>
        <DatePickerField
          value={date}
          placeholder={t('home.datePaiement')}
          onChange={(day) => onChange({ date: day })}
        />
      </Field>
      {method !== 'especes' && (
        <TextField
          title={t(method === 'cheque' ? 'home.numCheque' : 'home.reference')}
          placeholder="..."
          value={reference}
          onChangeText={(text) => onChange({ reference: text })}
        />
      )}
      {method === 'virement' && !!bank?.bank_rib && <Bank bank={bank} rib={bank.bank_rib} />}
      <TextField
        multiline
        title={t('home.notes')}
        placeholder={t('journal.noteOptionnelle')}
        value={notes}
        onChangeText={(text) => onChange({ notes: text })}
      />
    </FormScroll>
  );
}

/**
 * The RIB comes as a prop of its own because the caller has already checked that it is there,
 * which the type of bank alone does not tell.
 */
function Bank({ bank, rib }: { bank: BankInfo; rib: string }) {
  const { t } = useTranslation();
  // Copies the RIB as stored, while the card shows it through formatRib. Both outcomes are handled
  // in the one then, so a rejected copy ends in an error message and not in an unhandled
  // rejection.
  const copy = () =>
    copyText(rib).then(
      () => showToast(t('common.copied')),
      () => showToast(t('common.error'), 'error'),
    );
  return (
    <Field title={t('contract.rib')}>
      <View style={styles.card}>
        {!!bank.bank_name && (
          <Text style={styles.small}>{`${t('contract.bankName')} : ${bank.bank_name}`}</Text>
        )}
        {!!bank.bank_account_holder && (
          <Text style={styles.small}>
            {`${t('contract.bankHolder')} : ${bank.bank_account_holder}`}
          </Text>
        )}
        <AccountNumber number={formatRib(rib)} style={styles.rib} />
        <Button
          icon="copy-outline"
          label={t('common.copy')}
          color={`${T.blue}10`}
          textColor={T.blue}
          onPress={copy}
        />
      </View>
    </Field>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: 8,
    padding: 16,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  small: { fontSize: 14, color: ink(T.placeholder) },
  rib: { marginVertical: 4 },
});
