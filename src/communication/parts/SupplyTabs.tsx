/*
 * Draws two rows of choices for supply requests: icon tabs, and a pair of chips for the urgent
 * filter. Neither component remembers what is chosen. The parent passes the current value,
 * receives the pressed one through onChange and has to pass it back before the highlight moves.
 * The counts also come from the parent.
 */
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { Icon } from '@/ui';

/**
 * The order here is the order on screen. `as const` keeps the ids and translation keys as literal
 * types, from which SupplyTab is derived.
 */
const TABS = [
  { id: 'actives', label: 'supply.tabActives', icon: 'alert-circle-outline', color: T.orange },
  { id: 'historique', label: 'supply.tabHistorique', icon: 'time-outline', color: T.placeholder },
  { id: 'calendrier', label: 'supply.tabCalendrier', icon: 'calendar-outline', color: T.indigo },
] as const;
/**
 * Derived from the ids above, so a tab added to TABS widens this type without a second edit.
 */
export type SupplyTab = (typeof TABS)[number]['id'];

type TabsProps = {
  tab: SupplyTab;
  onChange: (tab: SupplyTab) => void;
  /** How many requests are open. */
  count: number;
  /**
   * Turns the badge from orange to red. With a count of 0 no badge is drawn, so this then has no
   * effect.
   */
  urgent: boolean;
};

export function SupplyTabs({ tab, onChange, count, urgent }: TabsProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.tabs}>
      {TABS.map(({ id, label, icon, color }) => {
        // The second tab's own colour is already the placeholder tone, so when chosen it differs
        // only by its background. That tint appends "15" to the colour as hex alpha (21 of 255,
        // about 8%), which needs six-digit hex tokens.
        const tone = id === tab ? color : T.placeholder;
        return (
          <Pressable
            key={id}
            accessibilityRole="button"
            accessibilityState={{ selected: id === tab }}
            onPress={() => onChange(id)}
            style={({ pressed }) => [
              styles.tab,
              id === tab && { backgroundColor: `${color}15` },
              pressed && styles.pressed,
            ]}
          >
            <View style={styles.icon}>
              <Icon name={icon} size={22} color={tone} />
              {id === 'actives' && count > 0 && (
                <Text
                  maxFontSizeMultiplier={1.3}
                  style={[styles.badge, urgent && styles.urgentBadge]}
                >
                  {count}
                </Text>
              )}
            </View>
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={1.4}
              style={[styles.label, { color: ink(tone) }]}
            >
              {t(label)}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

type ChipsProps = {
  urgentOnly: boolean;
  onChange: (urgentOnly: boolean) => void;
  /** How many open requests are urgent. */
  count: number;
};

/**
 * Each chip's boolean is its key, the value it reports and what is compared with urgentOnly, so
 * exactly one chip is selected. Pressing the selected chip reports the same value again. The 5
 * points of hitSlop above and below bring the 34-point chip to a 44-point touch height.
 */
export function UrgencyChips({ urgentOnly, onChange, count }: ChipsProps) {
  const { t } = useTranslation();
  // A count of 3 adds " (3)" to the word; a count of 0 leaves the word alone.
  const urgentLabel = t('supply.kpiUrgent') + (count > 0 ? ` (${count})` : '');
  return (
    <View style={styles.chips}>
      {[
        { urgent: false, label: t('common.all'), color: T.placeholder },
        { urgent: true, label: urgentLabel, color: T.red },
      ].map(({ urgent, label, color }) => (
        <Pressable
          key={String(urgent)}
          accessibilityRole="button"
          accessibilityState={{ selected: urgent === urgentOnly }}
          hitSlop={5}
          onPress={() => onChange(urgent)}
          style={({ pressed }) => [
            styles.chip,
            urgent === urgentOnly && { backgroundColor: color },
            pressed && styles.pressed,
          ]}
        >
          <Text style={[styles.chipLabel, { color: ink(urgent === urgentOnly ? T.card : color) }]}>
            {label}
          </Text>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * The badge is positioned absolutely, so its appearance does not shift the icon. It starts 16
 * points into a 22-point icon and overlaps it by 6. A line height of 18 with a radius of 9 gives
 * round ends, and the hidden overflow clips the text's background to them.
 */
const styles = StyleSheet.create({
  tabs: { flexDirection: 'row', gap: 8, paddingHorizontal: 16, paddingTop: 16 },
  tab: {
    flex: 1,
    minHeight: 56,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    paddingVertical: 6,
    borderRadius: R.cell,
  },
  pressed: { opacity: 0.6 },
  icon: { flexDirection: 'row' },
  badge: {
    position: 'absolute',
    start: 16,
    top: -4,
    minWidth: 18,
    paddingHorizontal: 5,
    borderRadius: 9,
    fontSize: 11,
    lineHeight: 18,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
    textAlign: 'center',
    color: T.card,
    backgroundColor: T.orange,
    overflow: 'hidden',
  },
  urgentBadge: { backgroundColor: T.red },
  label: { fontSize: 13, fontWeight: '600' },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 16, paddingTop: 10 },
  chip: {
    minHeight: 34,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 17,
    backgroundColor: T.card,
  },
  chipLabel: { fontSize: 14, fontWeight: '600' },
});
