/*
 * Shows one declared payment with its invoice and lets the direction settle it. Confirming acts at
 * once, while refusing first opens a sheet, and only its confirmation calls rejectPayment. Both go
 * through the same run, whose running key tells which button shows the spinner and which one is
 * blocked. The card keeps no copy of the declaration: what it shows comes from declared.
 */
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { invoiceFamilyName } from '@/data/invoices';
import { confirmPayment, type PendingPaymentDeclaration, rejectPayment } from '@/data/payments';
import { inWords } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { Avatar, Button, ConfirmSheet, RowTexts, useOneAction } from '@/ui';

import { mad } from '../amounts';
import { methodLook } from '../paymentMethods';
import { Badge } from './Badge';
import { ReceiptLink } from './ReceiptLink';

/**
 * The card is memoised and these are compared by reference, so a reload function made anew at each
 * render would redraw every card.
 */
type Props = {
  declared: PendingPaymentDeclaration;
  /** A notification led to it. */
  wanted: boolean;
  reload: () => Promise<void>;
};

/** What a parent says to have paid, for the direction to confirm or refuse. */
export const DeclarationCard = memo(function DeclarationCard({ declared, wanted, reload }: Props) {
  const { t } = useTranslation();
  // One action for both buttons, so a confirmation and a refusal of the same declaration share one
  // running state.
  const { running, run } = useOneAction({ reload, reloadAlways: true, rowsLeave: true });
  // Whether the refusal sheet is open; nothing has been sent at that point.
  const [refusing, setRefusing] = useState(false);
  // The helper expects an invoice. The declaration carries the family's fields itself, so it is
  // passed as families, with no separately billed parent.
  const family = invoiceFamilyName({ families: declared, billed_parent_name: null });
  // Two notes may show: invoice_notes belongs to the invoice, and notes to the declared payment.
  const { id, invoice_notes, fee_types, payment_date, reference, notes, receipt_url } = declared;
  // Optional texts are tested with !! because an empty string would otherwise be rendered bare,
  // which React Native does not accept outside Text. The fee types compare their length with 0 for
  // the same reason. The refuse button appends 12 to the red as hex alpha, about 7% opacity, so
  // that token must be a six-digit hex colour.
  return (
    <View style={[styles.card, wanted && styles.wanted]}>
      <View style={styles.head}>
        <Avatar initials={family.charAt(0)} color={T.orange} size={44} />
        <RowTexts
          title={family}
          detail={inLine(declared.invoice_number, mad(declared.invoice_total))}
        />
        <Badge label={t('home.enAttente')} color={T.orange} />
      </View>
      {!!invoice_notes && <Text style={styles.invoiceNotes}>{invoice_notes}</Text>}
      {fee_types.length > 0 && (
        <Text style={styles.small}>{fee_types.join(t('journal.listSeparator'))}</Text>
      )}
      <Text style={styles.amount}>
        {inLine(mad(declared.amount_mad), t(methodLook(declared.method).label))}
      </Text>
      <Text style={styles.small}>{inWords(payment_date, 'd MMM yyyy')}</Text>
      {!!reference && <Text style={styles.small}>{`${t('home.reference')}: ${reference}`}</Text>}
      {!!notes && <Text style={styles.notes}>{notes}</Text>}
      {!!receipt_url && <ReceiptLink stored={receipt_url} />}
      <View style={styles.buttons}>
        <Button
          label={t('common.confirm')}
          color={T.green}
          loading={running === 'confirm'}
          disabled={running === 'refuse'}
          onPress={() =>
            run('confirm', () => confirmPayment(id), {
              success: t('facturation.paiementConfirme'),
            })
          }
          style={styles.button}
        />
        <Button
          label={t('facturation.refuser')}
          color={`${T.red}12`}
          textColor={T.red}
          loading={running === 'refuse'}
          disabled={running === 'confirm'}
          onPress={() => setRefusing(true)}
          style={styles.button}
        />
      </View>
      <ConfirmSheet
        visible={refusing}
        onClose={() => setRefusing(false)}
        title={t('facturation.refuserPaiement')}
        message={t('facturation.refuserPaiementMsg')}
        confirmLabel={t('facturation.refuser')}
        onConfirm={() => {
          // The sheet closes before the request starts, so the spinner of the refuse button is
          // visible behind it.
          setRefusing(false);
          run('refuse', () => rejectPayment(id), { success: t('facturation.paiementRefuse') });
        }}
      />
    </View>
  );
});

/**
 * Every card has a border, normally in the card's own colour. A wanted card changes only colours,
 * so its content does not shift.
 */
const styles = StyleSheet.create({
  card: {
    gap: 8,
    marginHorizontal: 16,
    marginBottom: 12,
    padding: 16,
    borderWidth: 1.5,
    borderColor: T.card,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  wanted: { borderColor: T.orange, backgroundColor: '#FFF8EE' },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  small: { fontSize: 14, color: ink(T.placeholder) },
  invoiceNotes: { fontSize: 14, fontWeight: '600', color: ink(T.blue) },
  amount: { fontSize: 18, fontWeight: '700', color: T.label },
  notes: { fontSize: 14, lineHeight: 20, color: T.secondary },
  buttons: { flexDirection: 'row', gap: 10, marginTop: 4 },
  button: { flex: 1 },
});
