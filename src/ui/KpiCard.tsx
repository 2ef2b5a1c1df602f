/*
 * Draws one figure as a card: an icon on a coloured tile, the value with an optional addition, and
 * the label below. It holds no state; `small` picks the reduced sizes for all of these parts
 * together.
 */
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import { Icon, type IconName } from './Icon';

type Props = {
  icon: IconName;
  /**
   * Drawn as it comes, so a 0 shows as "0".
   */
  value: string | number;
  label: string;
  /**
   * Null or an empty text leaves it out, along with the space before it.
   */
  sub?: string | null;
  color: string;
  bg: string;
  small?: boolean;
};

/** A key figure; several stand side by side in a row. */
export const KpiCard = ({ icon, value, label, sub, color, bg, small = false }: Props) => (
  <View style={styles.card}>
    <View style={[styles.tile, small && styles.smallTile, { backgroundColor: bg }]}>
      <Icon name={icon} size={small ? 17 : 19} color={color} />
    </View>
    <Text style={[styles.value, small && styles.smallValue]}>
      {value}
      {!!sub && <Text style={styles.sub}> {sub}</Text>}
    </Text>
    <Text style={[styles.label, small && styles.smallLabel]}>{label}</Text>
  </View>
);

/**
 * `flex: 1` gives cards in one row equal widths, whatever their figures. The small styles come
 * later in each list and replace only what they name.
 */
const styles = StyleSheet.create({
  card: {
    flex: 1,
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 10,
    paddingVertical: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  tile: {
    width: 36,
    height: 36,
    borderRadius: R.iconLg,
    alignItems: 'center',
    justifyContent: 'center',
  },
  smallTile: { width: 32, height: 32, borderRadius: 9 },
  value: { fontSize: 28, fontWeight: '700', letterSpacing: -1, color: T.label },
  smallValue: { fontSize: 24 },
  sub: { fontSize: 15, fontWeight: '400', letterSpacing: 0, color: ink(T.placeholder) },
  label: { fontSize: 12, color: ink(T.placeholder), textAlign: 'center' },
  smallLabel: { fontSize: 11 },
});
