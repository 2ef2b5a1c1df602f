/*
 * Sums up an invoice in up to three cards: family and total, the lines and payments that lead to
 * the remaining sum, and payments still waiting for a decision. All three read the same invoice
 * and keep no state. Payments are split by status, so a waiting one is set apart from those listed
 * as received.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { type InvoiceDetail, invoiceFamilyName } from '@/data/invoices';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';
import { Avatar, RowTexts } from '@/ui';

import { mad } from '../amounts';
import { chipLook } from '../invoiceStatus';
import { invoiceSums } from '../invoiceSums';
import { methodLook } from '../paymentMethods';

type Props = { invoice: InvoiceDetail };

/** Whose invoice is being paid, and how much of it remains. */
export const InvoiceBalance = ({ invoice }: Props) => (
  <>
    <Head invoice={invoice} />
    <Breakdown invoice={invoice} />
    <Declared invoice={invoice} />
  </>
);

/**
 * The card takes its initial from the family name, and an empty name simply gives no initial. The
 * avatar's colour follows the status of the invoice.
 */
function Head({ invoice }: Props) {
  const family = invoiceFamilyName(invoice);
  return (
    <View style={[styles.card, styles.head]}>
      <Avatar initials={family.charAt(0)} color={chipLook(invoice.status).color} size={44} />
      <RowTexts title={family} detail={invoice.invoice_number} />
      <Text style={styles.family}>{mad(invoice.total_mad)}</Text>
    </View>
  );
}

/** How the sum that remains comes about. */
function Breakdown({ invoice }: Props) {
  const { t } = useTranslation();
  // Taken from `invoiceSums` and not added up from the rows below, which only explain it.
  // `InvoiceCard` uses the same function, so both show the same remaining sum.
  const { remaining } = invoiceSums(invoice);
  // Only 'confirme' counts as received and is listed with a minus sign. A payment 'en_attente'
  // appears in `Declared` instead.
  const received = invoice.payments.filter(({ status }) => status === 'confirme');
  // A missing reduction counts as 0 and gets no line; one of 100 adds a red line with a minus
  // under its invoice line. The first rule is drawn only when payments follow, while the one above
  // the remaining sum is always there.
  return (
    <View style={styles.card}>
      {invoice.invoice_lines.map((line) => (
        <View key={line.id}>
          <Line label={line.description} value={mad(line.amount_mad)} />
          {(line.reduction_amount ?? 0) > 0 && (
            <Line
              label={t('reductions.title')}
              value={mad(line.reduction_amount!, '-')}
              color={T.red}
            />
          )}
        </View>
      ))}
      {received.length > 0 && <View style={styles.rule} />}
      {received.map((payment) => (
        <Line
          key={payment.id}
          label={inLine(t(methodLook(payment.method).label), payment.payment_date)}
          value={mad(payment.amount_mad, '-')}
          color={T.green}
        />
      ))}
      <View style={styles.rule} />
      <Line strong label={t('home.resteAPayer')} value={mad(remaining)} />
    </View>
  );
}

/** What a parent says to have paid: it may be the very money that is being recorded. */
function Declared({ invoice }: Props) {
  const { t } = useTranslation();
  const waiting = invoice.payments.filter(({ status }) => status === 'en_attente');
  // Without waiting payments the whole card is left out, heading included.
  if (waiting.length === 0) return null;
  // These sums carry no sign, unlike the received ones, because they are not presented as
  // deducted. The reference is shown with method and date so that a declaration can be matched
  // with the money at hand.
  return (
    <View style={styles.card}>
      <Text accessibilityRole="header" style={styles.heading}>
        {t('home.paiementsEnAttente')}
      </Text>
      {waiting.map(({ id, method, payment_date, reference, amount_mad }) => (
        <Line
          key={id}
          label={inLine(t(methodLook(method).label), payment_date, reference)}
          value={mad(amount_mad)}
          color={T.orange}
        />
      ))}
    </View>
  );
}

type LineProps = { label: string; value: string; color?: string; strong?: boolean };

/**
 * `strong` comes last in the style list and sets its own colour, so a strong line is drawn in the
 * label colour whatever `color` says.
 */
const Line = ({ label, value, color = T.label, strong = false }: LineProps) => (
  <View style={styles.line}>
    <Text style={[styles.lineLabel, strong && styles.strong]}>{label}</Text>
    <Text style={[styles.lineValue, { color: ink(color) }, strong && styles.strong]}>{value}</Text>
  </View>
);

/**
 * `head` is applied after `card`, so its margin of 16 and gap of 12 replace the card's 12 and 8.
 */
const styles = StyleSheet.create({
  card: {
    gap: 8,
    marginTop: 12,
    padding: 16,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 16 },
  family: { fontSize: 16, fontWeight: '700', color: T.label },
  line: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  lineLabel: { flex: 1, fontSize: 15, color: T.secondary },
  lineValue: { fontSize: 15 },
  strong: { fontWeight: '700', color: T.label },
  heading: { fontSize: 14, fontWeight: '700', color: ink(T.orange) },
  rule: { height: S.separator, backgroundColor: T.g4 },
});
