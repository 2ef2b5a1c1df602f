/*
 * Draws one family of a list as a pressable card: initial, name, number of children, payment state
 * and what remains to be paid. One colour, looked up from the state, ties the avatar, dot, state
 * text, bar and balance together.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { ListedFamily } from '@/data/balances';
import { ink, T } from '@/theme/tokens';
import { Avatar, Bar, Icon, ListCard } from '@/ui';

import { formatAmount } from '../amounts';
import { stateLook } from '../familyBalances';

/**
 * `onOpen` receives the family, so a list can give the same function to all its cards.
 */
type Props = { family: ListedFamily; onOpen: (family: ListedFamily) => void };

/**
 * `memo` skips a render only while both props keep their identity; an `onOpen` created anew on
 * each render of the list would cancel its effect.
 */
export const FamilyCard = memo(function FamilyCard({ family, onOpen }: Props) {
  const { t } = useTranslation();
  const { name, state, total_invoiced, total_paid, balance, student_count } = family;
  const { color, label } = stateLook(state);
  // The bar is left out when nothing was invoiced, since its `max` would be 0. A balance of 300
  // shows the sum with MAD; a balance of 0 or below shows the green check mark.
  return (
    <ListCard onPress={() => onOpen(family)}>
      <Avatar initials={name.charAt(0).toUpperCase()} color={color} size={44} />
      <View style={styles.texts}>
        <Text ellipsizeMode="middle" numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <View style={styles.line}>
          <Text style={styles.small}>{`${t('home.nEnfants', { count: student_count })} ·`}</Text>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <Text style={[styles.small, styles.state, { color: ink(color) }]}>{t(label)}</Text>
        </View>
        {total_invoiced > 0 && <Bar value={total_paid} max={total_invoiced} color={color} />}
      </View>
      {balance > 0 ? (
        <View style={styles.end}>
          <Text style={[styles.balance, { color: ink(color) }]}>{formatAmount(balance)}</Text>
          <Text style={styles.small}>MAD</Text>
        </View>
      ) : (
        <Icon name="checkmark-circle" size={24} color={T.green} />
      )}
    </ListCard>
  );
});

const styles = StyleSheet.create({
  texts: { flex: 1, gap: 4 },
  name: { fontSize: 16, fontWeight: '600', color: T.label },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 5 },
  dot: { width: 6, height: 6, borderRadius: 3 },
  small: { fontSize: 13, color: ink(T.placeholder) },
  state: { fontWeight: '600' },
  end: { alignItems: 'flex-end' },
  balance: { fontSize: 17, fontWeight: '700' },
});
