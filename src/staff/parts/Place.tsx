/*
 * Shows a filled green pin with a fixed text inside the zone, or an outlined orange one with the
 * distance outside it.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { leftToRight } from '@/i18n/leftToRight';
import { ink, T } from '@/theme/tokens';
import { Icon } from '@/ui';

import { formatDistance } from '../clock';

type Props = { in_zone: boolean | null; distance_m: number | null };

/** Where somebody clocked in; nothing when that is not known. */
export function Place({ in_zone, distance_m }: Props) {
  // Stands before the early return, since hooks have to run in the same order on every render.
  const { t } = useTranslation();
  // Compared with null, because false is an answer too: outside the zone.
  if (in_zone === null) return null;
  const color = in_zone ? T.green : T.orange;
  return (
    <View style={styles.place}>
      <Icon name={in_zone ? 'location' : 'location-outline'} size={13} color={color} />
      <Text style={[styles.text, { color: ink(color) }]}>
        {in_zone ? t('pointageStaff.geoInZone') : leftToRight(formatDistance(distance_m))}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flexDirection: 'row', alignItems: 'center', gap: 2 },
  text: { fontSize: 12, fontWeight: '500' },
});
