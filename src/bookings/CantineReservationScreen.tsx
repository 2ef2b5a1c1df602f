/*
 * Lets a user order single lunches for one child and see or cancel the meals that child already
 * has. A first load brings the canteen settings, the school year and the children; a second one,
 * which runs again for another child or year, brings that child's meals and whether a subscription
 * covers them. Days tapped in the calendar are held by useDayBooking and shown again as chips and
 * a total. The footer button opens the payment sheet, and the method picked there starts the
 * booking, where each day becomes a meal and bill of its own.
 */
import { addMonths, endOfMonth, startOfMonth } from 'date-fns';
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { mad } from '@/billing/amounts';
import {
  cancelMealReservation,
  type CantineConfig,
  createOccasionalMealAndBill,
  fetchCantineConfig,
  fetchStudentMealReservations,
  type MealReservation,
} from '@/data/canteen';
import { localDay } from '@/data/day';
import { failed, mapped, ok } from '@/data/result';
import { fetchStudents, fetchStudentsByFamily, type Student } from '@/data/students';
import { inLine } from '@/i18n/leftToRight';
import { isParent } from '@/session/roles';
import { getRole, getSchoolId, getUserId, useAuth } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  Button,
  ChildChips,
  EmptyState,
  FormFooter,
  Icon,
  LoadScroll,
  LoadStates,
  nameOf,
  RowTexts,
  ScreenHeader,
  Sec,
  SkeletonBox,
  useLoad,
  useRowActions,
  withRest,
} from '@/ui';

import { fetchYearId, isSubscribed } from './childToBook';
import { writtenDay } from './mealRules';
import { BookingCalendar } from './parts/BookingCalendar';
import { BookingSheet } from './parts/BookingSheet';
import { OwnBookings } from './parts/OwnBookings';
import { type Method, PaymentMethods } from './parts/PaymentMethods';
import { SumRow } from './parts/SumRow';
import { useDayBooking } from './useDayBooking';

/**
 * A null yearId does not stop the screen from opening: the subscription is then not looked up, and
 * book answers with NO_SCHOOL_YEAR.
 */
type Canteen = { config: CantineConfig; yearId: string | null; children: Student[] };
/**
 * The subscribed flag splits the screen in two: with it the meals are listed without a way to
 * cancel, without it the calendar and the footer appear as well.
 */
type ChildMeals = { meals: MealReservation[]; subscribed: boolean };

/**
 * Staff get the students of the whole school, a parent those of the family in the profile. A
 * parent without a family gets a successful empty list rather than a failure, so the screen shows
 * its empty state and not an error.
 */
async function fetchChildren() {
  const { profile } = useAuth.getState();
  const school = getSchoolId();
  const all = !isParent(profile?.role_name ?? '')
    ? fetchStudents(school)
    : profile?.family_id
      ? fetchStudentsByFamily(school, profile.family_id)
      : Promise.resolve(ok<Student[]>([]));
  // The filter sits after the choice of source, so it holds for staff and parents alike. A student
  // with another status cannot be booked for, even when the route names that student.
  return mapped(all, (children) => children.filter(({ status }) => status === 'actif'));
}

