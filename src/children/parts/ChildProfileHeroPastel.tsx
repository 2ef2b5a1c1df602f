/*
 * Lays out the card at the top of a child's profile: the avatar beside a few figures, the name,
 * the chips and the buttons, over a pale gradient. It fetches nothing; the avatar, the badge and
 * the medical alerts come in as ready nodes, and presses leave through the callbacks. The gradient
 * needs its size in numbers, so the card first renders without it, measures itself in onLayout and
 * renders again with it behind the content.
 */
import { type ReactNode, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

import { ink, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

type Props = {
  /**
   * Tints the gradient and fills the message button, whose icon and text are in the card colour
   * and must stay readable on it.
   */
  color: string;
  /**
   * Stands in one row with the stats, which share the width that it leaves.
   */
  avatar: ReactNode;
  fullName: string;
  /**
   * Follows the name and may wrap onto a line below it.
   */
  nameBadge?: ReactNode;
  subtitle?: string;
  /**
   * The labels serve as React keys, so they must differ from one another.
   */
  stats: readonly { value: string | number; label: string }[];
  /**
   * color must be a six-digit hex, as two alpha digits are appended for the pill: '#336699'
   * becomes '#33669918', about 9% opaque. Null leaves out the pill but not the medical alerts
   * beside it.
   */
  status: { text: string; color: string } | null;
  medical: ReactNode;
  /** Without it there is no message button. */
  onMessage?: () => void;
  /**
   * Required, unlike onMessage. Without a message button this one takes the room of both.
   */
  onPickup: () => void;
  /**
   * Its button shows an icon alone, so it is the one here that needs a spoken label.
   */
  onInfos: () => void;
};

/** The child at the top of its profile, as its parents see it. */
export function ChildProfileHeroPastel({
  color,
  avatar,
  fullName,
  nameBadge,
  subtitle,
  stats,
  status,
  medical,
  onMessage,
  onPickup,
  onInfos,
}: Props) {
  const { t } = useTranslation();
  // Zero until the first layout, which holds the gradient back. onLayout reports again when the
  // size changes, for instance when the chips wrap, and the gradient follows. It is positioned
  // absolutely and so adds nothing to the card's size; otherwise measuring and drawing could set
  // each other off.
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });
  return (
    <View style={styles.card} onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}>
      {width > 0 && <Pastel color={color} width={width} height={height} />}
      <View style={styles.top}>
        {avatar}
        {stats.map(({ value, label }) => (
          <View key={label} accessible style={styles.stat}>
            <Text numberOfLines={1} maxFontSizeMultiplier={1.3} style={styles.value}>
              {value}
            </Text>
            <Text numberOfLines={1} maxFontSizeMultiplier={1.2} style={styles.label}>
              {label}
            </Text>
          </View>
        ))}
      </View>
      <View style={styles.names}>
        <Text numberOfLines={1} style={styles.name}>
          {fullName}
        </Text>
        {nameBadge}
      </View>
      {!!subtitle && (
        <Text numberOfLines={2} style={styles.subtitle}>
          {subtitle}
        </Text>
      )}
      <View style={styles.chips}>
        {status && (
          <View style={[styles.status, { backgroundColor: `${status.color}18` }]}>
            <View style={[styles.dot, { backgroundColor: status.color }]} />
            <Text numberOfLines={1} style={[styles.statusText, { color: ink(status.color) }]}>
              {status.text}
            </Text>
          </View>
        )}
        {medical}
      </View>
      <View style={styles.actions}>
        {onMessage && (
          <AnimatedPress
            accessibilityRole="button"
            scaleDown={0.96}
            onPress={onMessage}
            style={[styles.action, { backgroundColor: color }]}
          >
            <Icon name="chatbubble-outline" size={17} color={T.card} />
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={1.3}
              style={[styles.actionLabel, styles.light]}
            >
              {t('enfant.btnMessage')}
            </Text>
          </AnimatedPress>
        )}
        <AnimatedPress
          accessibilityRole="button"
          scaleDown={0.96}
          onPress={onPickup}
          style={styles.action}
        >
          <Icon name="qr-code-outline" size={17} color={T.label} />
          <Text numberOfLines={1} maxFontSizeMultiplier={1.3} style={styles.actionLabel}>
            {t('enfant.btnSortie')}
          </Text>
        </AnimatedPress>
        <AnimatedPress
          accessibilityRole="button"
          accessibilityLabel={t('enfant.infos')}
          scaleDown={0.92}
          onPress={onInfos}
          style={[styles.action, styles.infos]}
        >
          <Icon name="information-circle-outline" size={20} color={T.label} />
        </AnimatedPress>
      </View>
    </View>
  );
}

/**
 * The measured size of the card; the drawing and the rectangle in it both use it, so the colour
 * reaches every edge.
 */
type PastelProps = { color: string; width: number; height: number };

/**
 * Fades one colour across the diagonal, from 13% opaque at the top left to 4% at the bottom right.
 * It is rendered before the content and so lies under it, and it lets touches through.
 */
function Pastel({ color, width, height }: PastelProps) {
  // Two cards on one screen must not share a gradient id. Characters that could break the url(#…)
  // reference are taken out: an id such as ':r1:' gives 'pastel-r1'.
  const id = `pastel-${useId().replace(/[^\w-]/g, '')}`;
  return (
    <Svg width={width} height={height} pointerEvents="none" style={StyleSheet.absoluteFill}>
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="1" y2="1">
          <Stop offset="0" stopColor={color} stopOpacity={0.13} />
          <Stop offset="1" stopColor={color} stopOpacity={0.04} />
        </LinearGradient>
      </Defs>
      <Rect width={width} height={height} fill={`url(#${id})`} />
    </Svg>
  );
}

/**
 * card hides its overflow because the gradient is a plain rectangle and would cover the round
 * corners. The buttons' own background, about 75% opaque with BF, lets the tint through. infos
 * undoes the equal share of action with a fixed basis of 48, so the buttons with words divide the
 * rest.
 */
const styles = StyleSheet.create({
  card: {
    gap: 8,
    marginHorizontal: 16,
    padding: 14,
    borderRadius: 22,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  top: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  // Each as wide as its word and its share of the rest: in three equal parts the longest is cut.
  stat: { flexGrow: 1, flexShrink: 1, alignItems: 'center', gap: 2 },
  value: { fontSize: 19, fontWeight: '800', fontVariant: ['tabular-nums'], color: T.label },
  label: { fontSize: 13, color: T.secondary },
  names: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, fontSize: 17, fontWeight: '800', color: T.label },
  subtitle: { fontSize: 14, color: T.secondary },
  chips: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '100%',
    marginVertical: 4,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 12,
  },
  dot: { width: 6, height: 6, borderRadius: 3 },
  statusText: { flexShrink: 1, fontSize: 12, fontWeight: '600' },
  actions: { flexDirection: 'row', gap: 8, marginTop: 2 },
  action: {
    flex: 1,
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 6,
    borderRadius: 20,
    backgroundColor: `${T.card}BF`,
  },
  infos: { flexGrow: 0, flexBasis: 48, paddingHorizontal: 0 },
  actionLabel: { flexShrink: 1, fontSize: 14, fontWeight: '600', color: T.label },
  light: { color: T.card },
});
