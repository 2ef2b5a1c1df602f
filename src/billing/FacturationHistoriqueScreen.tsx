/*
 * Shows payments page by page with a heading and a sum per month, under a head with figures,
 * search and pills for method and period. The loaded payments pass through withMonths, so the list
 * holds two kinds of row, told apart by the key 'month'. The figures are a separate load that
 * depends on the current month and not on the filter. Both the start of that month and the bounds
 * of the chosen period are derived from today's date, which a hook keeps current.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import {
  fetchPaymentPage,
  fetchPaymentTotals,
  type ListedPayment,
  type PaymentMethod,
  type PaymentTotal,
} from '@/data/payments';
import { inWordsFirst } from '@/i18n/dates';
import { getSchoolId } from '@/session/useAuth';
import { ink, T } from '@/theme/tokens';
import {
  EmptyState,
  Figure,
  Icon,
  LoadList,
  NextPage,
  Pills,
  ScreenHeader,
  SearchField,
  SkeletonFilterChips,
  SkeletonKpiRow,
  SkeletonSec,
  useLoad,
  useNow,
  useOpen,
  usePages,
  useSettled,
  withHead,
} from '@/ui';

import { formatAmount, mad } from './amounts';
import { PaymentRow } from './parts/PaymentRow';
import { PaymentSheet } from './parts/PaymentSheet';
import { daysOf, figuresOf, monthStart, type Period, PERIODS, withMonths } from './paymentHistory';
import { methodLook, PAYMENT_METHODS } from './paymentMethods';

/**
 * A null method stands for all methods, while the period has a value 'all' of its own. The query
 * is the raw text of the field.
 */
type Filter = { method: PaymentMethod | null; period: Period; query: string };

/** All money that the school has received, month by month. */
export function FacturationHistoriqueScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // Held by a hook rather than read once, so a screen left open past midnight can move on to the
  // new day.
  const today = useNow(localDay);
  const [filter, setFilter] = useState<Filter>({ method: null, period: 'all', query: '' });
  const [opened, setOpened] = useState<ListedPayment | null>(null);
  const month = monthStart(today);
  // Tied to the month's start, not to the day: passing from 30 to 31 March keeps the figures, and
  // 1 April asks for new ones.
  const totals = useLoad(() => fetchPaymentTotals(getSchoolId(), month), [month]);
  const { method } = filter;
  // Taken apart into from and to, so the dependencies below compare the two bounds themselves and
  // not the object that holds them.
  const { from, to } = daysOf(filter.period, today);
  const query = useSettled(filter.query.trim());
  const payments = usePages(
    async (limit, last) =>
      fetchPaymentPage(getSchoolId(), { method, from, to, query }, limit, last),
    [method, from, to, query],
  );
  // Grouping is redone only when the payments change, not at each letter typed in the search. It
  // runs over all rows held so far, not over one page, so a month that spans two pages is not cut
  // at the break. Missing rows stay missing, which keeps loading distinct from an empty list.
  const rows = useMemo(() => payments.rows && withMonths(payments.rows), [payments.rows]);

  // Headings are keyed by their month and payments by their id. A month may therefore stand only
  // once among the rows, or two headings would share a key. As on the other lists, data waits for
  // the totals, and the skeleton leaves out the head once they are there.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.historiquePaiements')} />
      <LoadList
        load={withHead(totals, payments.load)}
        data={totals.data && rows}
        keyExtractor={(row) => ('month' in row ? row.month : row.id)}
        renderItem={({ item }) =>
          'month' in item ? (
            <MonthHeading {...item} />
          ) : (
            <PaymentRow payment={item} onOpen={setOpened} />
          )
        }
        ListHeaderComponent={
          totals.data && (
            <View style={styles.head}>
              <Figures totals={totals.data} />
              <Filters filter={filter} onChange={setFilter} />
            </View>
          )
        }
        ListFooterComponent={<NextPage {...payments} />}
        onEndReached={payments.loadMore}
        skeleton={
          <>
            {!totals.data && (
              <>
                <SkeletonKpiRow />
                <SkeletonFilterChips />
              </>
            )}
            <SkeletonSec cells={5} />
          </>
        }
        empty={<EmptyState icon="receipt-outline" title={t('home.aucunPaiement')} />}
      />
      <PaymentSheet
        payment={opened}
        onClose={() => setOpened(null)}
        onOpenInvoice={(invoiceId) => {
          // Cleared before leaving, or the sheet would still be open on return if this screen
          // stays mounted.
          setOpened(null);
          openScreen({ pathname: '/facturation-detail', params: { invoiceId } });
        }}
      />
    </View>
  );
}

