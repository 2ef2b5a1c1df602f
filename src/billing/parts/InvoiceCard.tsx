/*
 * Lays out a whole invoice as one card: school, number and dates, family, lines with reductions,
 * total, payments and what remains. Payments are split by status into received ones, which are
 * only shown, and declared ones, which may carry buttons to confirm or refuse. The card keeps no
 * state: a decision goes out through `onDecide`, and its progress comes back through `running`.
 * That string has to be built the same way by the caller as it is compared here.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { type InvoiceDetail, invoiceFamilyName, invoiceStudentName } from '@/data/invoices';
import type { fetchSchoolInfo } from '@/data/school';
import { inWords } from '@/i18n/dates';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';
import { Icon, type IconName } from '@/ui';

import { mad } from '../amounts';
import { invoiceLook } from '../invoiceStatus';
import { invoiceSums } from '../invoiceSums';
import { methodLook } from '../paymentMethods';

import { openReceipt } from './ReceiptLink';

/**
 * Derived from the answer of `fetchSchoolInfo`, with the null of a missing answer taken out. The
 * function is imported as a type only, so the card does not load the school itself.
 */
export type SchoolInfo = NonNullable<Awaited<ReturnType<typeof fetchSchoolInfo>>['data']>;
/**
 * These words are also the first half of the `running` key, so renaming one means changing whoever
 * builds that key.
 */
export type Decision = 'confirm' | 'refuse';
type Payment = InvoiceDetail['payments'][number];

/**
 * Without `onDecide` declared payments are still listed, with their receipts but without buttons.
 */
type Props = {
  invoice: InvoiceDetail;
  /** Null when it could not be read: the invoice shows all the same. */
  school: SchoolInfo | null;
  /** Only for those who may confirm and refuse what parents declare. */
  onDecide?: (payment: Payment, decision: Decision) => void;
  /** What is being done right now, as `onDecide` names it with the payment's id. */
  running: string | null;
};

/**
 * A missing date becomes an empty string, not a text such as 'null'. The due date relies on this:
 * the empty string is falsy, so `|| '—'` puts a dash in its place.
 */
const dayOf = (date: string | null, pattern: string) => (date ? inWords(date, pattern) : '');

/** The invoice as the school writes it, with what was paid and declared. */
export function InvoiceCard({ invoice, school, onDecide, running }: Props) {
  const { t } = useTranslation();
  const look = invoiceLook(invoice.status);
  // The block at the bottom is drawn only above 0, so an invoice that is settled, or paid beyond
  // its total, shows no remaining sum.
  const { remaining } = invoiceSums(invoice);
  const child = invoiceStudentName(invoice);
  // Keeps the order of the invoice's payments and gives an empty list when none match, which hides
  // the block. Only two statuses are asked for: with one 'confirme', one 'en_attente' and one of
  // another status, the first two appear in their own blocks and the third is not shown.
  const paymentsWith = (status: string) => invoice.payments.filter((one) => one.status === status);
  const received = paymentsWith('confirme');
  const declared = paymentsWith('en_attente');

  // School lines that are missing or empty are skipped, so an unread school leaves just an empty
  // name. Their index can serve as key because the three entries keep their places. The total is
  // the invoice's own `total_mad` and is not added up from the lines.
  return (
    <View style={styles.card}>
      <View style={styles.spread}>
        <View style={styles.start}>
          <Text style={styles.school}>{school?.name}</Text>
          {[school?.address, school?.city, school?.phone && leftToRight(school.phone)].map(
            (line, index) =>
              !!line && (
                <Text key={index} style={styles.small}>
                  {line}
                </Text>
              ),
          )}
        </View>
        <View style={[styles.badge, { backgroundColor: `${look.color}15` }]}>
          <View style={[styles.dot, { backgroundColor: look.color }]} />
          <Text style={[styles.status, { color: ink(look.color) }]}>{t(look.label)}</Text>
        </View>
      </View>

      <View style={[styles.spread, styles.dates]}>
        <View>
          <Text selectable style={styles.number}>
            {invoice.invoice_number}
          </Text>
          {!!invoice.period && (
            <Text
              style={styles.small}
            >{`${t('home.periode')} : ${leftToRight(invoice.period)}`}</Text>
          )}
        </View>
        <View style={styles.end}>
          <Text style={styles.small}>{dayOf(invoice.created_at, 'd MMMM yyyy')}</Text>
          <Text style={styles.small}>
            {`${t('home.dateEcheance')} : ${dayOf(invoice.due_date, 'd MMMM yyyy') || '—'}`}
          </Text>
        </View>
      </View>

      <Block>
        <Text style={styles.caption}>{t('enfant.famille')}</Text>
        <Text style={styles.family}>{invoiceFamilyName(invoice)}</Text>
        {!!child && <Text style={styles.text}>{child}</Text>}
      </Block>

      <Block>
        <View style={styles.spread}>
          <Text style={styles.caption}>{t('journal.description')}</Text>
          <Text style={styles.caption}>{t('home.montant')}</Text>
        </View>
        {invoice.invoice_lines.map((line, index) => (
          <View key={line.id} style={[styles.line, index > 0 && styles.parted]}>
            <View style={styles.spread}>
              <Text style={[styles.text, styles.start]}>{line.description}</Text>
              <Text style={styles.amount}>{mad(line.amount_mad)}</Text>
            </View>
            {(line.reduction_amount ?? 0) > 0 && (
              <View style={styles.spread}>
                <Text style={[styles.reduction, styles.start, styles.italic]}>
                  {t('reductions.title')}
                </Text>
                <Text style={styles.reduction}>{mad(line.reduction_amount!, '-')}</Text>
              </View>
            )}
          </View>
        ))}
        <View style={[styles.spread, styles.total]}>
          <Text style={styles.totalText}>{t('home.total')}</Text>
          <Text style={styles.totalText}>{mad(invoice.total_mad)}</Text>
        </View>
      </Block>

      {received.length > 0 && (
        <Block>
          <Text accessibilityRole="header" style={styles.heading}>
            {t('home.paiements')}
          </Text>
          {received.map((payment) => (
            <View key={payment.id} style={[styles.spread, styles.payment]}>
              <View style={styles.start}>
                <Text style={styles.text}>{t(methodLook(payment.method).label)}</Text>
                <Text style={styles.small}>{dayOf(payment.payment_date, 'd MMM yyyy')}</Text>
              </View>
              <Text style={[styles.amount, styles.green]}>{mad(payment.amount_mad, '+')}</Text>
            </View>
          ))}
        </Block>
      )}

      {declared.length > 0 && (
        <Block>
          <Text accessibilityRole="header" style={[styles.heading, styles.orange]}>
            {t('home.paiementsEnAttente')}
          </Text>
          {declared.map((payment) => (
            <Declared key={payment.id} payment={payment} onDecide={onDecide} running={running} />
          ))}
        </Block>
      )}

      {remaining > 0 && (
        <Block>
          <View style={styles.spread}>
            <Text style={[styles.totalText, styles.red]}>{t('home.resteAPayer')}</Text>
            <Text style={[styles.totalText, styles.red]}>{mad(remaining)}</Text>
          </View>
        </Block>
      )}
    </View>
  );
}

