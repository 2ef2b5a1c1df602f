import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';

/** A choice under its caption, as text fields have one. */
export const Labelled = ({ label, children }: { label: string; children: ReactNode }) => (
  <View style={styles.column}>
    <Text style={styles.label}>{label}</Text>
    {children}
  </View>
);

const styles = StyleSheet.create({
  column: { gap: 6 },
  label: { fontSize: 13, fontWeight: '600', color: ink(T.placeholder) },
});
