/*
 * Gives an overview of the school's billing and leads to its other screens. One load brings
 * invoice totals, a short page of overdue-first invoices and the director's figures; the content
 * renders once they are there, with bones in its shape until then. The totals and the paid sum
 * become three rings, the fixed table of ways becomes rows of two tiles, and the urgent invoices
 * become rows that open their own page.
 */
import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchDirectorKPIs } from '@/data/balances';
import { localDay } from '@/data/day';
import {
  fetchInvoicePage,
  fetchInvoiceTotals,
  type InvoiceTotal,
  type ListedInvoice,
} from '@/data/invoices';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, S, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Avatar,
  Icon,
  type IconName,
  LoadScroll,
  ProgressRing,
  RowTexts,
  ScreenHeader,
  Sec,
  SkeletonBox,
  SkeletonRingsRow,
  SkeletonSec,
  useLoad,
  useOpen,
} from '@/ui';

import { mad, thousands } from './amounts';
import { schoolSums } from './invoiceList';
import { chunkRows } from './invoiceMonths';
import { urgencyColor } from './invoiceStatus';

/**
 * The order here is the order on screen. `as const` keeps labels and routes as literal types for
 * `t` and `openScreen`, while `satisfies` still checks icons and routes. Recording a payment is
 * not among them, as it has the large button above the tiles.
 */
const WAYS = [
  { icon: 'add-circle-outline', label: 'home.nouvelleFact', href: '/facturation-nouvelle' },
  { icon: 'receipt-outline', label: 'home.factures', href: '/facturation-factures' },
  { icon: 'list-outline', label: 'home.historiquePaiements', href: '/facturation-historique' },
  { icon: 'people-outline', label: 'home.parFamille', href: '/facturation-familles' },
  {
    icon: 'hourglass-outline',
    label: 'facturation.declarations',
    href: '/facturation-declarations',
  },
  { icon: 'alert-circle-outline', label: 'home.relances', href: '/facturation-relances' },
  { icon: 'flash-outline', label: 'home.facturationAuto', href: '/facturation-auto' },
] as const satisfies { icon: IconName; label: string; href: Href }[];

/**
 * No status and no search text: the sort alone decides which invoices make the short list.
 */
const URGENT = { status: null, query: '', sort: 'overdue' } as const;
/**
 * The skeleton at the end of Bones draws as many cells; change both together, or the page jumps
 * when the data arrives.
 */
const URGENT_ROWS = 5;

/** The direction's way into billing. */
export function FacturationScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // The keys of this object are the ones the render function below receives, so a request added
  // here is at hand there under the same name.
  const billing = useLoad(
    () => ({
      totals: fetchInvoiceTotals(getSchoolId()),
      urgent: fetchInvoicePage(getSchoolId(), URGENT, URGENT_ROWS),
      figures: fetchDirectorKPIs(getSchoolId(), localDay()),
    }),
    [],
  );
  // Seven ways in rows of two make 2 + 2 + 2 + 1. The lone last tile gets an invisible neighbour
  // with the same flex, without which it would stretch over the whole row. `row[0]!` counts on
  // chunkRows giving no empty row.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('profil.facturation')} />
      <LoadScroll load={billing} skeleton={<Bones />}>
        {({ totals, urgent, figures }) => (
          <View style={styles.page}>
            <Rings totals={totals} paid={figures.totalPaid} />
            <View style={styles.ways}>
              <AnimatedPress
                accessibilityRole="button"
                onPress={() => openScreen('/facturation-paiement')}
                style={styles.mainWay}
              >
                <Icon name="card-outline" size={22} color={T.card} />
                <Text style={styles.mainLabel}>{t('home.enregistrerPaiement')}</Text>
                <Icon name="chevron-forward" size={18} color={T.card} />
              </AnimatedPress>
              {chunkRows(WAYS, 2).map((row) => (
                <View key={row[0]!.href} style={styles.row}>
                  {row.map(({ icon, label, href }) => (
                    <AnimatedPress
                      key={href}
                      accessibilityRole="button"
                      onPress={() => openScreen(href)}
                      style={styles.way}
                    >
                      <Icon name={icon} size={24} color={T.blue} />
                      <Text style={styles.wayLabel}>{t(label)}</Text>
                    </AnimatedPress>
                  ))}
                  {row.length === 1 && <View style={[styles.way, styles.none]} />}
                </View>
              ))}
            </View>
            <Sec title={t('home.activiteRecente')}>
              {urgent.map((invoice, index) => (
                <UrgentRow
                  key={invoice.id}
                  invoice={invoice}
                  first={index === 0}
                  onPress={() =>
                    openScreen({
                      pathname: '/facturation-detail',
                      params: { invoiceId: invoice.id },
                    })
                  }
                />
              ))}
            </Sec>
          </View>
        )}
      </LoadScroll>
    </View>
  );
}

/**
 * Turns the totals and the paid sum into three rings with an amount under each. The paid sum comes
 * from the director's figures and not from the invoice totals, and schoolSums brings the two
 * together.
 */
