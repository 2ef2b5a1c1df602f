/*
 * Draws a modal that tells a parent which invoices are overdue. The list given decides the form:
 * one invoice gets a sentence and its amount in a box, several get three figures and a list of
 * rows. The longest delay sets the colour of the card's figures and main button, and what the
 * parent does goes back through the three callbacks; the popup keeps no open state and does not
 * close itself.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useReducedMotion } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { sumOf } from '@/data/balances';
import { ink, R, S, T } from '@/theme/tokens';
import { AnimatedPress, Button, Icon, Layer } from '@/ui';

import { formatAmount, mad } from './amounts';
import { overdueColor } from './overdue';

/**
 * invoice_number may be null: the sentence and the row then show nothing in its place, so rows are
 * keyed and paid by id.
 */
export type OverdueInvoice = {
  id: string;
  invoice_number: string | null;
  remaining_mad: number;
  days_overdue: number;
};

type Props = {
  visible: boolean;
  /**
   * Exactly one element gives the single form; an empty list would fall to the form for several,
   * with zeros.
   */
  invoices: readonly OverdueInvoice[];
  /** The reminder is put off. */
  onClose: () => void;
  /**
   * Called from a row as well as from the main button when there is one invoice; onPayAll only
   * when there is not exactly one.
   */
  onPayInvoice: (invoiceId: string) => void;
  onPayAll: () => void;
};

/** Tells a parent what is overdue. Whoever draws it decides when, and hides it. */
export default function ReminderPopup({
  visible,
  invoices,
  onClose,
  onPayInvoice,
  onPayAll,
}: Props) {
  const { t } = useTranslation();
  const insets = useSafeAreaInsets();
  // The fade is dropped for people who asked their phone for less motion.
  const lessMotion = useReducedMotion();

  // The longest delay of all: 3, 12 and 7 give 12. The leading 0 keeps an empty list from giving
  // -Infinity, and a negative delay from being shown.
  const days = Math.max(0, ...invoices.map(({ days_overdue }) => days_overdue));
  const color = overdueColor(days);
  // Text, box and main button all hang on this one value, so they cannot disagree. In the single
  // text only the first ' MAD' of the translation gets a non-breaking space, which keeps amount
  // and unit on one line.
  const single = invoices.length === 1 ? invoices[0] : undefined;
  return (
    <Layer
      transparent
      animationType={lessMotion ? 'none' : 'fade'}
      aria-label={t('reminders.popupTitle')}
      visible={visible}
      onRequestClose={onClose}
    >
      <View
        style={[styles.layer, { paddingTop: insets.top + 16, paddingBottom: insets.bottom + 16 }]}
      >
        <View accessibilityViewIsModal style={styles.card}>
          <ScrollView bounces={false} style={styles.body}>
            <View style={[styles.disc, { backgroundColor: `${color}15` }]}>
              <Icon name="alert-circle" size={32} color={color} />
            </View>
            <Text accessibilityRole="header" style={styles.title}>
              {t('reminders.popupTitle')}
            </Text>
            <Text style={styles.text}>
              {single
                ? t('reminders.popupBodySingle', {
                    number: single.invoice_number ?? '',
                    amount: formatAmount(single.remaining_mad),
                    days,
                  }).replace(' MAD', '\u00a0MAD')
                : t('reminders.popupBodyMulti', { count: invoices.length, days })}
            </Text>
            {single ? (
              <View style={[styles.box, { backgroundColor: `${color}10` }]}>
                <Text style={styles.label}>{t('home.resteAPayer')}</Text>
                <Text style={[styles.due, { color: ink(color) }]}>{mad(single.remaining_mad)}</Text>
              </View>
            ) : (
              <Several invoices={invoices} days={days} color={color} onOpen={onPayInvoice} />
            )}
          </ScrollView>
          <Button
            icon="card-outline"
            color={color}
            label={t(single ? 'reminders.popupCta' : 'reminders.popupCtaMulti')}
            onPress={() => (single ? onPayInvoice(single.id) : onPayAll())}
          />
          <Button
            color="transparent"
            textColor={T.placeholder}
            label={t('reminders.popupLater')}
            onPress={onClose}
          />
        </View>
      </View>
    </Layer>
  );
}

type SeveralProps = {
  invoices: readonly OverdueInvoice[];
  days: number;
  color: string;
  onOpen: (invoiceId: string) => void;
};

