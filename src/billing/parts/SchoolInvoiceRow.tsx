/*
 * Draws one invoice of a list as a pressable card, with the family, child and status above the
 * amount, creation day and invoice number. The status is looked up once, and the colour it gives
 * tints the strip, the avatar and the badge alike. A press hands the invoice's id to the caller,
 * which decides what opens.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { ListedInvoice } from '@/data/invoices';
import { inWords } from '@/i18n/dates';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Avatar, Icon, RowTexts } from '@/ui';

import { mad } from '../amounts';
import { invoiceLook } from '../invoiceStatus';
import { Badge } from './Badge';

type Props = { invoice: ListedInvoice; onOpen: (invoiceId: string) => void };

/**
 * memo compares the props shallowly, so a row is spared a render while the parent passes the same
 * invoice object and the same onOpen. An arrow written inline for onOpen would defeat it.
 */
export const SchoolInvoiceRow = memo(function SchoolInvoiceRow({ invoice, onOpen }: Props) {
  const { t } = useTranslation();
  // label is a translation key, so it has to go through t before it is shown.
  const { color, label } = invoiceLook(invoice.status);
  const { family_name: family, child_name: child } = invoice;
  return (
    <AnimatedPress
      accessibilityRole="button"
      onPress={() => onOpen(invoice.id)}
      style={styles.card}
    >
      <View style={[styles.strip, { backgroundColor: color }]} />
      <View style={styles.line}>
        <Avatar initials={family.charAt(0)} size={38} color={color} />
        <RowTexts oneLine title={family} detail={child} />
        <Badge dot label={t(label)} color={color} />
      </View>
      <View style={[styles.line, styles.facts]}>
        <Text style={styles.amount}>{mad(invoice.total_mad)}</Text>
        <View style={styles.date}>
          <Icon name="calendar-outline" size={14} color={T.placeholder} />
          <Text style={styles.small}>{inWords(invoice.created_at, 'd MMM')}</Text>
        </View>
        <Text style={[styles.small, styles.number]}>{invoice.invoice_number}</Text>
      </View>
    </AnimatedPress>
  );
});

/**
 * The start and end sides follow the reading direction. The start padding of 18 leaves 14 after
 * the strip of 4, as much as at the end, and the hidden overflow cuts the strip to the rounded
 * corners.
 */
const styles = StyleSheet.create({
  card: {
    gap: 10,
    marginHorizontal: 16,
    marginBottom: 8,
    paddingVertical: 14,
    paddingStart: 18,
    paddingEnd: 14,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  strip: { position: 'absolute', start: 0, top: 0, bottom: 0, width: 4 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  small: { fontSize: 13, color: ink(T.placeholder) },
  facts: { flexWrap: 'wrap', rowGap: 4 },
  amount: { fontSize: 16, fontWeight: '700', color: T.label },
  date: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  number: { marginStart: 'auto' },
});
