/*
 * Lists the school's invoices page by page under a head with sums, search, status pills and sort
 * pills. Totals and rows are separate loads: the totals are fetched without the filter, while
 * status, settled query and sort decide which rows are asked for. The list waits for the totals
 * before it shows rows, so head and rows appear together. A route that carries an invoice id
 * redirects to the detail screen instead.
 */
import { Redirect, useLocalSearchParams } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeInUp } from 'react-native-reanimated';

import {
  fetchInvoicePage,
  fetchInvoiceTotals,
  type InvoiceFilter,
  type InvoiceTotal,
} from '@/data/invoices';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  Icon,
  KpiCard,
  LoadList,
  NextPage,
  Pills,
  ScreenHeader,
  SearchField,
  SkeletonFilterChips,
  SkeletonInvoiceCard,
  SkeletonKpiRow,
  SkeletonSearchBox,
  useLoad,
  useOpen,
  usePages,
  useSettled,
  withHead,
} from '@/ui';

import { thousands } from './amounts';
import { countOf, listSums } from './invoiceList';
import { chipLook } from './invoiceStatus';
import { SchoolInvoiceRow } from './parts/SchoolInvoiceRow';

/**
 * The order here is the order of the pills. The literal types let an id serve directly as the
 * filter's status.
 */
const STATUSES = ['en_attente', 'en_retard', 'partiel', 'paye'] as const;

/** A link that names an invoice leads straight to it. */
export function FacturationFacturesScreen() {
  const { invoiceId } = useLocalSearchParams<{ invoiceId?: string }>();
  // The list is a component of its own so that its hooks, and with them its requests, do not start
  // when the route only redirects.
  return invoiceId ? (
    <Redirect href={{ pathname: '/facturation-detail', params: { invoiceId } }} />
  ) : (
    <InvoiceList />
  );
}

/** All invoices of the school that are not cancelled. */
function InvoiceList() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // Holds the search text exactly as typed, since the field shows it; the requests use the settled
  // copy below. A null status means no restriction.
  const [filter, setFilter] = useState<InvoiceFilter>({ status: null, query: '', sort: 'recent' });
  // Merges into the latest state rather than the one of this render, so two changes in quick
  // succession both survive.
  const change = (part: Partial<InvoiceFilter>) => setFilter((now) => ({ ...now, ...part }));
  const { status, sort } = filter;
  // Trimmed before it settles: a space typed at the end gives the same query and asks for nothing
  // new.
  const query = useSettled(filter.query.trim());
  // Depends on nothing in the filter, so sums and pill counts keep describing the whole set while
  // the user searches or picks a status.
  const totals = useLoad(() => fetchInvoiceTotals(getSchoolId()), []);
  const invoices = usePages(
    async (limit, last) => fetchInvoicePage(getSchoolId(), { status, query, sort }, limit, last),
    [status, query, sort],
  );
  // Stays the same function as long as openScreen does, so typing in the search field does not
  // hand the rows a new handler.
  const open = useCallback(
    (invoiceId: string) => openScreen({ pathname: '/facturation-detail', params: { invoiceId } }),
    [openScreen],
  );

  // A count of 0 is left out: 3 gives the label followed by 3, while 0 gives the bare label.
  const withCount = (label: string, count: number) => (count > 0 ? `${label} ${count}` : label);
  // Called as a plain function, not used as a component. A component defined in here would be a
  // new type at each render, so React would mount the search field anew and it would lose focus at
  // each letter. The pill 'all' exists only in the interface: it is turned into null on the way to
  // the filter and back again for the selection.
  const head = (all: readonly InvoiceTotal[]) => (
    <View style={styles.head}>
      <Sums totals={all} />
      <SearchField
        boxStyle={styles.inset}
        placeholder={t('common.search')}
        value={filter.query}
        onChangeText={(query) => change({ query })}
      />
      <Pills
        scrollable
        filled
        items={[
          { id: 'all', label: withCount(t('common.all'), countOf(all)) },
          ...STATUSES.map((id) => {
            const { label, color } = chipLook(id);
            return { id, label: withCount(t(label), countOf(all, id)), color };
          }),
        ]}
        selected={status ?? 'all'}
        onChange={(id) => change({ status: id === 'all' ? null : id })}
      />
      <View style={styles.sorts}>
        <Icon name="swap-vertical" size={18} color={T.placeholder} />
        <Pills
          scrollable
          filled
          items={[
            { id: 'recent', label: t('facture.recent'), icon: 'time-outline' },
            { id: 'overdue', label: t('facture.urgence'), icon: 'alert-circle-outline' },
            { id: 'amount', label: t('facture.montant'), icon: 'trending-down' },
          ]}
          selected={sort}
          onChange={(id) => change({ sort: id })}
        />
      </View>
    </View>
  );

  // While totals.data is missing, data is withheld even if rows have arrived. The skeleton follows
  // the same split: the first load draws placeholders for the head too, but once the totals are
  // there only cards are drawn, as the real head is in place.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.factures')} />
      <LoadList
        load={withHead(totals, invoices.load)}
        data={totals.data && invoices.rows}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <SchoolInvoiceRow invoice={item} onOpen={open} />}
        ListHeaderComponent={totals.data && head(totals.data)}
        ListFooterComponent={<NextPage {...invoices} />}
        onEndReached={invoices.loadMore}
        skeleton={
          <>
            {!totals.data && (
              <>
                <SkeletonKpiRow />
                <SkeletonSearchBox />
                <SkeletonFilterChips />
                <SkeletonFilterChips count={3} />
              </>
            )}
            {[0, 1, 2, 3, 4].map((index) => (
              <SkeletonInvoiceCard key={index} />
            ))}
          </>
        }
        empty={<EmptyState icon="receipt-outline" title={t('common.noData')} />}
      />
    </View>
  );
}

function Sums({ totals }: { totals: readonly InvoiceTotal[] }) {
  const { t } = useTranslation();
  const { invoiced, paid, unpaid } = listSums(totals);
  // Red only for an amount above 0; with nothing unpaid the third card turns green like the
  // second.
  const due = unpaid > 0 ? T.red : T.green;
  // The 15 appended to a colour is its alpha in hex, 21 of 255 or about 8 %, which gives a pale
  // ground in the same tone. It works only if the theme colours are six-digit hex.
  return (
    <Animated.View entering={FadeInUp.duration(400)} style={styles.sums}>
      <KpiCard
        small
        icon="receipt-outline"
        value={thousands(invoiced)}
        label={t('home.facture')}
        color={T.blue}
        bg={`${T.blue}15`}
      />
      <KpiCard
        small
        icon="checkmark-circle-outline"
        value={thousands(paid)}
        label={t('home.paye')}
        color={T.green}
        bg={`${T.green}15`}
      />
      <KpiCard
        small
        icon="alert-circle-outline"
        value={thousands(unpaid)}
        label={t('home.impayes')}
        color={due}
        bg={`${due}15`}
      />
    </Animated.View>
  );
}

/**
 * The sort row has a margin at its start only, so its pills can scroll right out to the far edge;
 * marginStart also follows the writing direction.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, marginBottom: 12 },
  inset: { marginHorizontal: 16 },
  sums: { flexDirection: 'row', gap: 8, marginHorizontal: 16 },
  sorts: { flexDirection: 'row', alignItems: 'center', marginStart: 16 },
});
