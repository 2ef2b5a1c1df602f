/*
 * Draws a small pill label tinted from one colour. The background appends the hex digits 15 to
 * color as alpha, about 8% opacity, so color must be a six-digit hex string and not a named
 * colour.
 */
import { StyleSheet, Text, View } from 'react-native';

import { ink } from '@/theme/tokens';

type Props = {
  label: string;
  color: string;
  /** Before the label, as a status has one. */
  dot?: boolean;
};

export const Badge = ({ label, color, dot = false }: Props) => (
  <View style={[styles.badge, { backgroundColor: `${color}15` }]}>
    {dot && <View style={[styles.dot, { backgroundColor: color }]} />}
    <Text style={[styles.label, { color: ink(color) }]}>{label}</Text>
  </View>
);

const styles = StyleSheet.create({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 8,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
  label: { fontSize: 12, fontWeight: '600' },
});
