/*
 * Shows the days as a row of equal chips under a hint. Each chip is drawn from its DayState, and a
 * touch only reports the day through onToggle, so the caller has to update the days before the
 * chip changes.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

import { WEEKDAYS } from '../menu';

import { type DayState, shortWeekday } from './dayState';

/**
 * Takes no props, so it can stand above any other choice of days.
 */
export function BookingHint() {
  const { t } = useTranslation();
  return (
    <View style={styles.hint}>
      <Icon name="hand-left-outline" size={16} color={T.blue} />
      <Text style={styles.hintText}>{t('cantine.selectionnerJours')}</Text>
    </View>
  );
}

type Props = { days: readonly DayState[]; onToggle: (day: string) => void };

/** The days to book where the menu is a photo, or not out yet. */
export function DayChips({ days, onToggle }: Props) {
  const { t } = useTranslation();
  return (
    <View style={styles.column}>
      <BookingHint />
      <View style={styles.row}>
        {days.map(({ day, date, bookable, selected, booked }, index) => {
          // The position gives the name, so the days must start on Monday and be no more than the
          // five in WEEKDAYS. The chip shows a short weekday; the accessibility label uses this
          // full one.
          const name = t(`cantine.${WEEKDAYS[index]!}`);
          // A choice is blue even on a booked day. Without a choice or a booking the value is
          // falsy, and the chip keeps the card colour.
          const color = selected
            ? T.blue
            : booked && (booked === 'en_attente' ? T.orange : T.green);
          // Only a chip without a colour is dimmed when it cannot be booked, so a booked day stays
          // at full strength.
          return (
            <AnimatedPress
              key={day}
              accessibilityRole="button"
              accessibilityLabel={`${name} ${date.getDate()}`}
              accessibilityState={{ selected, disabled: !bookable }}
              disabled={!bookable}
              scaleDown={0.95}
              onPress={() => onToggle(day)}
              style={[styles.chip, color ? { backgroundColor: color } : !bookable && styles.closed]}
            >
              <Text maxFontSizeMultiplier={1.3} style={[styles.name, color && styles.filled]}>
                {shortWeekday(date)}
              </Text>
              <Text maxFontSizeMultiplier={1.3} style={[styles.number, color && styles.filled]}>
                {date.getDate()}
              </Text>
            </AnimatedPress>
          );
        })}
      </View>
    </View>
  );
}

/**
 * Enlarged text can make a chip taller, since 60 is only its least height.
 */
const styles = StyleSheet.create({
  column: { paddingHorizontal: 16, paddingBottom: 16 },
  hint: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    marginBottom: 12,
  },
  hintText: { flexShrink: 1, fontSize: 14, color: T.secondary },
  row: { flexDirection: 'row', gap: 8 },
  chip: {
    flex: 1,
    minHeight: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: R.cell,
    backgroundColor: T.card,
  },
  closed: { opacity: 0.4 },
  name: { fontSize: 12, fontWeight: '600', textTransform: 'uppercase', color: ink(T.placeholder) },
  number: { fontSize: 20, fontWeight: '700', color: T.label },
  filled: { color: T.card },
});