function Figures({ totals }: { totals: readonly PaymentTotal[] }) {
  const { t } = useTranslation();
  const { total, count, method } = figuresOf(totals);
  const { label, icon, color } = methodLook(method);
  // The currency stands in the first label, so the value is the formatted amount alone. In the
  // third figure the icon sits inside the text, which makes it flow in line with the method's
  // name.
  return (
    <View style={styles.figures}>
      <Figure
        value={formatAmount(total)}
        label={`MAD ${t('facture.ceMois').toLowerCase()}`}
        color={T.green}
      />
      <Figure value={count} label={t('home.paiements')} color={T.blue} />
      <Figure
        value={
          <Text style={styles.method}>
            <Icon name={icon} size={16} color={color} /> {t(label)}
          </Text>
        }
        label={`${t('home.methode')} #1`}
        color={color}
      />
    </View>
  );
}

type FiltersProps = { filter: Filter; onChange: (filter: Filter) => void };

function Filters({ filter, onChange }: FiltersProps) {
  const { t } = useTranslation();
  // Builds the whole new filter from the one of this render and hands it up as a plain value. It
  // is meant for one call per event: a second call before the next render would start from the
  // same old filter and undo the first.
  const change = (part: Partial<Filter>) => onChange({ ...filter, ...part });
  // Tapping the method already chosen clears it: with 'x' selected, a tap on 'x' gives null, just
  // as 'all' does. The period pills simply set what was tapped.
  return (
    <>
      <SearchField
        placeholder={t('common.search')}
        value={filter.query}
        onChangeText={(query) => change({ query })}
        boxStyle={styles.search}
      />
      <Pills
        scrollable
        filled
        items={[
          { id: 'all' as const, label: t('common.all') },
          ...PAYMENT_METHODS.map((id) => {
            const { label, color } = methodLook(id);
            return { id, label: t(label), color };
          }),
        ]}
        selected={filter.method ?? 'all'}
        onChange={(id) => change({ method: id === 'all' || id === filter.method ? null : id })}
      />
      <Pills
        scrollable
        filled
        items={Object.entries(PERIODS).map(([id, label]) => ({
          id: id as Period,
          label: t(label),
        }))}
        selected={filter.period}
        onChange={(period) => change({ period })}
      />
    </>
  );
}

/**
 * The heading needs the hook although it takes nothing from it: inWordsFirst is a plain call,
 * which cannot by itself cause a new render when the language changes.
 */
function MonthHeading({ month, total }: { month: string; total: number }) {
  useTranslation(); // The name follows the language.
  // The header role lets screen reader users jump from month to month.
  return (
    <View style={styles.heading}>
      <Text accessibilityRole="header" style={styles.month}>
        {inWordsFirst(month, 'MMMM yyyy')}
      </Text>
      <Text style={styles.total}>{mad(total)}</Text>
    </View>
  );
}

/**
 * Only the month may shrink in a heading, so a long name wraps while the sum beside it keeps its
 * width.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12 },
  figures: { flexDirection: 'row', gap: 8, marginHorizontal: 16 },
  method: { fontSize: 16 },
  search: { marginHorizontal: 16 },
  heading: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 12,
    marginHorizontal: 20,
    marginTop: 20,
    marginBottom: 10,
  },
  month: { flexShrink: 1, fontSize: 17, fontWeight: '700', color: T.label },
  total: { fontSize: 14, fontWeight: '600', color: ink(T.placeholder) },
});
