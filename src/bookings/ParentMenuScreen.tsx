/*
 * Shows a week's menu and lets a parent book lunches for one child, either by the week or by
 * single days. Three loads feed it: the menu by week, the child with its booking rules, and the
 * child's bookings in that week, which wait for the child. From these the screen derives one state
 * per day, and those states drive the cards, the chips and the order at the bottom. Changing week
 * or mode empties the selection. If rules, price or bookings cannot be read, the menu stays but
 * ordering gives way to a retry.
 */
import { format, parseISO } from 'date-fns';
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import {
  createOccasionalMealAndBill,
  fetchStudentMealReservations,
  type MealReservation,
  requestMealReservation,
} from '@/data/canteen';
import { localDay } from '@/data/day';
import { failed, ok } from '@/data/result';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { R, T } from '@/theme/tokens';
import {
  Button,
  FormFooter,
  LoadScroll,
  Pills,
  ScreenHeader,
  SkeletonBox,
  useLoad,
  useOpen,
  useShownDay,
  withRest,
} from '@/ui';

import { fetchMealChild, type MealChild } from './childToBook';
import { isBookable } from './mealRules';
import { dishesOf, fetchWeekMenu, type WeekMenu } from './menu';
import { BookingHint, DayChips } from './parts/DayChips';
import { DayCards } from './parts/DayCards';
import { DayOrder } from './parts/DayOrder';
import type { DayState } from './parts/dayState';
import { MealChildCard } from './parts/MealChildCard';
import { MenuPhoto } from './parts/MenuPhoto';
import { MenuSoon } from './parts/MenuSoon';
import { WeekBar } from './parts/WeekBar';
import { WeekCard } from './parts/WeekCard';
import { useDayBooking } from './useDayBooking';
import { dayAfter, getWeekDates, mondayOf } from './week';

/**
 * Booking by the week ('semaine') or by single days ('jour').
 */
type Mode = 'semaine' | 'jour';

/** One day's lunch, at the price that the parent was shown. */
async function orderMeal(child: MealChild, day: string, bookingId: string) {
  const { id, family_id, yearId, rules } = child;
  // The failures carry short codes here, not translated text.
  if (!family_id) return failed('NO_FAMILY');
  // Demanded for a request as well, though only the billed path uses the year.
  if (!yearId) return failed('NO_SCHOOL_YEAR');
  const [school, me] = [getSchoolId(), getUserId()];
  // With automatic confirmation the meal is booked and billed at once; otherwise only a request
  // goes out, without a price. The asserted dayPrice relies on the screen, which offers day orders
  // only when a price is known.
  return rules.autoConfirm
    ? createOccasionalMealAndBill(
        school,
        id,
        family_id,
        yearId,
        day,
        me,
        rules.dayPrice!,
        '',
        bookingId,
      )
    : requestMealReservation(school, id, family_id, day, me, bookingId);
}

