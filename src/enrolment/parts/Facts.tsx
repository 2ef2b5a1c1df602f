/*
 * Turns pairs of label and value into rows, leaving out those whose value is null, undefined or an
 * empty string.
 */
import { StyleSheet, Text, View } from 'react-native';

import { LINE_END } from '@/device/direction';
import { ink, S, T } from '@/theme/tokens';

/**
 * Labels serve as React keys, so they must differ within one table. The filter runs before the
 * index is counted, so the first row that is kept has no line above it, even if others before it
 * were dropped.
 */
type Props = { rows: readonly (readonly [label: string, value: string | null | undefined])[] };

/** What a file says, line by line; what it leaves open has none. */
export const Facts = ({ rows }: Props) =>
  rows
    .filter(([, value]) => value)
    .map(([label, value], index) => (
      <View key={label} style={[styles.row, index > 0 && styles.parted]}>
        <Text style={styles.label}>{label}</Text>
        <Text numberOfLines={3} style={styles.value}>
          {value}
        </Text>
      </View>
    ));

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 16, paddingVertical: 12 },
  parted: { borderTopWidth: S.separator, borderTopColor: T.separator },
  label: { flex: 2, fontSize: 15, color: ink(T.placeholder) },
  value: { flex: 3, fontSize: 15, fontWeight: '500', textAlign: LINE_END, color: T.label },
});
