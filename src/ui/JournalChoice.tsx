import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';
import type { Choice } from './choice';
import { Icon } from './Icon';

type Props<Id extends string> = {
  items: readonly Choice<Id>[];
  value: Id | null | undefined;
  onChange: (id: Id) => void;
  layout?: 'tiles' | 'grid' | 'wrap';
  /** The control stands on a card instead of the screen's ground. */
  onCard?: boolean;
  /** The chosen tile has a check in its corner, and its label in its colour. */
  checked?: boolean;
};

/** A single choice, as tall tiles, as one row of cells or as chips. */
export function JournalChoice<Id extends string>({
  items,
  value,
  onChange,
  layout = items.length <= 4 ? 'grid' : 'wrap',
  onCard = false,
  checked = false,
}: Props<Id>) {
  const tiles = layout === 'tiles';
  // With large texts a row of equal parts breaks into pairs instead of cutting its labels.
  const { fontScale } = useWindowDimensions();
  const pairs = layout !== 'wrap' && fontScale > 1.2;
  return (
    <View style={[styles.row, (layout === 'wrap' || pairs) && styles.wrapping]}>
      {items.map(({ id, label, icon, color = T.blue }) => {
        const selected = id === value;
        const filled = selected && !tiles;
        return (
          <AnimatedPress
            key={id}
            accessibilityRole="button"
            accessibilityLabel={label}
            accessibilityState={{ selected }}
            hitSlop={tiles ? undefined : 4}
            scaleDown={tiles ? 0.94 : 0.95}
            onPress={() => onChange(id)}
            style={[
              styles.item,
              styles[layout],
              items.length > 2 && layout === 'grid' && styles.byLength,
              pairs && styles.half,
              { backgroundColor: onCard ? T.bg : T.card },
              filled && { backgroundColor: color },
              selected && tiles && { backgroundColor: `${color}1F`, borderColor: color },
            ]}
          >
            {icon && <Icon name={icon} size={tiles ? 26 : 15} color={filled ? T.card : color} />}
            <Text
              numberOfLines={tiles ? 2 : 1}
              adjustsFontSizeToFit={layout !== 'wrap'}
              minimumFontScale={0.8}
              style={[
                styles.label,
                tiles && styles.tileLabel,
                selected && (tiles ? styles.bold : styles.onColor),
                selected && checked && { color: ink(color) },
              ]}
            >
              {label}
            </Text>
            {selected && checked && (
              <View style={styles.check}>
                <Icon name="checkmark-circle" size={18} color={color} />
              </View>
            )}
          </AnimatedPress>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  wrapping: { flexWrap: 'wrap' },
  item: { alignItems: 'center', justifyContent: 'center' },
  tiles: {
    flex: 1,
    // The icons stay in line when one label takes two lines.
    justifyContent: 'flex-start',
    gap: 6,
    minHeight: 78,
    paddingVertical: 12,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: R.card,
  },
  grid: {
    // Beside `flex`, a phone takes the basis "auto" for 0.
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: 0,
    flexDirection: 'row',
    gap: 6,
    minHeight: 40,
    paddingHorizontal: 2,
    borderRadius: R.cell,
  },
  wrap: {
    flexDirection: 'row',
    gap: 6,
    minHeight: 36,
    paddingHorizontal: 14,
    borderRadius: 18,
  },
  byLength: { flexBasis: 'auto' },
  half: { flexBasis: '45%' },
  label: { flexShrink: 1, fontSize: 14, lineHeight: 21, color: T.secondary },
  tileLabel: { fontSize: 12, lineHeight: 18, textAlign: 'center' },
  bold: { fontWeight: '700' },
  check: { position: 'absolute', top: 4, end: 4 },
  onColor: { fontWeight: '600', color: T.card },
});
