import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

type Props = {
  /** None yet: the tile keeps its height. */
  value?: ReactNode;
  label: string;
  color: string;
};

/** A number over what it counts; several stand side by side in a row. */
export const Figure = ({ value, label, color }: Props) => (
  <View accessible style={[styles.tile, { backgroundColor: `${color}15` }]}>
    <Text
      adjustsFontSizeToFit
      maxFontSizeMultiplier={1.3}
      numberOfLines={1}
      style={[styles.value, { color: ink(color) }]}
    >
      {value}
    </Text>
    <Text numberOfLines={2} maxFontSizeMultiplier={1.1} style={styles.label}>
      {label}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  tile: {
    flex: 1,
    alignItems: 'center',
    paddingHorizontal: 4,
    paddingVertical: 8,
    borderRadius: R.cell,
  },
  value: { minHeight: 30, fontSize: 24, lineHeight: 30, fontWeight: '800', textAlign: 'center' },
  label: { fontSize: 12, textAlign: 'center', color: T.secondary },
});
