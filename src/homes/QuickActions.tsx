/*
 * Draws a heading and a wrapping grid of tiles from a list that the caller puts together. It knows
 * nothing of where the tiles lead: a press hands the tile's href back through onOpen. One entrance
 * clock is shared by the tiles, and each finds its own moment in it by its index.
 */
import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { F, T } from '@/theme/tokens';
import { AnimatedPress, type IconName, IconTile } from '@/ui';

import { Entering, useEntrance } from './Entering';

/**
 * The label is also the tile's React key, so two actions in one list must not have the same one.
 */
export type QuickAction = { label: string; icon: IconName; color: string; href: Href };

type Props = {
  /**
   * The order here is the order on the screen, row by row: 13 actions make three full rows and one
   * tile in a fourth.
   */
  actions: readonly QuickAction[];
  /** What the home has loaded: the tiles come in anew with each answer. */
  day: unknown;
  /** Milliseconds from tile to tile. */
  apart?: number;
  onOpen: (href: Href) => void;
};

/** Four tiles a row that lead to what is done many times a day. */
export function QuickActions({ actions, day, apart, onOpen }: Props) {
  const { t } = useTranslation();
  const clock = useEntrance(day, true);
  return (
    <>
      <Text accessibilityRole="header" style={F.sectionTitle}>
        {t('home.actionsRapides')}
      </Text>
      <View style={styles.grid}>
        {actions.map(({ label, icon, color, href }, index) => (
          <Entering
            key={label}
            clock={clock}
            index={index}
            apart={apart}
            rise={12}
            style={styles.place}
          >
            <AnimatedPress
              accessibilityRole="button"
              accessibilityLabel={label}
              scaleDown={0.92}
              onPress={() => onOpen(href)}
              style={styles.action}
            >
              <View style={styles.tile}>
                <IconTile icon={icon} color={color} size={48} />
              </View>
              <Text numberOfLines={2} maxFontSizeMultiplier={1.2} style={styles.label}>
                {label}
              </Text>
            </AnimatedPress>
          </Entering>
        ))}
      </View>
    </>
  );
}

/**
 * Four places of 25% fill the row exactly. Space between columns therefore comes from the padding
 * inside each action; a column gap would push the fourth tile onto the next row.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 12, paddingHorizontal: 8 },
  place: { width: '25%' },
  action: { alignItems: 'center', gap: 6, paddingHorizontal: 4 },
  tile: {
    width: 72,
    height: 72,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.card,
  },
  label: { fontSize: 12, fontWeight: '500', textAlign: 'center', color: T.secondary },
});