/** The week's menu, and the lunches that a parent books for one child. */
export function ParentMenuScreen() {
  const { t } = useTranslation();
  const open = useOpen();
  // A notice about a booking leads to the week that it is about.
  const { studentId, date } = useLocalSearchParams<{ studentId?: string; date?: string }>();
  // The week is identified by its Monday as a day string. That string is also the key for the
  // menu, the bookings and the scroll area.
  const { shown: monday, show, follow } = useShownDay(mondayOf, mondayOf(date));
  const [chosenMode, setChosenMode] = useState<Mode | null>(null);
  const week = getWeekDates(0, parseISO(monday));

  const menu = useLoad<WeekMenu>(() => fetchWeekMenu(getSchoolId(), monday), [monday]);
  const person = useLoad(() => fetchMealChild(studentId), [studentId]);
  const child = person.data;
  const childId = child?.id;
  // Covers Monday to Sunday: from the 2nd, six days later is the 8th. Without a child it succeeds
  // with an empty list, so an empty list alone does not prove that the child has no bookings.
  const meals = useLoad<MealReservation[]>(
    async () =>
      childId ? fetchStudentMealReservations(childId, monday, dayAfter(monday, 6)) : ok([]),
    [childId, monday],
  );
  // The child is read again along with the meals, since its rules and price decide what may be
  // booked next.
  const reloadBookings = async () => {
    await Promise.all([person.reload(), meals.reload()]);
  };
  const booking = useDayBooking(childId, reloadBookings);
  // Called only while no day is selected, so that the week is not changed under a choice already
  // begun.
  if (booking.selected.length === 0) follow();

  const rules = child?.rules;
  const price = rules?.dayPrice ?? null;
  // A choice counts only while the rules allow it: 'jour' falls back to the week if single days
  // are not enabled, and 'semaine' gives 'jour' if weeks are not. With both enabled and nothing
  // chosen, the week wins.
  const modeOf = (): Mode => {
    if (chosenMode === 'jour' && rules?.dayEnabled) return 'jour';
    return rules?.weekEnabled ? 'semaine' : 'jour';
  };
  const mode = modeOf();
  // Nothing is booked at a price that nobody has told, nor on a day that may be taken.
  const unread =
    person.error !== null || meals.error !== null || (rules?.dayEnabled && price === null);
  // The child's bookings stand above the menu and in it: both come at once.
  const awaited = !unread && (child === undefined || !meals.data);
  // The gate for all ordering by day. It holds only with rules, price and bookings all read, which
  // is what the assertions on rules and price further down depend on.
  const byDay = mode === 'jour' && !!rules?.dayEnabled && !unread && !!meals.data;

  const booked = meals.data ?? [];
  const bookedDays = booked.map(({ date }) => date);
  // One entry for each date of the week. A selected day that is no longer bookable, for instance
  // because a reload found a meal on it, loses its mark here although booking.selected may still
  // list it.
  const days = week.dates.map((date): DayState => {
    const day = localDay(date);
    const bookable = byDay && isBookable(rules!, day, bookedDays);
    return {
      day,
      date,
      bookable,
      selected: bookable && booking.selected.includes(day),
      booked: booked.find((meal) => meal.date === day)?.status,
    };
  });
  // Taken from the derived states and not from booking.selected, so the count, the order and the
  // booking all leave out days that have become unbookable.
  const chosen = days.filter(({ selected }) => selected).map(({ day }) => day);

  // The selected days belong to the week being left; kept, they would remain in the selection
  // without being shown.
  const move = (to: string) => {
    show(to);
    booking.clear();
  };
  const choose = (next: Mode) => {
    setChosenMode(next);
    booking.clear();
  };
  const rows = menu.data?.mode === 'tableau' ? menu.data.rows : [];
  // Either false or a list with at least one row. An empty list would count as true and draw cards
  // without dishes; false leads to the photo or the notice instead, with chips for choosing days.
  // Of five rows with two published, those two remain.
  const published = rows.some((row) => row.is_published) && rows.filter((row) => row.is_published);

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('cantine.title')} />
      {child === undefined && person.error === null && (
        // The arrows stay where the thumb finds them.
        <SkeletonBox height={68} borderRadius={R.card} width="auto" style={styles.childBones} />
      )}
      {child && <MealChildCard child={child} count={chosen.length} />}
      {rules?.dayEnabled && rules.weekEnabled && (
        <View style={styles.modes}>
          <Pills
            items={[
              { id: 'semaine', label: t('cantine.modeSemaine'), icon: 'calendar-outline' },
              { id: 'jour', label: t('cantine.modeJour'), icon: 'today-outline' },
            ]}
            selected={mode}
            onChange={choose}
          />
        </View>
      )}
      <WeekBar
        monday={week.start}
        range={t('cantine.duAu', {
          from: format(week.start, 'd/M'),
          to: format(week.end, 'd/M'),
        })}
        onMove={(weeks) => move(dayAfter(monday, 7 * weeks))}
        onToday={() => move(mondayOf())}
      />
      <LoadScroll
        key={monday}
        load={{
          ...withRest(menu, person, meals),
          data: awaited ? undefined : menu.data,
        }}
        skeleton={[0, 1, 2, 3, 4].map((index) => (
          <SkeletonBox
            key={index}
            height={130}
            borderRadius={R.card}
            width="auto"
            style={styles.block}
          />
        ))}
      >
        {(shown) => (
          <>
            {child && mode === 'semaine' && rules?.weekEnabled && meals.data && (
              <WeekCard
                child={child}
                monday={monday}
                booked={bookedDays}
                onChanged={reloadBookings}
              />
            )}
            {child && mode === 'jour' && bookedDays.length > 0 && (
              // There a booked meal is cancelled.
              <Button
                icon="calendar-outline"
                label={t('garde.mesReservations')}
                color={T.card}
                textColor={T.blue}
                onPress={() =>
                  open({ pathname: '/cantine-reservation', params: { studentId: child.id } })
                }
                style={styles.block}
              />
            )}
            {published ? (
              <>
                {byDay && <BookingHint />}
                <DayCards
                  days={days}
                  menu={week.dates.map((date) => dishesOf(published, date))}
                  price={price}
                  onToggle={booking.toggle}
                />
              </>
            ) : (
              <>
                {shown.mode === 'image' && shown.path ? (
                  <MenuPhoto path={shown.path} />
                ) : (
                  <MenuSoon />
                )}
                {byDay && <DayChips days={days} onToggle={booking.toggle} />}
              </>
            )}
          </>
        )}
      </LoadScroll>
      {unread && (
        <FormFooter>
          <Text accessibilityLiveRegion="polite" style={styles.problem}>
            {t('cantine.reservationIllisible')}
          </Text>
          <Button icon="refresh" label={t('common.retry')} onPress={reloadBookings} />
        </FormFooter>
      )}
      {child && byDay && (
        <DayOrder
          child={child}
          days={chosen}
          price={price!}
          booking={booking}
          onBook={() => booking.book(chosen, (day, id) => orderMeal(child, day, id))}
        />
      )}
    </View>
  );
}

/**
 * The placeholder for the child takes 130 points, 68 of height plus margins of 12 and 50, and so
 * holds room above the week bar while the child loads.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  childBones: { marginHorizontal: 16, marginTop: 12, marginBottom: 50 },
  modes: { alignItems: 'center', marginTop: 12, marginBottom: 4, paddingHorizontal: 16 },
  block: { marginHorizontal: 16, marginBottom: 12 },
  problem: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: T.secondary },
});
