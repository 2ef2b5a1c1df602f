/*
 * Draws a read-only card from its props: who is invoiced, for which months, one row for each line
 * of the totals, a reduction row when there is one, and the sum. The amounts arrive computed in
 * the totals and are only formatted here, so a wrong figure has its cause further up. The months
 * are sorted once, and that sorted list serves both the calendar row and the span of dates in a
 * line's detail.
 */
import { parseISO } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { Reduction } from '@/data/fees';
import { formatPeriodRange } from '@/data/invoiceComputation';
import type { Student } from '@/data/students';
import { beginning, inLine } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';
import { groupNameOf, Icon, type IconName, nameOf } from '@/ui';

import { mad } from '../amounts';
import type { wizardTotals } from '../newInvoice';

import { shortName } from './MonthGrid';

/**
 * Taken from the return type of wizardTotals, so a change to its shape shows up here as a type
 * error.
 */
type Totals = ReturnType<typeof wizardTotals>;

type Props = {
  child: Student;
  /**
   * ISO date strings in any order; both the sort and parseISO below rely on that form.
   */
  months: readonly string[];
  /** Those that are taken off. */
  reductions: readonly Reduction[];
  /**
   * The reduced amount is read from here, while the list of reductions gives only the names, so
   * both must come from the same selection.
   */
  totals: Totals;
};

/**
 * parseISO reads a date without a time as local midnight, so "2027-01-01" stays in January. The
 * Date constructor would read it as UTC and give December west of Greenwich.
 */
const monthOf = (period: string) => {
  // getMonth counts from 0, which is what shortName expects.
  const day = parseISO(period);
  return shortName({ month: day.getMonth(), year: day.getFullYear() });
};

/** The invoice before it is made. */
export function InvoiceRecap({ child, months, reductions, totals }: Props) {
  const { t } = useTranslation();
  // Copied first, because sort works in place and the prop is readonly. ISO dates of one format
  // sort by time when sorted as text.
  const periods = [...months].sort();

  // The yearly case comes first, so such a line never shows a multiplier, whatever its times.
  // Otherwise, one time gives the bare amount, and an amount of 500 with times 3 gives 500 × 3,
  // the word for months and the span.
  const detail = ({ amount, times, frequency }: Totals['lines'][number]) => {
    if (frequency === 'annuel')
      return beginning(mad(amount), ` (${t('home.annuel').toLowerCase()})`);
    if (times === 1) return mad(amount);
    // Set apart, so that the numbers of the dates do not join the others among Arabic words.
    const span = `\u2068${formatPeriodRange(periods)}\u2069`;
    // The multiplier belongs to the line, but the span covers the whole choice of months.
    return beginning(mad(amount), ` × ${times} ${t('enfant.mois', { count: times })} — ${span}`);
  };

  return (
    <View style={styles.card}>
      <Fact icon="person-outline">{inLine(nameOf(child), groupNameOf(child.class))}</Fact>
      {periods.length > 0 && (
        <Fact icon="calendar-outline">{periods.map(monthOf).join(t('journal.listSeparator'))}</Fact>
      )}
      <View style={styles.rule} />
      {totals.lines.map((line) => (
        <Line
          key={line.id}
          title={line.description}
          detail={detail(line)}
          amount={mad(line.total)}
        />
      ))}
      {totals.reduction > 0 && (
        <Line
          red
          title={t('reductions.title')}
          detail={reductions.map(({ name }) => name).join(' + ')}
          amount={mad(totals.reduction, '-')}
        />
      )}
      <View style={styles.rule} />
      <View style={styles.line}>
        <Text style={[styles.total, styles.texts]}>{t('home.total')}</Text>
        <Text style={styles.total}>{mad(totals.total)}</Text>
      </View>
    </View>
  );
}

/**
 * The children must be one string, since they go into a single Text.
 */
const Fact = ({ icon, children }: { icon: IconName; children: string }) => (
  <View style={styles.fact}>
    <Icon name={icon} size={18} color={T.placeholder} />
    <Text style={styles.factText}>{children}</Text>
  </View>
);

type LineProps = { title: string; detail: string; amount: string; red?: boolean };

/**
 * The text column takes the spare width, so a long title wraps beside the amount.
 */
const Line = ({ title, detail, amount, red = false }: LineProps) => (
  <View style={styles.line}>
    <View style={styles.texts}>
      <Text style={[styles.title, red && styles.red]}>{title}</Text>
      <Text style={styles.detail}>{detail}</Text>
    </View>
    <Text style={[styles.amount, red && styles.red]}>{amount}</Text>
  </View>
);

const styles = StyleSheet.create({
  card: { gap: 12, padding: 16, borderRadius: R.card, backgroundColor: T.card },
  fact: { flexDirection: 'row', gap: 10 },
  factText: { flex: 1, fontSize: 15, color: T.label },
  rule: { height: S.separator, backgroundColor: T.g4 },
  line: { flexDirection: 'row', gap: 12 },
  texts: { flex: 1, gap: 2 },
  title: { fontSize: 15, fontWeight: '600', color: T.label },
  detail: { fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
  amount: { fontSize: 15, fontWeight: '600', color: T.label },
  red: { color: ink(T.red) },
  total: { fontSize: 18, fontWeight: '800', color: T.label },
});
