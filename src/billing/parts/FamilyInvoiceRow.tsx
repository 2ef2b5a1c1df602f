/*
 * Draws one invoice of a family as a pressable row, either in a plain list or under a month. The
 * status gives colour, label and icon, and `inMonth` decides where the amount goes and whether the
 * date is shown.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import type { FamilyInvoice } from '@/data/invoices';
import { inWords } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, nameOf, RowTexts } from '@/ui';

import { formatAmount, mad } from '../amounts';
import { invoiceLook } from '../invoiceStatus';

type Props = {
  /**
   * `months` is not read here, so invoices without it can be shown too.
   */
  invoice: Omit<FamilyInvoice, 'months'>;
  /** Under a month the amount takes the place of the date. */
  inMonth?: boolean;
  onPress: () => void;
};

/**
 * In a plain list the detail holds status and date, with the amount at the end of the row. Under a
 * month the detail holds status and amount, and the end of the row stays free, so the sum is not
 * shown twice.
 */
export function FamilyInvoiceRow({ invoice, inMonth = false, onPress }: Props) {
  const { t } = useTranslation();
  const { invoice_number, students, status, created_at, total_mad } = invoice;
  const { color, label, icon } = invoiceLook(status);
  const child = students && nameOf(students);
  const date = inWords(created_at, 'd MMM yyyy');
  // The background appends '10' to the colour as a hex alpha, about 6 percent, which needs a
  // colour written as #rrggbb. A 'partiel' invoice swaps its icon for a clock only under a month.
  return (
    <AnimatedPress
      accessibilityRole="button"
      onPress={onPress}
      style={[styles.row, { backgroundColor: `${color}10` }]}
    >
      <Icon
        name={inMonth && status === 'partiel' ? 'time-outline' : icon}
        size={22}
        color={color}
      />
      <RowTexts
        title={inLine(invoice_number, child)}
        detail={inLine(t(label), inMonth ? mad(total_mad) : date)}
      />
      {!inMonth && (
        <Text style={[styles.amount, { color: ink(color) }]}>{formatAmount(total_mad)}</Text>
      )}
      <Icon name="chevron-forward" size={15} color={T.g3} />
    </AnimatedPress>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    marginBottom: 8,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: R.cell,
  },
  amount: { fontSize: 15, fontWeight: '700' },
});