/**
 * Draws its separator on top, so a block that is left out takes its line along and no double or
 * trailing separator remains.
 */
const Block = ({ children }: { children: ReactNode }) => (
  <View style={styles.block}>{children}</View>
);

/**
 * Picks both props from the card, so the decision callback and the progress key keep one
 * definition.
 */
type DeclaredProps = Pick<Props, 'onDecide' | 'running'> & { payment: Payment };

/**
 * One payment that waits for a decision, with its receipt if it has one. The buttons exist only
 * when `onDecide` was given.
 */
function Declared({ payment, onDecide, running }: DeclaredProps) {
  const { t } = useTranslation();
  // Held in a constant so that the check for a receipt still counts inside the press handler;
  // TypeScript would not carry the narrowing of `payment.receipt_url` into that function.
  const { receipt_url } = payment;
  // The date may be an empty string and the reference may be missing; both go to `inLine`, which
  // joins them into one text.
  const details = [dayOf(payment.payment_date, 'd MMM yyyy'), payment.reference];
  // Builds the state of one button from the shared `running` key, which is the decision directly
  // followed by the payment's id, with no separator. With 'confirmp7' running, the confirm button
  // of payment p7 spins and the buttons of all declared payments are disabled, so a second
  // decision cannot start from this card. With null all of them can be pressed.
  const decide = (decision: Decision) => ({
    busy: running === decision + payment.id,
    disabled: running !== null,
    // The optional call satisfies the type, since `onDecide` may be undefined; the button is not
    // rendered in that case. The whole payment is passed, not just its id.
    onPress: () => onDecide?.(payment, decision),
  });
  // The receipt opens through `openReceipt` with the stored value. Without one a short text says
  // so, which lets the person deciding tell a missing receipt from one not noticed.
  return (
    <View style={[styles.spread, styles.payment]}>
      <View style={[styles.start, styles.facts]}>
        <Text style={styles.text}>{t(methodLook(payment.method).label)}</Text>
        <Text style={styles.waiting}>{t('home.enAttenteValidation')}</Text>
        <Text style={styles.small}>{inLine(...details)}</Text>
        {receipt_url ? (
          <Pressable
            accessibilityRole="link"
            hitSlop={10}
            onPress={() => openReceipt(receipt_url)}
            style={({ pressed }) => [styles.receipt, pressed && styles.pressed]}
          >
            <Icon name="attach" size={15} color={T.blue} />
            <Text style={styles.link}>{t('home.voirJustificatif')}</Text>
          </Pressable>
        ) : (
          <Text style={styles.small}>{t('home.sansJustificatif')}</Text>
        )}
      </View>
      <View style={styles.decisions}>
        <Text style={[styles.amount, styles.orange]}>{mad(payment.amount_mad)}</Text>
        {onDecide && (
          <View style={styles.buttons}>
            <Decide
              icon="checkmark"
              color={T.green}
              label={t('home.confirmerPaiement')}
              {...decide('confirm')}
            />
            <Decide
              icon="close"
              color={T.red}
              label={t('home.refuserPaiement')}
              {...decide('refuse')}
            />
          </View>
        )}
      </View>
    </View>
  );
}

