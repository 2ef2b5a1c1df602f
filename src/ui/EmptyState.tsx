/*
 * Centres an icon tile, a title and, when given, a subtitle and a button. It keeps no state, and
 * one colour serves the icon, its tile and the button.
 */
import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';

import { Button } from './Button';
import { Icon, type IconName } from './Icon';

type Props = {
  icon: IconName;
  title: string;
  /**
   * The `!!` where this is drawn matters: an empty string would otherwise be rendered as bare text
   * inside a `View`, which React Native does not allow.
   */
  subtitle?: string | null;
  /**
   * The button needs both this and `onCta`; with one of them missing it is left out.
   */
  ctaLabel?: string;
  onCta?: () => void;
  /**
   * Must be a six-digit hex colour, since the tile adds `08` to it for an opacity of about 3%.
   */
  iconColor?: string;
  iconSize?: number;
};

/** What a screen shows when there is nothing to list. */
export const EmptyState = ({
  icon,
  title,
  subtitle,
  ctaLabel,
  onCta,
  iconColor = T.placeholder,
  iconSize = 36,
}: Props) => (
  <View style={styles.column}>
    <View style={[styles.tile, { backgroundColor: `${iconColor}08` }]}>
      <Icon name={icon} size={iconSize} color={iconColor} />
    </View>
    <Text style={styles.title}>{title}</Text>
    {!!subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
    {!!ctaLabel && onCta && (
      <Button label={ctaLabel} color={iconColor} onPress={onCta} style={styles.cta} />
    )}
  </View>
);

const styles = StyleSheet.create({
  column: { alignItems: 'center', gap: 8, paddingHorizontal: 32, paddingVertical: 50 },
  tile: {
    width: 80,
    height: 80,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 4,
  },
  title: { fontSize: 17, fontWeight: '700', color: T.label, textAlign: 'center' },
  subtitle: { fontSize: 14, lineHeight: 20, color: T.secondary, textAlign: 'center' },
  cta: { marginTop: 8 },
});
