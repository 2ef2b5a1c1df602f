/*
 * Draws one childcare slot as a card that can be pressed, with its times, day, price, places taken
 * and a fill bar. One colour, chosen by the level from fillOf, runs through the icon, the count
 * and the bar. Requests that wait are counted from the reservations and shown only if there are
 * some.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { mad } from '@/billing/amounts';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, RowTexts } from '@/ui';

import { type DaySlot, fillOf } from '../gardeDay';
import { slotDay, timesOf } from '../gardeSlot';

/**
 * The keys are the levels that fillOf returns; a new level needs a colour here.
 */
const COLORS = { full: T.red, filling: T.orange, free: T.green };

/** How full a slot is on the day, and who waits. */
export function SlotCard({ slot, onPress }: { slot: DaySlot; onPress: () => void }) {
  const { t } = useTranslation();
  // A closed slot gets a lock and the word for closed in place of day and price. Its count, bar
  // and colour stay, and it can still be pressed.
  const { reservations, reservedCount, capacity, closed } = slot;
  // The ratio may go above 1 when a slot is overbooked, so the bar is capped: 0.4 gives a width of
  // 40%, and 1.2 gives 100%. The count beside it is not capped.
  const { ratio, level } = fillOf(slot);
  const color = COLORS[level];
  // Counts only "en_attente". The figure over the capacity comes from reservedCount and is not
  // worked out from this list.
  const waiting = reservations.filter(({ status }) => status === 'en_attente').length;
  return (
    <AnimatedPress accessibilityRole="button" onPress={onPress} style={styles.card}>
      <View style={styles.row}>
        <View style={[styles.tile, { backgroundColor: `${color}18` }]}>
          <Icon name={closed ? 'lock-closed-outline' : 'time-outline'} size={20} color={color} />
        </View>
        <RowTexts
          title={leftToRight(timesOf(slot))}
          detail={closed ? t('garde.ferme') : inLine(slotDay(slot, t), mad(slot.price))}
          size={17}
        />
        <View style={styles.end}>
          <Text style={[styles.count, { color: ink(color) }]}>
            {leftToRight(`${reservedCount}/${capacity}`)}
          </Text>
          {waiting > 0 && (
            <Text style={styles.waiting}>{`${waiting} ${t('garde.enAttente')}`}</Text>
          )}
        </View>
      </View>
      <View style={styles.track}>
        <View
          style={[styles.bar, { width: `${Math.min(ratio, 1) * 100}%`, backgroundColor: color }]}
        />
      </View>
    </AnimatedPress>
  );
}

/**
 * The track clips its content and has the same height and radius as the bar, which keeps the ends
 * round at small widths too. Tabular digits have equal widths, so the counts line up from card to
 * card.
 */
const styles = StyleSheet.create({
  card: {
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 12,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  tile: {
    width: 40,
    height: 40,
    borderRadius: R.iconLg,
    alignItems: 'center',
    justifyContent: 'center',
  },
  end: { alignItems: 'flex-end', gap: 4 },
  count: { fontSize: 18, fontWeight: '700', fontVariant: ['tabular-nums'] },
  waiting: {
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 10,
    overflow: 'hidden',
    fontSize: 12,
    fontWeight: '600',
    color: ink(T.orange),
    backgroundColor: `${T.orange}18`,
  },
  track: { height: 6, borderRadius: 3, overflow: 'hidden', backgroundColor: T.g5 },
  bar: { height: 6, borderRadius: 3 },
});
