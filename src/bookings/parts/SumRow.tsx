/*
 * Draws one line with a label at the start and its value at the end, under a separator.
 */
import { StyleSheet, Text, View } from 'react-native';

import { S, T } from '@/theme/tokens';

/** What something comes to, in a sheet. */
export const SumRow = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.row}>
    <Text style={styles.label}>{label}</Text>
    <Text style={styles.value}>{value}</Text>
  </View>
);

/**
 * Only the label may shrink, so a long one wraps while the value keeps its full width.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    minHeight: 48,
    borderTopWidth: S.separator,
    borderTopColor: T.separator,
  },
  label: { flexShrink: 1, fontSize: 16, color: T.secondary },
  value: { fontSize: 17, fontWeight: '700', color: T.label },
});
