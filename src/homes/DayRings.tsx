/*
 * Turns the day's counts by kind into a row of rings, each filled by its share of the number of
 * children. The table below decides which kinds appear and in what order; other kinds in `entries`
 * are ignored.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import type { DayHead } from '@/data/journal';
import { R, T } from '@/theme/tokens';
import { ProgressRing } from '@/ui';

const RINGS = [
  { type: 'checkin', label: 'home.presences', icon: 'checkmark-circle-outline', color: T.green },
  { type: 'meal', label: 'home.repas', icon: 'restaurant-outline', color: T.orange },
  { type: 'nap', label: 'home.siestes', icon: 'moon-outline', color: T.indigo },
  { type: 'diaper', label: 'home.change', icon: 'water-outline', color: T.teal },
] as const;

/**
 * `total` must be above 0, because it is a divisor; the director's home leaves the rings out when
 * there are no children.
 */
type Props = { entries: DayHead['entries']; total: number };

/** The day's entries of the main kinds beside the number of children. */
export function DayRings({ entries, total }: Props) {
  const { t } = useTranslation();
  return (
    <View style={styles.card}>
      {RINGS.map(({ type, label, icon, color }) => {
        // A kind without entries is missing from the record and counts as 0. One arrival among 40
        // children gives a progress of 0.025 and the text 1/40.
        const count = entries[type] ?? 0;
        return (
          <ProgressRing
            key={type}
            progress={count / total}
            color={color}
            icon={icon}
            value={`${count}/${total}`}
            label={t(label)}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    marginHorizontal: 16,
    marginTop: 16,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
});
