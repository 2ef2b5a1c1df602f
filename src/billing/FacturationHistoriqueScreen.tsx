import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import { fetchPayments, type PaymentRow as Payment } from '@/data/payments';
import { inWords } from '@/i18n/dates';
import { getSchoolId } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  Figure,
  Icon,
  LoadList,
  Pills,
  ScreenHeader,
  SearchField,
  SkeletonFilterChips,
  SkeletonKpiRow,
  SkeletonSec,
  useLoad,
  useNow,
  useOpen,
} from '@/ui';

import { formatAmount, mad } from './amounts';
import { PaymentRow } from './parts/PaymentRow';
import { PaymentSheet } from './parts/PaymentSheet';
import {
  type Filter,
  filterPayments,
  groupByMonth,
  monthFigures,
  type Period,
  PERIODS,
} from './paymentHistory';
import { methodLook, PAYMENT_METHODS } from './paymentMethods';

/** All money that the school has received, month by month. */
export function FacturationHistoriqueScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const today = useNow(localDay);
  const [filter, setFilter] = useState<Filter>({ method: null, period: 'all', query: '' });
  const [opened, setOpened] = useState<Payment | null>(null);
  const load = useLoad(async () => fetchPayments(getSchoolId()), []);

  // One list, so that only the rows in sight are drawn: each month's heading, then its payments.
  const rows = useMemo(
    () =>
      load.data &&
      groupByMonth(filterPayments(load.data, filter, today)).flatMap(({ data, ...month }) => [
        month,
        ...data,
      ]),
    [load.data, filter, today],
  );

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('home.historiquePaiements')} />
      <LoadList
        load={load}
        data={rows}
        keyExtractor={(row) => ('month' in row ? row.month : row.id)}
        renderItem={({ item }) =>
          'month' in item ? (
            <MonthHeading {...item} />
          ) : (
            <PaymentRow payment={item} onOpen={setOpened} />
          )
        }
        ListHeaderComponent={
          load.data && (
            <View style={styles.head}>
              <Figures payments={load.data} today={today} />
              <Filters filter={filter} onChange={setFilter} />
            </View>
          )
        }
        skeleton={
          <>
            <SkeletonKpiRow />
            <SkeletonFilterChips />
            <SkeletonSec cells={5} />
          </>
        }
        empty={<EmptyState icon="receipt-outline" title={t('home.aucunPaiement')} />}
      />
      <PaymentSheet
        payment={opened}
        onClose={() => setOpened(null)}
        onOpenInvoice={(invoiceId) => {
          setOpened(null);
          openScreen({ pathname: '/facturation-detail', params: { invoiceId } });
        }}
      />
    </View>
  );
}

function Figures({ payments, today }: { payments: readonly Payment[]; today: string }) {
  const { t } = useTranslation();
  const { total, count, method } = useMemo(() => monthFigures(payments, today), [payments, today]);
  const { label, icon, color } = methodLook(method);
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
  const change = (part: Partial<Filter>) => onChange({ ...filter, ...part });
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

function MonthHeading({ month, total }: { month: string; total: number }) {
  useTranslation(); // The name follows the language.
  const name = inWords(month, 'MMMM yyyy');
  return (
    <View style={styles.heading}>
      <Text accessibilityRole="header" style={styles.month}>
        {name.charAt(0).toUpperCase() + name.slice(1)}
      </Text>
      <Text style={styles.total}>{mad(total)}</Text>
    </View>
  );
}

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
  total: { fontSize: 14, fontWeight: '600', color: T.placeholder },
});
