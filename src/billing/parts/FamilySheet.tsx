/*
 * Shows a family's billing in a bottom sheet and offers to record a payment or call. The totals
 * come from the `family` prop and are there at once, while the latest invoices and payments are
 * loaded by family id and appear below them. The action buttons stand outside the loading part, so
 * they can be used before the load ends or when it fails. Opening an invoice and paying are handed
 * back to the caller through callbacks.
 */
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import type { ListedFamily } from '@/data/balances';
import { fetchLatestBilling } from '@/data/invoices';
import type { Answered } from '@/data/result';
import { openExternalUrl } from '@/device/links';
import { callLink } from '@/device/phoneNumber';
import { inWords } from '@/i18n/dates';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { F, ink, S, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Avatar,
  BottomSheet,
  Button,
  Icon,
  LoadStates,
  nameOf,
  RowTexts,
  useLoad,
} from '@/ui';

import { mad } from '../amounts';
import { stateLook } from '../familyBalances';
import { invoiceLook, urgencyColor } from '../invoiceStatus';
import { methodLook } from '../paymentMethods';
import { Badge } from './Badge';
import { Fact } from './Fact';

type Props = {
  /**
   * Null hides the sheet and also unmounts its content, so nothing is loaded while no family is
   * chosen.
   */
  family: ListedFamily | null;
  onClose: () => void;
  onOpenInvoice: (invoiceId: string) => void;
  /** Without an invoice the person chooses one. */
  onPay: (invoiceId?: string) => void;
};

/**
 * Passed as it is to `fetchLatestBilling`, to say how much of each is wanted.
 */
const NEWEST = { invoices: 4, payments: 3 };

/** What a family owes, its latest invoices and payments. */
export const FamilySheet = ({ family, onClose, ...actions }: Props) => (
  <BottomSheet visible={family !== null} onClose={onClose} title={family?.name ?? ''}>
    {family && <Family family={family} {...actions} />}
  </BottomSheet>
);

/**
 * Takes the two callbacks from `Props`, so their signatures are written in one place only.
 */
type FamilyProps = { family: ListedFamily } & Pick<Props, 'onOpenInvoice' | 'onPay'>;

/**
 * Mounted only with a family, so the hooks and fields below need no null checks. The same balance
 * drives the icon, its colour and whether the payment button exists.
 */
function Family({ family, onOpenInvoice, onPay }: FamilyProps) {
  const { t } = useTranslation();
  // Keyed by the id and not by the family object: a refreshed object for the same family does not
  // load again, another family does. `open` in the answer gives the pay button its invoice; until
  // it is there, or when there is none, `onPay` gets undefined and the person chooses.
  const billing = useLoad(() => fetchLatestBilling(family.id, NEWEST), [family.id]);
  const { name, state, total_invoiced, total_paid, balance, phone_primary, student_count } = family;
  const { color, label } = stateLook(state);
  // With 300 left the rest is red with an alert icon, and the payment button is shown. With 0, or
  // less, it is green with a check mark and there is no button.
  const restColor = balance > 0 ? T.red : T.green;
  // The rest is given to `Fact` as children, which replace its value, because it needs an icon
  // beside the sum. The call button appears only for a phone number that is neither null nor
  // empty.
  return (
    <>
      <View style={styles.head}>
        <Avatar initials={name.charAt(0).toUpperCase()} color={color} size={48} />
        <Text style={styles.children}>{t('home.nEnfants', { count: student_count })}</Text>
        <Badge dot label={t(label)} color={color} />
      </View>
      <Fact label={t('home.facture')} value={mad(total_invoiced)} />
      <Fact label={t('home.paye')} value={mad(total_paid)} color={T.green} />
      <Fact label={t('home.resteAPayer')}>
        <View style={styles.rest}>
          <Icon
            name={balance > 0 ? 'alert-circle' : 'checkmark-circle'}
            size={18}
            color={restColor}
          />
          <Text style={[styles.restText, { color: ink(restColor) }]}>{mad(balance)}</Text>
        </View>
      </Fact>
      <LoadStates
        load={billing}
        skeleton={<ActivityIndicator color={T.blue} style={styles.wait} />}
      >
        {(loaded) => <Latest {...loaded} onOpenInvoice={onOpenInvoice} />}
      </LoadStates>
      <View style={styles.actions}>
        {balance > 0 && (
          <Button
            icon="card-outline"
            label={t('home.enregistrerPaiement')}
            onPress={() => onPay(billing.data?.open?.id)}
          />
        )}
        {!!phone_primary && (
          <Button
            icon="call-outline"
            color={`${T.green}15`}
            textColor={T.green}
            label={inLine(t('home.appeler'), leftToRight(phone_primary))}
            onPress={() => openExternalUrl(callLink(phone_primary))}
          />
        )}
      </View>
    </>
  );
}

/**
 * Derived from what `fetchLatestBilling` answers, so a change in its fields shows up here as a
 * type error.
 */
type LatestProps = Answered<typeof fetchLatestBilling> & Pick<Props, 'onOpenInvoice'>;

/**
 * Rendered only once the load has answered. Each title depends on its own list, so a family with
 * payments but no invoices gets just the second heading, and one with neither gets nothing at all.
 */
function Latest({ invoices, payments, onOpenInvoice }: LatestProps) {
  const { t } = useTranslation();
  // The badge of an invoice takes its text from `invoiceLook` but its colour from `urgencyColor`,
  // so the two lookups must both know a status. A missing student leaves the detail empty.
  return (
    <>
      {invoices.length > 0 && <Text style={styles.title}>{t('home.dernieresFactures')}</Text>}
      {invoices.map((invoice) => (
        <AnimatedPress
          key={invoice.id}
          accessibilityRole="button"
          onPress={() => onOpenInvoice(invoice.id)}
          style={styles.invoice}
        >
          <RowTexts
            title={invoice.invoice_number}
            detail={invoice.students && nameOf(invoice.students)}
          />
          <View style={styles.end}>
            <Text style={styles.total}>{mad(invoice.total_mad)}</Text>
            <Badge
              dot
              label={t(invoiceLook(invoice.status).label)}
              color={urgencyColor(invoice.status)}
            />
          </View>
        </AnimatedPress>
      ))}
      {payments.length > 0 && <Text style={styles.title}>{t('home.derniersPaiements')}</Text>}
      {payments.map(({ id, payment_date, amount_mad, method }) => {
        // The badge shows how the money came, not a status, and the sum beside it carries a plus
        // sign. As children of `Fact` they take the place of its value.
        const { label, color } = methodLook(method);
        return (
          <Fact key={id} label={inWords(payment_date, 'd MMM yyyy')}>
            <View style={styles.payment}>
              <Text style={styles.amount}>{mad(amount_mad, '+')}</Text>
              <Badge label={t(label)} color={color} />
            </View>
          </Fact>
        );
      })}
    </>
  );
}

/**
 * `flexShrink` on the sums and their containers lets long amounts give way within the row instead
 * of pushing past its edge.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 8 },
  children: { flex: 1, fontSize: 15, color: ink(T.placeholder) },
  rest: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  restText: { flexShrink: 1, fontSize: 17, fontWeight: '800' },
  wait: { marginVertical: 32 },
  title: { ...F.sectionTitle, paddingHorizontal: 0 },
  invoice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingVertical: 8,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  end: { alignItems: 'flex-end', gap: 4 },
  total: { fontSize: 15, fontWeight: '600', color: T.label },
  payment: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  amount: { flexShrink: 1, fontSize: 15, fontWeight: '600', color: ink(T.green) },
  actions: { gap: 10, marginTop: 20 },
});
