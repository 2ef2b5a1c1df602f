/*
 * Draws one received payment as a pressable row with the family, the invoice number, the day, the
 * sum and the method. The look of the method gives both the tile and the badge their colour, and a
 * press hands the whole payment to the parent.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { ListedPayment } from '@/data/payments';
import { inWords } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, IconTile, RowTexts } from '@/ui';

import { mad } from '../amounts';
import { methodLook } from '../paymentMethods';
import { Badge } from './Badge';

type Props = { payment: ListedPayment; onOpen: (payment: ListedPayment) => void };

/**
 * With memo, a row is drawn again when its payment or onOpen is a new reference. A parent that
 * creates onOpen anew on each render loses that saving for the whole list.
 */
export const PaymentRow = memo(function PaymentRow({ payment, onOpen }: Props) {
  const { t } = useTranslation();
  const { icon, color, label } = methodLook(payment.method);
  const day = inWords(payment.payment_date, 'd MMM');
  return (
    <AnimatedPress accessibilityRole="button" onPress={() => onOpen(payment)} style={styles.row}>
      <IconTile icon={icon} color={color} round />
      <RowTexts oneLine title={payment.family_name} detail={inLine(payment.invoice_number, day)} />
      <View style={styles.end}>
        <Text style={styles.amount}>{mad(payment.amount_mad, '+')}</Text>
        <Badge label={t(label)} color={color} />
      </View>
    </AnimatedPress>
  );
});

/**
 * The row brings its own side and bottom margins, so the list around it needs none.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 68,
    marginHorizontal: 16,
    marginBottom: 8,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  end: { alignItems: 'flex-end', gap: 4 },
  amount: { fontSize: 15, fontWeight: '700', color: ink(T.green) },
});
