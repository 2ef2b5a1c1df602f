/*
 * Lays selectable tiles out two to a line and draws each with an icon, a label and a check mark
 * when selected. The caller owns the selection and changes it from onPress. Extra content passed
 * as children is placed under the pressable part, inside the same border.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, type IconName, IconTile } from '@/ui';

/** Tiles, two a line. */
export const TileGrid = ({ children }: { children: ReactNode }) => (
  <View style={styles.grid}>{children}</View>
);

type Props = {
  icon: IconName;
  /**
   * Six-digit hex is needed here: the selected background appends "12" as alpha, 18 of 255 or
   * about 7%.
   */
  color: string;
  label: string;
  selected: boolean;
  onPress: () => void;
  /** Stands below and takes its own presses. */
  children?: ReactNode;
};

/**
 * The border is 1.5 wide in both states and merely takes the card's colour when unselected, so
 * selecting a tile does not move its content. Children are siblings of AnimatedPress, which keeps
 * their touches from calling onPress.
 */
export const SupplyTile = ({ icon, color, label, selected, onPress, children }: Props) => (
  <View style={[styles.tile, selected && { borderColor: color, backgroundColor: `${color}12` }]}>
    <AnimatedPress
      accessibilityRole="button"
      accessibilityState={{ selected }}
      onPress={onPress}
      style={styles.press}
    >
      <IconTile icon={icon} color={color} size={32} />
      <Text
        numberOfLines={2}
        style={[styles.label, selected && [styles.chosen, { color: ink(color) }]]}
      >
        {label}
      </Text>
      {selected && (
        <View style={styles.check}>
          <Icon name="checkmark-circle" size={18} color={color} />
        </View>
      )}
    </AnimatedPress>
    {children}
  </View>
);

/**
 * Two tiles of 48.5% fill 97% of a line, and space-between turns the remaining 3% into the gap. A
 * wider tile or an added column gap could push the second tile to the next line.
 */
const styles = StyleSheet.create({
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    // A tile that opens leaves its neighbour where it is.
    alignItems: 'flex-start',
    justifyContent: 'space-between',
    rowGap: 10,
  },
  tile: {
    width: '48.5%',
    borderWidth: 1.5,
    borderColor: T.card,
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  press: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 60, padding: 8 },
  label: { flex: 1, fontSize: 15, lineHeight: 20, color: T.label },
  chosen: { fontWeight: '700' },
  // Out of the label's way.
  check: { position: 'absolute', top: 4, start: 4 },
});
