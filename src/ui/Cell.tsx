/*
 * Draws a row with an optional icon, a title, a line below it, a badge and an arrow. The badge is
 * built once and put in one of two places, depending on the phone's font size.
 */
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import { ink, R, S, T } from '@/theme/tokens';

import { Icon, type IconName } from './Icon';

type Props = {
  icon?: IconName;
  /** A tint of the icon's colour when not given. */
  iconBg?: string;
  /**
   * Has to be read before iconBg in the parameter list, because the default there is made from it:
   * "#112233" gives a tile of "#11223315". Without it the tile gets no colour.
   */
  iconColor?: string;
  title: string;
  subtitle?: string | null;
  /**
   * Nothing is drawn for 0 or an empty text, so a count can be passed as it is.
   */
  badge?: string | number | null;
  badgeColor?: string;
  /**
   * On by default, also in a row without onPress.
   */
  chevron?: boolean;
  /**
   * Leaves out the separating line, which would otherwise double the edge of the group.
   */
  last?: boolean;
  red?: boolean;
  onPress?: () => void;
};

/** Letters above this size leave no room for a title beside its badge. */
const LARGE = 1.2;

/** One row of a grouped list. */
export function Cell({
  icon,
  iconColor,
  iconBg = iconColor && `${iconColor}15`,
  title,
  subtitle,
  badge,
  badgeColor = T.blue,
  chevron = true,
  last = false,
  red = false,
  onPress,
}: Props) {
  // A scale of 1.2 still keeps the badge beside the title, 1.3 puts it below. The hook draws the
  // row again when the setting changes.
  const below = useWindowDimensions().fontScale > LARGE;
  // In its place below, the badge may take the full width instead of 40 percent. That style has to
  // come after the badge's own to win.
  const tag = !!badge && (
    <View style={[styles.badge, below && styles.below, { backgroundColor: `${badgeColor}12` }]}>
      <Text style={[styles.badgeText, { color: ink(badgeColor) }]}>{badge}</Text>
    </View>
  );
  // The role of a button is given only when there is something to press, so that a plain row is
  // not announced as one.
  return (
    <Pressable
      accessibilityRole={onPress && 'button'}
      onPress={onPress}
      style={({ pressed }) => [styles.row, !last && styles.separated, pressed && styles.pressed]}
    >
      {icon && (
        <View style={[styles.tile, { backgroundColor: iconBg }]}>
          <Icon name={icon} size={17} color={iconColor} />
        </View>
      )}
      <View style={styles.texts}>
        <Text style={[styles.title, red && styles.red]}>{title}</Text>
        {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
        {below && tag}
      </View>
      {!below && tag}
      {chevron && <Icon name="chevron-forward" size={15} color={T.g3} />}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 50,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  separated: { borderBottomWidth: S.separator, borderBottomColor: T.separator },
  pressed: { opacity: 0.6 },
  tile: {
    width: 30,
    height: 30,
    borderRadius: R.icon,
    alignItems: 'center',
    justifyContent: 'center',
  },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: 17, color: T.label },
  red: { color: ink(T.red) },
  subtitle: { fontSize: 13, color: ink(T.placeholder) },
  badge: { maxWidth: '40%', borderRadius: 10, paddingHorizontal: 8, paddingVertical: 3 },
  below: { maxWidth: '100%', alignSelf: 'flex-start' },
  badgeText: { fontSize: 11, fontWeight: '600', textAlign: 'center' },
});
