import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { ink, S, T } from '@/theme/tokens';

type Props = {
  label: string;
  value?: string | null;
  color?: string;
  /** In place of a value. */
  children?: ReactNode;
};

/** One line of a sheet: what it is on one side, how much or which on the other. */
export const Fact = ({ label, value, color = T.label, children }: Props) => (
  <View style={styles.row}>
    <Text style={styles.label}>{label}</Text>
    {children ?? (
      <Text numberOfLines={3} style={[styles.value, { color: ink(color) }]}>
        {value}
      </Text>
    )}
  </View>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 16,
    minHeight: 44,
    paddingVertical: 10,
    borderBottomWidth: S.separator,
    borderBottomColor: T.separator,
  },
  label: { flexShrink: 1, fontSize: 15, color: ink(T.placeholder) },
  value: { flexShrink: 1, fontSize: 15, fontWeight: '600' },
});