/** Single lunches on chosen days, each with the way in which it will be paid. */
export function CantineReservationScreen() {
  const { t } = useTranslation();
  const { studentId } = useLocalSearchParams<{ studentId?: string }>();
  // Nothing here depends on the chosen child, hence the empty dependency list: switching between
  // children repeats only the second load.
  const canteen = useLoad<Canteen>(
    () => ({
      config: fetchCantineConfig(getSchoolId()),
      yearId: fetchYearId(getSchoolId()),
      children: fetchChildren(),
    }),
    [],
  );
  // Before the first answer data is undefined, so children is an empty list and the lines below
  // work without a child.
  const { config, yearId, children = [] } = canteen.data ?? {};
  const role = getRole();
  // The route's id is only the starting value; from then on the chips decide.
  const [chosenId, setChosenId] = useState(studentId);
  // A missing or unknown id, or one that the status filter removed, falls back to the first child.
  // So child is undefined only when the list is empty.
  const child = children.find(({ id }) => id === chosenId) ?? children[0];
  const { id: childId, school_year_id: ownYearId = null } = child ?? {};
  // Without a child both parts resolve at once to harmless values, no meals and no subscription,
  // and no request is made. The year is a dependency because it arrives with the first load, and
  // the subscription can only be asked for after that.
  const own = useLoad<ChildMeals>(() => {
    // The range runs from the first day of this month to the last day of the next: on 15 March it
    // is 1 March to 30 April. Meals outside it are neither listed nor marked as booked in the
    // calendar.
    const month = startOfMonth(new Date());
    return {
      meals: childId
        ? fetchStudentMealReservations(
            childId,
            localDay(month),
            localDay(endOfMonth(addMonths(month, 1))),
          )
        : Promise.resolve(ok([])),
      subscribed:
        childId && yearId
          ? isSubscribed(childId, ownYearId, 'cantine')
          : Promise.resolve(ok(false)),
    };
  }, [childId, ownYearId, yearId]);
  // The refresh handed over covers both loads, and its promise is fulfilled only when both have
  // come back.
  const booking = useDayBooking(childId, () => Promise.all([canteen.reload(), own.reload()]));
  // Cancelling a meal touches neither the settings nor the children, so only the child's own load
  // is given for the refresh.
  const { doing, run } = useRowActions({ reload: own.reload, rowsLeave: true });

  // A price that is not loaded or not set counts as 0. The same number feeds the summary and each
  // booking call, so the amount shown and the amount sent agree.
  const price = config?.cantine_occasionnel_prix ?? 0;
  const days = booking.selected;
  // Three days at a price of 25 give 3 × 25, so 75 is what mad formats.
  const total = mad(days.length * price);
  // The selected days belong to the previous child, whose booked meals and subscription differ, so
  // they are dropped along with the switch. An undefined id, which an empty chip selection yields,
  // leads back to the first child.
  const choose = (id: string | undefined) => {
    setChosenId(id);
    booking.clear();
  };
  // The callback handles a single day; booking.book supplies that day and the id that goes out as
  // the last argument.
  const book = (method: Method) =>
    booking.book(days, async (day, id) => {
      // Both gaps are returned as failed results instead of being thrown, and before anything is
      // created. They also narrow the types, as the call below needs a family and a year.
      if (!child?.family_id) return failed('NO_FAMILY');
      if (!yearId) return failed('NO_SCHOOL_YEAR');
      // The price passed is that of one meal, not the total: three days at 25 make calls of 25
      // each.
      return createOccasionalMealAndBill(
        getSchoolId(),
        child.id,
        child.family_id,
        yearId,
        day,
        getUserId(),
        price,
        method,
        id,
      );
    });
  // The reservation's id is also the key of the running action, which OwnBookings receives through
  // doing.
  const cancel = (id: string) =>
    run(id, 'cancel', () => cancelMealReservation(id, getSchoolId()), {
      success: t('cantine.reservationAnnulee'),
    });

  const title = t('cantine.reserverRepas');
  // While the settings are loading this is undefined, which counts as open; only loaded settings
  // with single lunches switched off close the screen.
  const closed = config && !config.cantine_occasional_enabled;
  // The strict comparison matters: until the child's data is there the value is undefined, and a
  // plain negation would show the footer before it is known whether a subscription exists.
  const bookable = !closed && !!child && own.data?.subscribed === false;
  return (
    <View style={styles.screen}>
      <ScreenHeader title={child && !closed ? inLine(title, nameOf(child)) : title} />
      <LoadScroll load={withRest(canteen, own)} skeleton={<Skeletons />}>
        {() =>
          closed ? (
            <EmptyState icon="lock-closed-outline" title={t('cantine.occasionalDisabled')} />
          ) : !child ? (
            <EmptyState icon="people-outline" title={t('cantine.aucunEnfant')} />
          ) : (
            <>
              {(!isParent(role) || children.length > 1) && (
                <Sec flat title={t('cantine.selectEnfant')}>
                  <ChildChips selected={[child.id]} onChange={([id]) => choose(id)}>
                    {children}
                  </ChildChips>
                </Sec>
              )}
              <LoadStates load={own} skeleton={<Skeletons />}>
                {({ meals, subscribed }) => (
                  <>
                    {subscribed && (
                      <View style={[styles.card, styles.subscribed]}>
                        <Icon name="checkmark-circle" size={26} color={T.green} />
                        <RowTexts
                          title={t('cantine.abonne')}
                          detail={t('cantine.abonneDesc')}
                          size={17}
                        />
                      </View>
                    )}
                    {(['coming', 'past'] as const).map((when) => (
                      <OwnBookings
                        key={when}
                        when={when}
                        icon="restaurant-outline"
                        bookings={meals.map((meal) => ({
                          ...meal,
                          fixed: meal.week_booking_id !== null,
                        }))}
                        onCancel={subscribed ? undefined : cancel}
                        cancelling={doing}
                      />
                    ))}
                    {!subscribed && (
                      <Sec flat title={t('cantine.selectDates')}>
                        <BookingCalendar
                          selected={days}
                          booked={meals.map(({ date }) => date)}
                          onDay={booking.toggle}
                        />
                        {meals.length > 0 && (
                          <View style={styles.legend}>
                            <View style={styles.dot} />
                            <Text style={styles.note}>{t('cantine.dejaReserve')}</Text>
                          </View>
                        )}
                      </Sec>
                    )}
                  </>
                )}
              </LoadStates>
              {bookable && days.length > 0 && (
                <>
                  <View style={styles.days}>
                    {days.map((day) => (
                      <Pressable
                        key={day}
                        accessibilityRole="button"
                        accessibilityLabel={`${t('common.delete')} ${writtenDay(day)}`}
                        onPress={() => booking.toggle(day)}
                        style={({ pressed }) => [styles.day, pressed && styles.pressed]}
                      >
                        <Text style={styles.dayText}>{writtenDay(day)}</Text>
                        <Icon name="close" size={16} color={T.blue} />
                      </Pressable>
                    ))}
                  </View>
                  <View style={[styles.card, styles.summary]}>
                    <SumRow label={t('cantine.enfant')} value={nameOf(child)} />
                    <SumRow label={t('cantine.repas')} value={`${days.length} × ${mad(price)}`} />
                    <SumRow label={t('cantine.total')} value={total} />
                  </View>
                </>
              )}
            </>
          )
        }
      </LoadScroll>
      {bookable && (
        <FormFooter>
          <Button
            label={t('cantine.confirmerReservation') + (days.length > 1 ? ` (${days.length})` : '')}
            disabled={days.length === 0}
            loading={booking.busy}
            onPress={booking.ask}
          />
        </FormFooter>
      )}
      <BookingSheet booking={booking} title={t('cantine.modePaiement')}>
        <PaymentMethods busy={booking.busy} onChoose={book} />
      </BookingSheet>
    </View>
  );
}

