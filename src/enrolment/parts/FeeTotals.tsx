/*
 * Lists the chosen fees, the reductions and the total for one set of billed services and a
 * duration. The reductions and the total come from the functions in firstInvoice; just the amount
 * on each fee's line is worked out here. An estimate changes the wording and merges the reductions
 * into one line, while the total stays the same.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { mad } from '@/billing/amounts';
import { beginning } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';

import type { PricedFee } from '../enrolmentForm';
import { type Billed, computed, monthsOf, type Prices, takenOff } from '../firstInvoice';

type Props = {
  billed: Billed;
  prices: Prices;
  /** In the order in which they are listed; those not chosen are left out. */
  fees: readonly PricedFee[];
  /** For parents: it names what is paid once a year, and the reductions in one line. */
  estimate?: boolean;
};

/** What the chosen services come to: the figures of the invoice itself. */
export function FeeTotals({ billed, prices, fees, estimate = false }: Props) {
  const { t } = useTranslation();
  const months = monthsOf(billed.duration, prices);
  // The total may arrive with decimals or below zero; when drawn it is rounded and held at zero,
  // so 1234.5 shows as 1235 and -20 as 0.
  const { applied, totalReduction, total } = computed(billed, prices);
  const names = applied.map(({ name }) => name).join(' + ');
  // Reductions A and B that take off 300 together make one line, "A + B", with 300. When nothing
  // is taken off, the filter drops that line, which would otherwise have no name and a zero.
  const reductions = estimate
    ? [{ id: 'all', name: names, amount: totalReduction }].filter(({ amount }) => amount > 0)
    : takenOff(billed, prices);
  // The count lets the translation choose between singular and plural.
  const inMonths = ` × ${months} ${t('home.mois', { count: months })}`;
  const inYear = estimate ? ` (${t('home.annee')})` : '';
  return (
    <View style={styles.card}>
      {fees
        .filter(({ id }) => billed.services.includes(id))
        .map(({ id, name, frequency, amount }) => {
          // Any other frequency is charged once: over 3 months a monthly fee of 1500 shows 4500,
          // while a yearly one of 800 stays 800. An amount of zero shows a dash.
          const monthly = frequency === 'mensuel';
          return (
            <View key={id} style={styles.row}>
              <Text style={styles.name}>{beginning(name, monthly ? inMonths : inYear)}</Text>
              <Text style={styles.amount}>
                {amount > 0 ? mad(monthly ? amount * months : amount) : '—'}
              </Text>
            </View>
          );
        })}
      {reductions.map(({ id, name, amount }) => (
        <View key={id} style={styles.row}>
          <Text style={[styles.name, styles.red]}>{name}</Text>
          <Text style={[styles.amount, styles.red]}>{mad(amount, '-')}</Text>
        </View>
      ))}
      <View style={[styles.row, styles.sum]}>
        <Text style={[styles.name, styles.total]}>{t('home.total')}</Text>
        <Text style={styles.total}>{mad(Math.max(0, Math.round(total)))}</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 10, padding: 14, borderRadius: R.cell, backgroundColor: T.card },
  row: { flexDirection: 'row', gap: 12 },
  name: { flex: 1, fontSize: 15, color: T.label },
  amount: { fontSize: 15, fontVariant: ['tabular-nums'], color: T.label },
  red: { color: ink(T.red) },
  sum: { paddingTop: 10, borderTopWidth: S.separator, borderTopColor: T.g4 },
  total: { fontSize: 17, fontWeight: '700', color: T.label },
});
