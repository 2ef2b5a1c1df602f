/*
 * Draws the week as cards with the dishes, the booking state and, for a day that can be booked,
 * the price. DayCards joins the day states, the menus and the weekday names by position and gives
 * each remaining day to a DayCard. The cards hold no selection: a touch goes up through onToggle,
 * and the change comes back in the days.
 */
import { format, isToday } from 'date-fns';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInDown } from 'react-native-reanimated';

import { mad } from '@/billing/amounts';
import { localDay } from '@/data/day';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, RowTexts } from '@/ui';

import { type Dishes, isBlank, WEEKDAYS } from '../menu';

import { type DayState, shortWeekday } from './dayState';
import { DishList } from './DishList';

type Props = {
  days: readonly DayState[];
  /**
   * Must be in the same order as the days, with a blank entry for a day without dishes; leaving
   * one out would move later menus to the wrong day.
   */
  menu: readonly Dishes[];
  /**
   * Null shows no price, while 0 is shown as a price.
   */
  price: number | null;
  onToggle: (day: string) => void;
};

/** The menu of the week; a touch on a day chooses it for booking. */
export const DayCards = ({ days, menu, price, onToggle }: Props) =>
  days.map((state, index) => {
    const dishes = menu[index]!;
    // A day without a menu still gets a card if it can be booked or is booked already.
    if (isBlank(dishes) && !state.bookable && !state.booked) return null;
    // The delay grows by 120 ms a day: 0 for the first, 480 for the fifth. A day left out still
    // takes its turn. Another week brings new keys, so its cards are mounted afresh and play the
    // entrance again.
    return (
      <Animated.View key={state.day} entering={FadeInDown.duration(300).delay(120 * index)}>
        <DayCard
          {...state}
          weekday={WEEKDAYS[index]!}
          dishes={dishes}
          price={price}
          onToggle={() => onToggle(state.day)}
        />
      </Animated.View>
    );
  });

type CardProps = DayState & {
  weekday: (typeof WEEKDAYS)[number];
  dishes: Dishes;
  price: number | null;
  onToggle: () => void;
};

/**
 * Acts as a checkbox only while the day can be booked; otherwise it is disabled and has no
 * checkbox role.
 */
function DayCard({
  day,
  date,
  weekday,
  bookable,
  selected,
  booked,
  dishes,
  price,
  onToggle,
}: CardProps) {
  const { t } = useTranslation();
  const name = t(`cantine.${weekday}`);
  // Only 'en_attente' is orange; any other booked status turns green. The tone is used only when
  // there is a booking.
  const tone = booked === 'en_attente' ? T.orange : T.green;
  // Later styles win, so the border of a booking replaces the blue of a choice. The booking tag
  // likewise takes the place of the selection circle.
  return (
    <AnimatedPress
      accessibilityRole={bookable ? 'checkbox' : undefined}
      aria-checked={bookable ? selected : undefined}
      disabled={!bookable}
      onPress={onToggle}
      style={[
        styles.card,
        selected && styles.selected,
        booked && { borderColor: tone },
        day < localDay() && styles.past,
      ]}
    >
      <View style={styles.head}>
        <View style={[styles.badge, isToday(date) && styles.today]}>
          <Text maxFontSizeMultiplier={1.2} style={[styles.number, isToday(date) && styles.lit]}>
            {date.getDate()}
          </Text>
          <Text maxFontSizeMultiplier={1.2} style={[styles.short, isToday(date) && styles.lit]}>
            {shortWeekday(date)}
          </Text>
        </View>
        <RowTexts title={name} detail={format(date, 'd/M/yyyy')} size={17} />
        {booked ? (
          <View style={[styles.tag, { backgroundColor: `${tone}18` }]}>
            <Icon
              name={booked === 'en_attente' ? 'time-outline' : 'checkmark'}
              size={14}
              color={tone}
            />
            <Text style={[styles.tagText, { color: ink(tone) }]}>
              {t(booked === 'en_attente' ? 'cantine.enAttente' : 'cantine.dejaReserve')}
            </Text>
          </View>
        ) : (
          (selected || bookable) && (
            <Icon
              name={selected ? 'checkmark-circle' : 'ellipse-outline'}
              size={26}
              color={selected ? T.blue : T.g3}
            />
          )
        )}
      </View>
      {isBlank(dishes) ? (
        <Text style={styles.date}>{t('cantine.menuAVenir')}</Text>
      ) : (
        <DishList dishes={dishes} />
      )}
      {bookable && price !== null && <Text style={styles.price}>{mad(price)}</Text>}
    </AnimatedPress>
  );
}

/**
 * The transparent border keeps its 1.5 of width at all times, so choosing a day changes only the
 * colour and the content does not shift.
 */
const styles = StyleSheet.create({
  card: {
    gap: 12,
    marginHorizontal: 16,
    marginBottom: 12,
    padding: 14,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  selected: { borderColor: T.blue },
  past: { opacity: 0.45 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  badge: {
    width: 46,
    height: 46,
    borderRadius: R.cell,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.bg,
  },
  today: { backgroundColor: T.blue },
  lit: { color: T.card },
  number: { fontSize: 18, lineHeight: 21, fontWeight: '700', color: T.label },
  short: { fontSize: 11, fontWeight: '600', textTransform: 'uppercase', color: ink(T.placeholder) },
  date: { fontSize: 14, color: ink(T.placeholder) },
  tag: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 12,
  },
  tagText: { fontSize: 13, fontWeight: '600' },
  price: { alignSelf: 'flex-end', fontSize: 15, fontWeight: '700', color: ink(T.blue) },
});
