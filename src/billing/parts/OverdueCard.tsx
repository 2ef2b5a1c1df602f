/*
 * Shows one overdue invoice as a card with four separate actions: select it, open it, call the
 * family and record a payment. Selection is held by the caller, and the card only reports presses,
 * except for the call, which it starts itself through a phone link. One colour derived from the
 * days overdue ties the avatar, the amount and the badge together.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { phoneOf } from '@/data/families';
import { invoiceFamilyName, invoiceStudentName, type OverdueInvoice } from '@/data/invoices';
import { openExternalUrl } from '@/device/links';
import { callLink } from '@/device/phoneNumber';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Avatar, Button, Icon, IconButton } from '@/ui';

import { mad } from '../amounts';
import { overdueColor } from '../overdue';

import { Badge } from './Badge';

type Props = {
  /**
   * Opening passes this whole object on, while selecting and paying pass only its id.
   */
  invoice: OverdueInvoice;
  selected: boolean;
  onToggle: (invoiceId: string) => void;
  onOpen: (invoice: OverdueInvoice) => void;
  onPay: (invoiceId: string) => void;
};

/**
 * In a long list, ticking one box need not draw the other cards again. For that the caller must
 * keep the invoice object and the three callbacks stable between renders.
 */
export const OverdueCard = memo(function OverdueCard({
  invoice,
  selected,
  onToggle,
  onOpen,
  onPay,
}: Props) {
  const { t } = useTranslation();
  // The background takes this colour as it is, but the amount passes it through ink first, as it
  // is used for text.
  const color = overdueColor(invoice.days_overdue);
  const family = invoiceFamilyName(invoice);
  // An empty name leaves out its line, so the card gets shorter instead of showing a gap.
  const child = invoiceStudentName(invoice);
  // Without a number the call button is not drawn, and the payment button stretches over the full
  // width through its flex.
  const phone = phoneOf(invoice.families);
  // The checkbox sits beside the opening area and not inside it, so ticking does not also open the
  // invoice. Its icon is 26 wide and the hit slop adds 12 on each side, which gives a target of
  // 50.
  return (
    <View style={styles.card}>
      <View style={styles.invoice}>
        <Pressable
          accessibilityRole="checkbox"
          accessibilityLabel={`${family} · ${invoice.invoice_number}`}
          aria-checked={selected}
          hitSlop={12}
          onPress={() => onToggle(invoice.id)}
        >
          <Icon
            name={selected ? 'checkbox' : 'square-outline'}
            size={26}
            color={selected ? T.blue : T.g3}
          />
        </Pressable>
        <AnimatedPress
          accessibilityRole="button"
          onPress={() => onOpen(invoice)}
          style={[styles.invoice, styles.open]}
        >
          <Avatar initials={family.charAt(0).toUpperCase()} color={color} />
          <View style={styles.texts}>
            <Text ellipsizeMode="middle" numberOfLines={1} style={styles.family}>
              {family}
            </Text>
            {!!child && <Text style={styles.small}>{child}</Text>}
            <Text adjustsFontSizeToFit numberOfLines={1} style={styles.small}>
              {invoice.invoice_number}
            </Text>
          </View>
          <View style={styles.end}>
            <Text maxFontSizeMultiplier={1.1} style={[styles.amount, { color: ink(color) }]}>
              {mad(invoice.remaining_mad)}
            </Text>
            <Badge label={t('reminders.days', { count: invoice.days_overdue })} color={color} />
          </View>
        </AnimatedPress>
      </View>
      <View style={styles.actions}>
        {!!phone && (
          <IconButton
            icon="call"
            label={t('home.appeler')}
            size={20}
            color={T.green}
            onPress={() => openExternalUrl(callLink(phone))}
            style={styles.call}
          />
        )}
        <Button
          icon="card-outline"
          color={`${T.blue}10`}
          textColor={T.blue}
          label={t('home.enregistrerPaiement')}
          onPress={() => onPay(invoice.id)}
          style={styles.pay}
        />
      </View>
    </View>
  );
});

/**
 * The invoice style serves twice: for the outer row with the checkbox, and for the pressable part
 * within it, where open adds the flex that fills the rest. The amount may grow with the system
 * font by 1.1 at most, from 15 to 16.5, so it leaves room for the name.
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
  invoice: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  open: { flex: 1 },
  texts: { flex: 1, gap: 2 },
  family: { fontSize: 16, fontWeight: '600', color: T.label },
  small: { fontSize: 13, color: ink(T.placeholder) },
  end: { alignItems: 'flex-end', gap: 4 },
  amount: { fontSize: 15, fontWeight: '700' },
  actions: { flexDirection: 'row', gap: 8 },
  call: {
    width: 48,
    minHeight: 48,
    borderRadius: R.cell,
    backgroundColor: `${T.green}15`,
  },
  pay: { flex: 1 },
});
