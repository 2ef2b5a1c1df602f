/*
 * A small orange badge that is a button or a mere notice, depending on onPress. Without a handler
 * it is disabled and has no button role, so screen readers do not offer it as something to press.
 */
import { Pressable, StyleSheet, Text } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Icon } from '@/ui';

type Props = { label: string; onPress?: () => void; chevron?: boolean };

/** Says beside a child's name that its place is still to be paid. */
export const PaymentBadge = ({ label, onPress, chevron = false }: Props) => (
  <Pressable
    accessibilityRole={onPress && 'button'}
    disabled={!onPress}
    hitSlop={12}
    onPress={onPress}
    style={({ pressed }) => [styles.badge, pressed && styles.pressed]}
  >
    <Icon name="lock-closed" size={11} color={T.orange} />
    <Text style={styles.label}>{label}</Text>
    {chevron && <Icon name="chevron-forward" size={12} color={T.orange} />}
  </Pressable>
);

/**
 * The 18 after the colour is a hex alpha, 24 of 255 or about 9 percent, which needs T.orange to be
 * a six-digit hex colour.
 */
const styles = StyleSheet.create({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 10,
    backgroundColor: `${T.orange}18`,
  },
  pressed: { opacity: 0.6 },
  label: { fontSize: 12, fontWeight: '700', color: ink(T.orange) },
});
