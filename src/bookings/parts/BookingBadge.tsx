import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';

import { ink, T } from '@/theme/tokens';

const COLORS: Record<string, string> = { confirmee: T.green, en_attente: T.orange };

type Props = { status: string; past?: boolean };

/** How a booking stands. */
export function BookingBadge({ status, past = false }: Props) {
  const { t } = useTranslation();
  const color = past ? T.placeholder : (COLORS[status] ?? T.red);
  return (
    <Text style={[styles.badge, { color: ink(color), backgroundColor: `${color}18` }]}>
      {past ? t('garde.effectuee') : t(`garde.status_${status}` as 'garde.status_confirmee')}
    </Text>
  );
}

const styles = StyleSheet.create({
  badge: {
    paddingHorizontal: 9,
    paddingVertical: 4,
    borderRadius: 11,
    overflow: 'hidden',
    fontSize: 13,
    fontWeight: '600',
  },
});
