/*
 * Turns a booking's status into a small tinted label with an icon.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Icon, type IconName } from '@/ui';

type Look = { color: string; icon: IconName };

const LOOKS: Record<string, Look> = {
  confirmee: { color: T.green, icon: 'checkmark-circle' },
  en_attente: { color: T.orange, icon: 'time' },
};
const REFUSED: Look = { color: T.red, icon: 'close-circle' };
const PAST: Look = { color: T.placeholder, icon: 'checkmark-done' };

type Props = { status: string; past?: boolean };

/** How a booking stands. */
export function BookingBadge({ status, past = false }: Props) {
  const { t } = useTranslation();
  // A past booking looks the same whatever its status. Otherwise a status missing from LOOKS, such
  // as 'refusee', is shown in red.
  const { color, icon } = past ? PAST : (LOOKS[status] ?? REFUSED);
  // The added 18 is a hex alpha, 24 of 255 or about 9 %, so the colours must be six-digit hex
  // strings. The cast accepts any status, so a new one needs its own 'garde.status_' text.
  return (
    <View style={[styles.badge, { backgroundColor: `${color}18` }]}>
      <Icon name={icon} size={14} color={color} />
      <Text style={[styles.label, { color: ink(color) }]}>
        {past ? t('garde.effectuee') : t(`garde.status_${status}` as 'garde.status_confirmee')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 9,
    paddingVertical: 4,
    borderRadius: 11,
  },
  label: { flexShrink: 1, fontSize: 13, fontWeight: '600' },
});