function Rings({ totals, paid }: { totals: readonly InvoiceTotal[]; paid: number }) {
  const { t } = useTranslation();
  const sums = schoolSums(totals, paid);
  // Text, arc and amount of a ring are separate measures. The first arc is always full, being the
  // whole the others are seen against. Shares are fractions: a paidShare of 0.456 fills 0.456 of
  // the arc and reads '46%'. The third ring shows the number overdue inside, the due share as its
  // arc and the remaining sum below, which turns green once nothing remains.
  const rings = [
    {
      icon: 'receipt-outline',
      value: thousands(sums.invoiced),
      label: t('profil.facturation'),
      progress: 1,
      color: T.blue,
      amount: sums.invoiced,
      tone: T.label,
    },
    {
      icon: 'checkmark-circle-outline',
      value: `${Math.round(sums.paidShare * 100)}%`,
      label: t('home.payees'),
      progress: sums.paidShare,
      color: T.green,
      amount: paid,
      tone: T.green,
    },
    {
      icon: 'alert-circle-outline',
      value: String(sums.overdue),
      label: t('home.impayes'),
      progress: sums.dueShare,
      color: T.red,
      amount: sums.remaining,
      tone: sums.remaining > 0 ? T.red : T.green,
    },
  ] as const;
  // `amount` and `tone` are taken out first because the rest is spread into ProgressRing as its
  // props. The sum shrinks to stay on one line, and its growth with the system font size is
  // capped, since a third of the width is all it has.
  return (
    <View style={styles.rings}>
      {rings.map(({ amount, tone, ...ring }) => (
        <View key={ring.icon} style={styles.ring}>
          <ProgressRing {...ring} size={76} strokeWidth={6} />
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit
            maxFontSizeMultiplier={1.1}
            style={[styles.sum, { color: ink(tone) }]}
          >
            {mad(amount)}
          </Text>
        </View>
      ))}
    </View>
  );
}

/**
 * `first` suppresses the separator, so lines appear between rows and not above the top one.
 */
type RowProps = { invoice: ListedInvoice; first: boolean; onPress: () => void };

/**
 * The status sets one colour for both the avatar and the amount; the text takes it through `ink`.
 * The amount is the invoice's total, not what is still owed on it.
 */
function UrgentRow({ invoice, first, onPress }: RowProps) {
  const family = invoice.family_name;
  const color = urgencyColor(invoice.status);
  return (
    <AnimatedPress
      accessibilityRole="button"
      onPress={onPress}
      style={[styles.invoice, !first && styles.parted]}
    >
      <Avatar initials={family.charAt(0)} size={36} color={color} />
      <RowTexts title={family} detail={invoice.invoice_number} />
      <Text style={[styles.amount, { color: ink(color) }]}>{mad(invoice.total_mad)}</Text>
    </AnimatedPress>
  );
}

/**
 * Placeholder in the shape of the page. Its rows come from the same chunkRows call as the tiles,
 * so a way added to WAYS lengthens both. The index can serve as key because these rows never move.
 */
const Bones = () => (
  <View style={styles.bones}>
    <SkeletonRingsRow count={3} size={76} />
    <View style={[styles.ways, styles.wayBones]}>
      <SkeletonBox height={56} borderRadius={R.card} />
      {chunkRows(WAYS, 2).map((_, index) => (
        <View key={index} style={styles.row}>
          <SkeletonBox height={80} borderRadius={R.card} style={styles.bone} />
          <SkeletonBox height={80} borderRadius={R.card} style={styles.bone} />
        </View>
      ))}
    </View>
    <SkeletonSec cells={5} />
  </View>
);

/**
 * The box heights in Bones repeat the minimum heights here, 56 for `mainWay` and 80 for `way`.
 * They are minimums so that larger text can make a tile grow instead of being cut.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  page: { gap: 20 },
  rings: {
    flexDirection: 'row',
    marginHorizontal: 16,
    paddingHorizontal: 8,
    paddingVertical: 16,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  ring: { flex: 1, alignItems: 'center', gap: 4, paddingHorizontal: 4 },
  sum: { fontSize: 13, fontWeight: '700', textAlign: 'center' },
  ways: { gap: 10, marginHorizontal: 16 },
  // The rings' bones keep a distance of their own.
  bones: { marginTop: -16 },
  // The sums under the rings have none.
  wayBones: { marginTop: 43, marginBottom: 20 },
  mainWay: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 16,
    borderRadius: R.card,
    backgroundColor: T.blue,
  },
  mainLabel: { flex: 1, fontSize: 16, fontWeight: '600', color: T.card },
  row: { flexDirection: 'row', gap: 10 },
  way: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 80,
    padding: 10,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  wayLabel: { fontSize: 14, fontWeight: '600', textAlign: 'center', color: T.label },
  none: { opacity: 0 },
  bone: { flex: 1 },
  invoice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  amount: { fontSize: 15, fontWeight: '700' },
});
