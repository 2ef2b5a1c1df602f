/*
 * Lists a family's bookings on one side of today, either coming or past, and renders nothing if
 * there are none. A caller that wants both lists renders it twice with the same bookings. Each
 * card shows the day, the times if given and the status, and, where cancelling is possible, a
 * button that passes the id to onCancel. The cancelling set comes from outside and dims and
 * disables the button meanwhile.
 */
import { getDay, parseISO } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { localDay } from '@/data/day';
import { leftToRight } from '@/i18n/leftToRight';
import { ink, R, T } from '@/theme/tokens';
import { Icon, type IconName, RowTexts, Sec } from '@/ui';

import { DAY_NAMES } from '../gardeSlot';
import { writtenDay } from '../mealRules';

import { BookingBadge } from './BookingBadge';

type OwnBooking = {
  id: string;
  /**
   * Has to be written as yyyy-MM-dd. The tile cuts the day number out of it, so "2027-01-05" gives
   * "05", and the filter compares it as text.
   */
  date: string;
  status: string;
  /**
   * Left out of the row when missing or empty.
   */
  times?: string;
  /** Cannot be cancelled on its own. */
  fixed?: boolean;
};

type Props = {
  bookings: readonly OwnBooking[];
  /**
   * Today counts as "coming", so a booking can still be cancelled on its own day.
   */
  when: 'coming' | 'past';
  /** Stands in place of the weekday. */
  icon?: IconName;
  /**
   * Without it the list is read-only. It is called at the press, with no question asked here.
   */
  onCancel?: (id: string) => void;
  /** Those that are being cancelled. */
  cancelling: { has: (id: string) => boolean };
};

/** What the family has booked, from today on or before. */
export function OwnBookings({ bookings, when, icon, onCancel, cancelling }: Props) {
  const { t } = useTranslation();
  const past = when === 'past';
  // The comparison with today comes first, and its result is then matched with past. If today is
  // 2027-01-05, a booking of the 4th gives true and is past, while one of the 5th gives false and
  // is coming. Comparing as text works because the year comes first and the parts are padded with
  // zeros. The order of the bookings is kept.
  const shown = bookings.filter(({ date }) => date < localDay() === past);
  // Leaves before the section is drawn, so no title stands over an empty list.
  if (shown.length === 0) return null;
  return (
    <Sec flat title={t(past ? 'garde.passees' : 'garde.aVenir')}>
      {shown.map(({ id, date, status, times, fixed }) => (
        <View key={id} style={[styles.card, past && styles.past]}>
          <View style={styles.tile}>
            {icon ? (
              <Icon name={icon} size={20} color={T.teal} />
            ) : (
              <>
                <Text maxFontSizeMultiplier={1.2} style={styles.number}>
                  {date.slice(8)}
                </Text>
                <Text maxFontSizeMultiplier={1.2} style={styles.weekday}>
                  {DAY_NAMES[getDay(parseISO(date))]}
                </Text>
              </>
            )}
          </View>
          <RowTexts title={writtenDay(date)} detail={times && leftToRight(times)} />
          <View style={styles.end}>
            <BookingBadge status={status} past={past} />
            {onCancel && !past && !fixed && ['en_attente', 'confirmee'].includes(status) && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={`${t('common.cancel')} ${writtenDay(date)}`}
                hitSlop={8}
                disabled={cancelling.has(id)}
                onPress={() => onCancel(id)}
                style={({ pressed }) => [
                  styles.cancel,
                  (pressed || cancelling.has(id)) && styles.pressed,
                ]}
              >
                <Icon name="close-circle-outline" size={18} color={T.red} />
                <Text style={styles.cancelText}>{t('common.cancel')}</Text>
              </Pressable>
            )}
          </View>
        </View>
      ))}
    </Sec>
  );
}

/**
 * Past cards are dimmed as a whole, badge included; a cancel button is dimmed on its own while
 * pressed or at work.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 8,
    padding: 12,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  past: { opacity: 0.6 },
  tile: {
    width: 46,
    height: 46,
    borderRadius: R.cell,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: `${T.teal}20`,
  },
  number: { fontSize: 18, lineHeight: 21, fontWeight: '700', color: T.label },
  weekday: { fontSize: 11, fontWeight: '600', color: T.secondary },
  end: { alignItems: 'flex-end', gap: 4 },
  cancel: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 36 },
  pressed: { opacity: 0.5 },
  cancelText: { fontSize: 14, fontWeight: '600', color: ink(T.red) },
});
