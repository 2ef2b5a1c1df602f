import { Redirect, useLocalSearchParams } from 'expo-router';
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeInUp } from 'react-native-reanimated';

import { fetchInvoices, type InvoiceRow } from '@/data/invoices';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  Icon,
  KpiCard,
  LoadList,
  Pills,
  ScreenHeader,
  SearchField,
  SkeletonFilterChips,
  SkeletonInvoiceCard,
  SkeletonKpiRow,
  SkeletonSearchBox,
  useLoad,
  useOpen,
} from '@/ui';

import { thousands } from './amounts';
import { type InvoiceFilter, listedInvoices, listSums } from './invoiceList';
import { chipLook } from './invoiceStatus';
import { SchoolInvoiceRow } from './parts/SchoolInvoiceRow';

const STATUSES = ['en_attente', 'en_retard', 'partiel', 'paye'] as const;

/** A link that names an invoice leads straight to it. */
export function FacturationFacturesScreen() {
  const { invoiceId } = useLocalSearchParams<{ invoiceId?: string }>();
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
  const load = useLoad(() => fetchInvoices(getSchoolId()), []);
  const [filter, setFilter] = useState<InvoiceFilter>({ status: 'all', query: '', sort: 'recent' });
  const change = (part: Partial<InvoiceFilter>) => setFilter((now) => ({ ...now, ...part }));
  const shown = useMemo(() => load.data && listedInvoices(load.data, filter), [load.data, filter]);
  const open = useCallback(
    (invoiceId: string) => openScreen({ pathname: '/facturation-detail', params: { invoiceId } }),
    [openScreen],
  );

  const withCount = (label: string, count: number) => (count > 0 ? `${label} ${count}` : label);
  const head = (invoices: readonly InvoiceRow[]) => (
    <View style={styles.head}>
      <Sums invoices={invoices} />
      <SearchField
        boxStyle={styles.inset}
        placeholder={t('common.search')}
        value={filter.query}
        onChangeText={(query) => change({ query })}
      />
      <Pills
        scrollable
        items={[
          { id: 'all', label: withCount(t('common.all'), invoices.length) },
          ...STATUSES.map((id) => {
            const { label, color } = chipLook(id);
            const count = invoices.filter(({ status }) => status === id).length;
            return { id, label: withCount(t(label), count), color };
          }),
        ]}
        selected={filter.status}
        onChange={(status) => change({ status })}
      />
      <View style={styles.sorts}>
        <Icon name="swap-vertical" size={18} color={T.placeholder} />
        <Pills
          scrollable
          items={[
            { id: 'recent', label: t('facture.recent'), icon: 'time-outline' },
            { id: 'overdue', label: t('facture.urgence'), icon: 'alert-circle-outline' },
            { id: 'amount', label: t('facture.montant'), icon: 'trending-down' },
          ]}
          selected={filter.sort}
          onChange={(sort) => change({ sort })}
        />
      </View>
    </View>
  );

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.factures')} />
      <LoadList
        load={load}
        data={shown}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <SchoolInvoiceRow invoice={item} onOpen={open} />}
        ListHeaderComponent={load.data && head(load.data)}
        skeleton={
          <>
            <SkeletonKpiRow />
            <SkeletonSearchBox />
            <SkeletonFilterChips />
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

function Sums({ invoices }: { invoices: readonly InvoiceRow[] }) {
  const { t } = useTranslation();
  const { invoiced, paid, unpaid } = listSums(invoices);
  const due = unpaid > 0 ? T.red : T.green;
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

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  head: { gap: 12, marginBottom: 12 },
  inset: { marginHorizontal: 16 },
  sums: { flexDirection: 'row', gap: 8, marginHorizontal: 16 },
  sorts: { flexDirection: 'row', alignItems: 'center', marginStart: 16 },
});
