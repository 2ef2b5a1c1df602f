/*
 * Shows one payment in full in a bottom sheet and leads on to its invoice. The payment itself is
 * the switch: the sheet is visible while there is one and closed when it is null. The contents sit
 * in a component of their own, which is mounted with a payment at hand and so needs no null
 * checks.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { ListedPayment } from '@/data/payments';
import { inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import { Avatar, BottomSheet, Button, RowTexts } from '@/ui';

import { mad } from '../amounts';
import { methodLook } from '../paymentMethods';
import { Badge } from './Badge';
import { Fact } from './Fact';

type Props = {
  /**
   * Null closes the sheet. The parent has to set it back to null in onClose, since nothing here
   * remembers that the sheet was closed.
   */
  payment: ListedPayment | null;
  onClose: () => void;
  onOpenInvoice: (invoiceId: string) => void;
};

export function PaymentSheet({ payment, onClose, onOpenInvoice }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={payment !== null} onClose={onClose} title={t('home.paiements')}>
      {payment && <Details payment={payment} onOpenInvoice={onOpenInvoice} />}
    </BottomSheet>
  );
}

/**
 * Picked from Props, so that the callback keeps one signature in both places.
 */
type DetailsProps = { payment: ListedPayment } & Pick<Props, 'onOpenInvoice'>;

function Details({ payment, onOpenInvoice }: DetailsProps) {
  const { t } = useTranslation();
  const { color, label } = methodLook(payment.method);
  const { family_name: family, invoice_number, reference, notes } = payment;
  // Formatted once for two places, the line under the name and the date further down.
  const day = inWords(payment.payment_date, 'd MMMM yyyy');
  // The optional facts are tested with !! because an empty string would otherwise be rendered
  // itself, and React Native does not allow bare text outside a Text. An empty family name gives
  // empty initials and no error, as charAt(0) of an empty string is an empty string.
  return (
    <>
      <View style={styles.head}>
        <Avatar initials={family.charAt(0).toUpperCase()} color={color} size={48} />
        <RowTexts title={family} detail={day} size={18} />
      </View>
      <View style={styles.sum}>
        <Text style={styles.label}>{t('home.montant')}</Text>
        <Text style={styles.amount}>{mad(payment.amount_mad)}</Text>
      </View>
      <Fact label={t('home.methode')}>
        <Badge label={t(label)} color={color} />
      </Fact>
      {!!invoice_number && <Fact label={t('home.factureLiee')} value={invoice_number} />}
      {!!reference && <Fact label={t('home.reference')} value={reference} />}
      <Fact label={t('home.datePaiement')} value={day} />
      {!!notes && <Fact label={t('home.notes')} value={notes} />}
      <Button
        icon="receipt-outline"
        label={t('home.factureLiee')}
        onPress={() => onOpenInvoice(payment.invoice_id)}
        style={styles.open}
      />
    </>
  );
}

/**
 * The two characters after the green are a hex alpha, 10 being 16 of 255 or about 6 percent. This
 * needs the token to be a six-digit hex colour.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { fontSize: 14, color: ink(T.placeholder) },
  sum: {
    alignItems: 'center',
    gap: 2,
    marginVertical: 14,
    padding: 14,
    borderRadius: R.cell,
    backgroundColor: `${T.green}10`,
  },
  amount: { fontSize: 26, fontWeight: '800', color: ink(T.green) },
  open: { marginTop: 20 },
});
