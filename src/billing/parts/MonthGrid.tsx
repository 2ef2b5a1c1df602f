/*
 * Shows a run of months as a grid of cells coloured by the state of their invoices, under a legend
 * drawn from the same colours. For each month the invoices are asked of the caller, then reduced
 * to one status and one sum. A month with invoices is a button that hands the month back; one
 * without is a still cell with a dash. The two name helpers are exported, so that other month
 * views can write months in the same way.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { FamilyInvoice } from '@/data/invoices';
import { inWords, inWordsFirst } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

import { formatAmount } from '../amounts';
import { chunkRows, monthKey, monthStatus, type SchoolMonth, totalOf } from '../invoiceMonths';
import { invoiceLook } from '../invoiceStatus';

type Props = {
  /**
   * Expected in calendar order, since the title is read from the first and the last.
   */
  months: readonly SchoolMonth[];
  /**
   * Called for each month on each render, so it should be a cheap lookup.
   */
  invoicesOf: (month: SchoolMonth) => readonly FamilyInvoice[];
  /**
   * Only called for months that have at least one invoice.
   */
  onOpen: (month: SchoolMonth) => void;
};

/**
 * The order of the legend. Each state goes through invoiceLook, as the cells do, so a change of
 * colour there reaches both.
 */
const STATES = ['paye', 'partiel', 'en_attente', 'en_retard'] as const;

/**
 * The month counts from 0, as Date does. Day 1 exists in each month, whereas day 31 would roll a
 * 30-day month over into the next.
 */
export const monthName = ({ month, year }: SchoolMonth, pattern: string) =>
  inWords(new Date(year, month, 1), pattern);

/** "sept." → "Sept" */
export const shortName = (month: SchoolMonth) =>
  inWordsFirst(new Date(month.year, month.month, 1), 'MMM').replace('.', '');

/** The months of the school year in the colour of their invoices. */
export function MonthGrid({ months, invoicesOf, onOpen }: Props) {
  const { t } = useTranslation();
  // With an empty list both are undefined and the title stays blank. A list from September 2026 to
  // June 2027 gives "2026/2027".
  const [first, last] = [months[0], months.at(-1)];
  // The rows are cut at the default width of chunkRows while the fillers count up to 4, so these
  // two numbers have to agree for the last row to line up.
  return (
    <View style={styles.card}>
      <Text accessibilityRole="header" style={styles.title}>
        {first && last ? `${first.year}/${last.year}` : ''}
      </Text>
      <View style={styles.legend}>
        {STATES.map((state) => {
          const { color, label } = invoiceLook(state);
          return (
            <View key={state} style={styles.state}>
              <View style={[styles.dot, { backgroundColor: color }]} />
              <Text style={styles.stateName}>{t(label)}</Text>
            </View>
          );
        })}
      </View>
      {chunkRows(months).map((row, index) => (
        <View key={index} style={styles.row}>
          {row.map((month) => (
            <Month
              key={monthKey(month)}
              month={month}
              invoices={invoicesOf(month)}
              onPress={() => onOpen(month)}
            />
          ))}
          {/* Keep the last months as wide as those above. */}
          {Array.from({ length: 4 - row.length }, (_, index) => (
            <View key={index} style={[styles.month, styles.gap]} />
          ))}
        </View>
      ))}
    </View>
  );
}

type MonthProps = {
  month: SchoolMonth;
  invoices: readonly FamilyInvoice[];
  onPress: () => void;
};

function Month({ month, invoices, onPress }: MonthProps) {
  const { t } = useTranslation();
  // Leaves before monthStatus and totalOf, which therefore get at least one invoice from here.
  if (invoices.length === 0) {
    return (
      <View style={styles.month}>
        <Text style={[styles.name, styles.faint]}>{shortName(month)}</Text>
        <Text style={styles.faint}>—</Text>
      </View>
    );
  }
  // A cell has room for one colour and icon, so several invoices are first brought down to a
  // single status.
  const { color, icon, label } = invoiceLook(monthStatus(invoices));
  // The currency is left out of the narrow cell but is spoken in the accessibility label.
  const amount = formatAmount(totalOf(invoices));
  return (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityLabel={[monthName(month, 'MMMM yyyy'), t(label), `${amount} MAD`].join(' · ')}
      onPress={onPress}
      style={[styles.month, { backgroundColor: color }]}
    >
      <Text style={styles.name}>{shortName(month)}</Text>
      <Text adjustsFontSizeToFit numberOfLines={1} style={styles.amount}>
        {amount}
      </Text>
      <Icon name={icon} size={14} color={T.card} />
    </AnimatedPress>
  );
}

/**
 * The month style has the neutral background, which a cell with invoices overrides with its status
 * colour. Names are in the card colour to stand out on it, so an empty month needs the faint style
 * to be readable.
 */
const styles = StyleSheet.create({
  card: {
    gap: 8,
    marginHorizontal: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  title: { fontSize: 17, fontWeight: '700', color: T.label },
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 4, marginBottom: 4 },
  state: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  stateName: { fontSize: 12, color: ink(T.placeholder) },
  row: { flexDirection: 'row', gap: 8 },
  month: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    minHeight: 68,
    paddingHorizontal: 4,
    paddingVertical: 8,
    borderRadius: R.cell,
    backgroundColor: T.bg,
  },
  gap: { backgroundColor: 'transparent' },
  name: { fontSize: 13, fontWeight: '700', color: T.card },
  amount: { fontSize: 13, color: T.card },
  faint: { color: ink(T.placeholder) },
});