/**
 * Stands in for the whole screen during the first load and for the part below the chips during the
 * second. The blocks borrow the card margins, so they line up with what replaces them.
 */
const Skeletons = () => (
  <>
    <SkeletonBox height={44} borderRadius={R.cell} width="auto" style={styles.card} />
    <SkeletonBox height={320} borderRadius={R.card} width="auto" style={styles.card} />
  </>
);

/**
 * The card style carries margins only; background and padding come from the style combined with
 * it. The day chip's tint appends 15 to the colour as hexadecimal opacity, about 8 percent, which
 * works only while T.blue is written as a six-digit hex colour.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  card: { marginHorizontal: 16, marginBottom: 16 },
  subscribed: {
    flexDirection: 'row',
    gap: 12,
    padding: 14,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  note: { fontSize: 14, lineHeight: 20, color: T.secondary },
  legend: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginTop: 10,
    paddingHorizontal: 20,
  },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: T.orange },
  days: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginHorizontal: 16, marginBottom: 16 },
  day: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 40,
    paddingHorizontal: 12,
    borderRadius: 20,
    backgroundColor: `${T.blue}15`,
  },
  pressed: { opacity: 0.5 },
  dayText: { fontSize: 15, fontWeight: '600', color: ink(T.blue) },
  summary: { paddingHorizontal: 14, borderRadius: R.card, backgroundColor: T.card },
});
