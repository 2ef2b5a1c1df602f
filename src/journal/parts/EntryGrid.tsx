/*
 * Draws a wrapping grid of buttons, one for each type of entry except incidents, and reports the
 * type that was pressed through `onOpen`. The tiles keep the order of `ENTRY_TYPES`, and their
 * look comes from `JOURNAL_TYPES`.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

import { ENTRY_TYPES, type EntryType, JOURNAL_TYPES } from '../vocabulary';

/** Incidents are written from the home screen. */
const TILES = ENTRY_TYPES.filter((type) => type !== 'incident');

/** One tile for each kind of entry. */
export function EntryGrid({ onOpen }: { onOpen: (type: EntryType) => void }) {
  const { t } = useTranslation();
  return (
    <View style={styles.grid}>
      {TILES.map((type) => {
        // The badge appends two hex digits to `color` as its opacity: 24 in hex is 36 of 255,
        // about 14%. This works only while `color` is written as a six-digit hex value.
        const { title, icon, color } = JOURNAL_TYPES[type];
        return (
          <AnimatedPress
            key={type}
            accessibilityRole="button"
            onPress={() => onOpen(type)}
            style={styles.tile}
          >
            <View style={[styles.badge, { backgroundColor: `${color}24` }]}>
              <Icon name={icon} size={22} color={color} />
            </View>
            <Text adjustsFontSizeToFit numberOfLines={1} style={styles.label}>
              {t(title)}
            </Text>
          </AnimatedPress>
        );
      })}
    </View>
  );
}

/**
 * Two tiles of 40% and the gap fit in a row where a third would not, and growing shares out the
 * rest. A tile left alone in the last row stretches over its full width.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, paddingHorizontal: 16, paddingTop: 16 },
  tile: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    // Two in a row.
    flexGrow: 1,
    flexBasis: '40%',
    minHeight: 64,
    paddingHorizontal: 10,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  badge: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { flex: 1, fontSize: 15, fontWeight: '600', color: T.label },
});
