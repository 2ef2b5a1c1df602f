/*
 * A small badge whose icon, text and pale background all come from one colour.
 */
import { StyleSheet, Text, View } from 'react-native';

import { ink } from '@/theme/tokens';
import { Icon, type IconName } from '@/ui';

/**
 * `color` must be six-digit hex, since two alpha digits are appended to it.
 */
type Props = { icon: IconName; label: string; color: string };

export const StateBadge = ({ icon, label, color }: Props) => (
  <View style={[styles.badge, { backgroundColor: `${color}15` }]}>
    <Icon name={icon} size={14} color={color} />
    <Text style={[styles.label, { color: ink(color) }]}>{label}</Text>
  </View>
);

/**
 * `flexShrink` lets a long label wrap within `maxWidth`.
 */
const styles = StyleSheet.create({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    maxWidth: 170,
    paddingHorizontal: 9,
    paddingVertical: 4,
    borderRadius: 10,
  },
  label: { flexShrink: 1, fontSize: 12, fontWeight: '600' },
});