/**
 * State comes in ready-made from `decide`, so the button knows nothing of payments or of the key.
 */
type DecideProps = {
  icon: IconName;
  color: string;
  /**
   * Only spoken by screen readers: the button shows an icon alone, so without this text it would
   * have no name.
   */
  label: string;
  /**
   * Swaps the icon for a spinner. A busy button is also disabled, because a matching key means
   * that `running` is not null.
   */
  busy: boolean;
  disabled: boolean;
  onPress: () => void;
};

/**
 * The fixed size in `styles.decide` keeps the button in place when the icon gives way to the
 * spinner. The tint is the colour with '15' appended as hex alpha, about 8 percent, so `color` has
 * to be written as #rrggbb.
 */
const Decide = ({ icon, color, label, busy, disabled, onPress }: DecideProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    accessibilityState={{ busy, disabled }}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [
      styles.decide,
      { backgroundColor: `${color}15` },
      pressed && styles.pressed,
    ]}
  >
    {busy ? (
      <ActivityIndicator size="small" color={color} />
    ) : (
      <Icon name={icon} size={22} color={color} />
    )}
  </Pressable>
);

/**
 * `green`, `orange` and `red` hold only a colour and must come after the text style they are
 * combined with, or that style's own colour would win. `dates` may wrap when number and dates do
 * not fit side by side; the automatic start margin of `end` then still pushes the dates to the far
 * side, in either writing direction.
 */
const styles = StyleSheet.create({
  card: { marginHorizontal: 16, padding: 18, borderRadius: R.card, backgroundColor: T.card },
  spread: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  start: { flex: 1 },
  end: { flexShrink: 1, alignItems: 'flex-end', gap: 2, marginStart: 'auto' },
  dates: { flexWrap: 'wrap', rowGap: 4, marginTop: 16 },
  school: { fontSize: 17, fontWeight: '700', color: T.label },
  small: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 6,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 10,
  },
  dot: { width: 7, height: 7, borderRadius: 4 },
  status: { fontSize: 13, fontWeight: '700' },
  number: { fontSize: 16, fontWeight: '700', color: ink(T.blue) },
  block: {
    marginTop: 16,
    paddingTop: 16,
    borderTopWidth: S.separator,
    borderTopColor: T.g4,
  },
  caption: {
    fontSize: 11,
    fontWeight: '600',
    letterSpacing: 0.5,
    textTransform: 'uppercase',
    color: ink(T.placeholder),
  },
  family: { marginTop: 4, fontSize: 16, fontWeight: '700', color: T.label },
  text: { fontSize: 15, lineHeight: 20, color: T.label },
  line: { gap: 4, paddingVertical: 10 },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  amount: { fontSize: 15, lineHeight: 20, fontWeight: '600', color: T.label },
  reduction: { fontSize: 13, color: ink(T.red) },
  italic: { fontStyle: 'italic' },
  total: { marginTop: 4, paddingTop: 12, borderTopWidth: 2, borderTopColor: T.label },
  totalText: { fontSize: 17, fontWeight: '800', color: T.label },
  heading: { fontSize: 14, fontWeight: '700', color: T.label },
  payment: { paddingTop: 12 },
  facts: { alignItems: 'flex-start', gap: 3 },
  waiting: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 11,
    fontWeight: '600',
    color: ink(T.orange),
    backgroundColor: `${T.orange}15`,
  },
  receipt: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  link: { fontSize: 13, fontWeight: '600', color: ink(T.blue) },
  pressed: { opacity: 0.5 },
  decisions: { alignItems: 'flex-end', gap: 8 },
  // Far enough apart for a thumb.
  buttons: { flexDirection: 'row', gap: 28 },
  decide: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  green: { color: ink(T.green) },
  orange: { color: ink(T.orange) },
  red: { color: ink(T.red) },
});
