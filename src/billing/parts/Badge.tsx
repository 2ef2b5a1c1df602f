import { StyleSheet, Text } from 'react-native';

import { ink } from '@/theme/tokens';

type Props = { label: string; color: string };

export const Badge = ({ label, color }: Props) => (
  <Text style={[styles.badge, { color: ink(color), backgroundColor: `${color}15` }]}>{label}</Text>
);

const styles = StyleSheet.create({
  badge: {
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '600',
  },
});
