/*
 * Sums up one run of the automatic invoicing in a card: its period, its start, the total and how
 * many invoices were created, skipped or failed. The status picks an icon and a colour, which also
 * tints the total. A press gives the whole run to the parent.
 */
import { format, parseISO } from 'date-fns';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { AutoInvoiceRun } from '@/data/autoInvoices';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, R, S, T } from '@/theme/tokens';
import { AnimatedPress, type IconName, IconTile } from '@/ui';

import { mad } from '../amounts';

import { Badge } from './Badge';

/**
 * Keyed by plain string, so the compiler takes any status to have an entry although just two do.
 * The lookup therefore needs its own fallback.
 */
const STATES: Record<string, { icon: IconName; color: string }> = {
  completed: { icon: 'checkmark-circle', color: T.green },
  failed: { icon: 'alert-circle', color: T.red },
};
/**
 * Stands for every status that is not in STATES, not for one particular value.
 */
const RUNNING = { icon: 'time-outline', color: T.orange } as const;

type Props = { run: AutoInvoiceRun; onOpen: (run: AutoInvoiceRun) => void };

/** How one automatic invoicing went. */
export const RunCard = memo(function RunCard({ run, onOpen }: Props) {
  const { t } = useTranslation();
  // 'completed' gives the green check mark and 'failed' the red alert; anything else falls through
  // to the orange clock, so an unknown status still draws a card.
  const { icon, color } = STATES[run.status] ?? RUNNING;
  // The start is parsed from ISO text and shown in the time zone of the device, with no leading
  // zero for day and month. Period and start go through leftToRight so that their digits keep
  // their order in a right-to-left language. A dry run is marked with a badge, as its figures
  // otherwise look like those of a real one. Errors come as a list, so their number is its length.
  return (
    <AnimatedPress accessibilityRole="button" onPress={() => onOpen(run)} style={styles.card}>
      <View style={styles.head}>
        <IconTile icon={icon} color={color} round />
        <View style={styles.texts}>
          <View style={styles.title}>
            <Text style={styles.period}>{leftToRight(run.period)}</Text>
            {run.dry_run && <Badge label={t('autoInvoice.simulation')} color={T.blue} />}
          </View>
          <Text style={styles.small}>
            {leftToRight(format(parseISO(run.started_at), 'd/M/yyyy HH:mm'))}
          </Text>
        </View>
        <Text style={[styles.amount, { color: ink(color) }]}>{mad(run.total_amount)}</Text>
      </View>
      <View style={styles.counts}>
        <Count value={run.invoices_created} label={t('autoInvoice.creees')} color={T.green} />
        <Count value={run.invoices_skipped} label={t('autoInvoice.ignorees')} color={T.orange} />
        <Count value={run.errors.length} label={t('autoInvoice.erreurs')} color={T.red} />
      </View>
    </AnimatedPress>
  );
});

type CountProps = { value: number; label: string; color: string };

/**
 * Defined below RunCard, which works because it is looked up when a card is rendered, and by then
 * the whole module has been evaluated.
 */
const Count = ({ value, label, color }: CountProps) => (
  <View style={styles.count}>
    <Text style={[styles.value, { color: ink(color) }]}>{value}</Text>
    <Text style={styles.small}>{label}</Text>
  </View>
);

/**
 * Each count takes an equal share of the width, so the three columns line up from card to card
 * whatever their numbers.
 */
const styles = StyleSheet.create({
  card: {
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 8,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  period: { fontSize: 16, fontWeight: '700', color: T.label },
  small: { fontSize: 13, color: ink(T.placeholder) },
  amount: { fontSize: 15, fontWeight: '700' },
  counts: {
    flexDirection: 'row',
    paddingTop: 10,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  count: { flex: 1, alignItems: 'center', gap: 1 },
  value: { fontSize: 18, fontWeight: '700' },
});