/**
 * days and color come from the popup so that figures and header agree; the rows work out their own
 * colour from their own delay.
 */
function Several({ invoices, days, color, onOpen }: SeveralProps) {
  const { t } = useTranslation();
  const total = sumOf(invoices.map(({ remaining_mad }) => remaining_mad));
  return (
    <>
      <View style={[styles.box, styles.figures]}>
        <Part value={String(invoices.length)} label={t('reminders.facturesCount')} />
        <Part value={formatAmount(total)} label="MAD" color={color} />
        <Part value={String(days)} label={t('reminders.joursMax')} color={color} />
      </View>
      <ScrollView nestedScrollEnabled bounces={false} style={styles.list}>
        {invoices.map((invoice, index) => (
          <InvoiceLine
            key={invoice.id}
            invoice={invoice}
            first={index === 0}
            onPress={() => onOpen(invoice.id)}
          />
        ))}
      </ScrollView>
    </>
  );
}

type PartProps = { value: string; label: string; color?: string };

/**
 * An uncoloured figure takes the label colour: the count stays neutral, while total and days take
 * the popup's.
 */
const Part = ({ value, label, color = T.label }: PartProps) => (
  <View accessible style={styles.figure}>
    <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.value, { color: ink(color) }]}>
      {value}
    </Text>
    <Text style={styles.label}>{label}</Text>
  </View>
);

/**
 * first leaves out the line above the row, so separators stand only between rows: three rows, two
 * lines.
 */
type InvoiceLineProps = { invoice: OverdueInvoice; first: boolean; onPress: () => void };

function InvoiceLine({ invoice, first, onPress }: InvoiceLineProps) {
  const { t } = useTranslation();
  // Chosen by this invoice's own delay: a row of 2 days may look milder than the popup around it,
  // which goes by the longest.
  const color = overdueColor(invoice.days_overdue);
  return (
    <AnimatedPress
      accessibilityRole="button"
      onPress={onPress}
      style={[styles.row, !first && styles.parted]}
    >
      <Icon name="receipt-outline" size={20} color={color} />
      <View style={styles.texts}>
        <Text style={styles.number}>{invoice.invoice_number}</Text>
        <View style={styles.delay}>
          <Icon name="time-outline" size={12} color={color} />
          <Text style={[styles.days, { color: ink(color) }]}>
            {t('reminders.bannerRetard', { days: invoice.days_overdue })}
          </Text>
        </View>
      </View>
      <Text style={[styles.amount, { color: ink(color) }]}>{mad(invoice.remaining_mad)}</Text>
      <Icon name="chevron-forward" size={15} color={T.g3} />
    </AnimatedPress>
  );
}

/**
 * The card may shrink and so may its body, which scrolls, so on a low screen the two buttons under
 * it stay in reach. The list stops at 260, room for five rows of the least height of 52, and
 * scrolls by itself beyond that; nestedScrollEnabled lets it do so inside the outer scroll on
 * Android.
 */
const styles = StyleSheet.create({
  layer: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 20,
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  card: {
    flexShrink: 1,
    width: '100%',
    maxWidth: 420,
    padding: 20,
    paddingBottom: 8,
    borderRadius: 20,
    backgroundColor: T.card,
  },
  body: { flexGrow: 0, flexShrink: 1, marginBottom: 16 },
  disc: {
    alignSelf: 'center',
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: {
    marginTop: 12,
    fontSize: 20,
    fontWeight: '700',
    textAlign: 'center',
    color: T.label,
  },
  text: {
    marginTop: 6,
    fontSize: 15,
    lineHeight: 21,
    textAlign: 'center',
    color: T.secondary,
  },
  box: {
    alignItems: 'center',
    gap: 2,
    marginTop: 16,
    padding: 14,
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  due: { fontSize: 24, fontWeight: '800' },
  label: { fontSize: 12, color: ink(T.placeholder), textAlign: 'center' },
  figures: { flexDirection: 'row', alignItems: 'flex-start' },
  figure: { flex: 1, alignItems: 'center', gap: 2 },
  value: { fontSize: 18, fontWeight: '800' },
  list: { maxHeight: 260, marginTop: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 52, paddingVertical: 8 },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  texts: { flex: 1, gap: 2 },
  number: { fontSize: 15, fontWeight: '600', color: T.label },
  delay: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  days: { flexShrink: 1, fontSize: 12 },
  amount: { fontSize: 14, fontWeight: '700' },
});
