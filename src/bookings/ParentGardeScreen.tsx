/*
 * Takes a parent from a day to a slot that runs on it, then to a booking or a request. The child's
 * data and the places left are two separate loads: the first follows the student, the second the
 * chosen slot and day. When the school confirms automatically, the footer opens a payment sheet
 * and the booking is billed; otherwise the footer sends a request straight away. After each
 * attempt both loads are refreshed, since prices and places may have moved. A subscribed child
 * sees its bookings but gets no calendar.
 */
import { useLocalSearchParams } from 'expo-router';
import { type ComponentRef, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type ScrollView, StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInDown } from 'react-native-reanimated';

import { mad } from '@/billing/amounts';
import {
  cancelGardeReservation,
  createOccasionalGardeAndBill,
  fetchGardeCapacity,
  type GardeSlot,
  requestGardeReservation,
} from '@/data/childcare';
import { isMissing } from '@/data/errors';
import { failed, ok } from '@/data/result';
import { inLine, leftToRight } from '@/i18n/leftToRight';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Avatar,
  BottomSheet,
  Button,
  EmptyState,
  FormFooter,
  Icon,
  initialsOf,
  LoadScroll,
  LoadStates,
  nameOf,
  RowTexts,
  ScreenHeader,
  Sec,
  showToast,
  SkeletonBox,
  useLoad,
  useOneAction,
  useRowActions,
} from '@/ui';

import { fetchGardeChild, isTaken } from './gardeChild';
import { runsOn } from './gardeDay';
import { timesOf } from './gardeSlot';
import { writtenDay } from './mealRules';
import { BookedChild } from './parts/BookedChild';
import { BookingCalendar } from './parts/BookingCalendar';
import { OwnBookings } from './parts/OwnBookings';
import { type Method, PaymentMethods } from './parts/PaymentMethods';
import { SumRow } from './parts/SumRow';

/** A parent books childcare for one child, a day and a slot at a time. */
export function ParentGardeScreen() {
  const { t } = useTranslation();
  const { studentId } = useLocalSearchParams<{ studentId?: string }>();
  const load = useLoad(() => fetchGardeChild(studentId), [studentId]);
  // The slot choice belongs to the day choice: picking another day clears slotId, and a successful
  // booking clears both.
  const [date, setDate] = useState<string | null>(null);
  const [slotId, setSlotId] = useState<string | null>(null);
  // Wanted state of the payment sheet. The sheet also needs a slot, so it hides if a reload takes
  // the slot away, and it refuses to close while a booking runs.
  const [paying, setPaying] = useState(false);
  // Needed to scroll by hand. Each newly picked day mounts a marker keyed by that date above its
  // slots, and the marker's layout moves the page to calendarTop, so calendar and slots are seen
  // together.
  const page = useRef<ComponentRef<typeof ScrollView>>(null);
  // A ref and not state, because a new measurement needs no redraw; it is read only when the page
  // scrolls.
  const calendarTop = useRef(0);
  const { doing, run } = useRowActions({ reload: load.reload, rowsLeave: true });
  // Nothing is asked until both a slot and a day are chosen. The null given back until then, or
  // for a deleted slot, also keeps the footer hidden.
  const capacity = useLoad(async () => {
    if (!slotId || !date) return ok(null);
    const places = await fetchGardeCapacity(slotId, date);
    // The school may have deleted the slot meanwhile: the booking's refusal tells it.
    return places.error !== null && isMissing(places.error) ? ok(null) : places;
  }, [slotId, date]);

  const garde = load.data;
  // Empty both while loading and before a day is picked, so the notice about no slots checks date
  // as well.
  const offered = garde && date ? garde.slots.filter((slot) => runsOn(slot, date)) : [];
  // Looked up among the slots offered on that day, not among all of them. If a reload drops the
  // chosen slot, this becomes undefined, and price, footer and payment sheet go with it although
  // slotId is still set.
  const slot = offered.find(({ id }) => id === slotId);
  // The footer needs this to be known and to leave room: with 9 of 10 places used it shows, with
  // 10 of 10 it does not.
  const places = capacity.data ?? null;
  // After a refusal too: the price or the places are no longer those shown.
  const booking = useOneAction({
    // The child's load carries prices, bookings and the confirmation setting, the other one the
    // places used. Refreshing only one could leave an old price beside a new count, or the
    // reverse.
    reload: async () => {
      await Promise.all([load.reload(), capacity.reload()]);
    },
    reloadAlways: true,
  });
  // Day and times of the choice in one line, used by the footer and the payment sheet. It has text
  // only once a slot is found, which is why the sheet may assert it.
  const order = slot && date && inLine(writtenDay(date), leftToRight(timesOf(slot)));

  // Called with a method from the payment sheet, and without one from the footer when the school
  // answers requests itself. Both places render only with garde and slot present, and the
  // assertions here rest on that. The payment sheet closes in finally, after a refusal as well as
  // after a success.
  const book = (method?: Method) => {
    const { child, yearId, autoConfirm } = garde!;
    const { id: chosen, price } = slot!;
    booking
      .run(
        'book',
        async (idOf) => {
          // Checked before anything is sent. The year is demanded even for a plain request, which
          // does not pass it on.
          if (!child.family_id || !yearId) return failed(t('cantine.erreurReservation'));
          const whom = [getSchoolId(), child.id, child.family_id] as const;
          // The key names child, slot and day, so choosing another slot or day asks for an id
          // under another key.
          const id = idOf(`${child.id} ${chosen} ${date}`);
          // Only the confirmed path carries year, price and method, because it creates the bill
          // too. The price is the one on screen when the parent pressed.
          return autoConfirm
            ? createOccasionalGardeAndBill(
                ...whom,
                yearId,
                chosen,
                date!,
                getUserId(),
                price,
                method,
                id,
              )
            : requestGardeReservation(...whom, chosen, date!, getUserId(), id);
        },
        {
          // The message follows the status that came back, not autoConfirm as it was loaded, so
          // the parent reads what really became of the booking.
          done: ({ status }) => {
            setDate(null);
            setSlotId(null);
            showToast(
              t(status === 'confirmee' ? 'garde.reservationConfirmee' : 'cantine.demandeEnvoyee'),
            );
          },
        },
      )
      .finally(() => setPaying(false));
  };
  // Keyed by the booking's id; the map of running actions goes to both lists, so each can mark its
  // own rows.
  const cancel = (id: string) =>
    run(id, 'cancel', async () => cancelGardeReservation(id, getSchoolId()), {
      success: t('garde.reservationAnnulee'),
    });

  // The times are worked out once here for both lists. While nothing is loaded this stays
  // undefined, and neither list is drawn.
  const bookings = garde?.bookings.map((booking) => ({
    ...booking,
    times: timesOf(booking.slot),
  }));
  // Both lists get the same bookings, and when tells which part to show. Coming ones stand above
  // the calendar, past ones at the very end.
  const own = (when: 'coming' | 'past') =>
    bookings && (
      <OwnBookings bookings={bookings} when={when} onCancel={cancel} cancelling={doing} />
    );

  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('garde.title')} />
      <LoadScroll
        ref={page}
        load={load}
        skeleton={[70, 320, 80].map((height) => (
          <SkeletonBox
            key={height}
            height={height}
            borderRadius={R.card}
            width="auto"
            style={styles.card}
          />
        ))}
        empty={<EmptyState icon="people-outline" title={t('cantine.aucunEnfant')} />}
      >
        {(shown) => {
          // The load gives null when no child is found, a case meant for the empty state above;
          // this assertion depends on it.
          const { child, subscribed } = shown!;
          return (
            <>
              <View style={[styles.card, styles.head]}>
                <Avatar uri={child.photo_url} initials={initialsOf(child)} size={44} />
                <View style={styles.texts}>
                  <Text style={styles.name}>{nameOf(child)}</Text>
                  <View style={styles.line}>
                    {subscribed && <Icon name="checkmark-circle" size={16} color={T.green} />}
                    <Text style={styles.note}>
                      {t(subscribed ? 'garde.abonne' : 'garde.title')}
                    </Text>
                  </View>
                </View>
                {slot && <Text style={styles.price}>{mad(slot.price)}</Text>}
              </View>
              {own('coming')}
              {subscribed ? (
                bookings?.length === 0 && (
                  <EmptyState icon="calendar-outline" title={t('garde.aucuneReservation')} />
                )
              ) : (
                <>
                  <View
                    onLayout={({ nativeEvent }) => (calendarTop.current = nativeEvent.layout.y)}
                  >
                    <Sec title={t('cantine.selectDate')}>
                      <BookingCalendar
                        selected={date ? [date] : []}
                        color={ink(T.teal)}
                        onDay={(day) => {
                          setDate(day);
                          // The same slot may run on the new day too. Without this line it would
                          // stay chosen there without a press, and its places would be fetched.
                          setSlotId(null);
                        }}
                      />
                    </Sec>
                  </View>
                  {date && offered.length === 0 && (
                    <EmptyState icon="time-outline" title={t('garde.aucunCreneau')} />
                  )}
                  {date && offered.length > 0 && (
                    <Sec flat title={t('garde.selectCreneau')}>
                      {/* The slots come below the calendar, on a small phone out of sight. */}
                      <View
                        key={date}
                        onLayout={() => page.current?.scrollTo({ y: calendarTop.current })}
                      />
                      {offered.map((one, index) => (
                        <Animated.View
                          key={`${date} ${one.id}`}
                          entering={FadeInDown.duration(300).delay(80 * index)}
                        >
                          <Slot
                            slot={one}
                            chosen={one.id === slotId}
                            taken={isTaken(one, date, shown!.bookings)}
                            onPress={() => setSlotId(one.id)}
                          />
                        </Animated.View>
                      ))}
                      {slot && (
                        <LoadStates load={capacity} skeleton={null}>
                          {(known) => known && <Places {...known} />}
                        </LoadStates>
                      )}
                    </Sec>
                  )}
                </>
              )}
              {own('past')}
            </>
          );
        }}
      </LoadScroll>
      {garde && slot && places && places.used < places.total && (
        <FormFooter>
          <View style={styles.bar}>
            <RowTexts oneLine title={nameOf(garde.child)} detail={order} size={17} />
            <Button
              icon={garde.autoConfirm ? 'arrow-forward' : undefined}
              label={garde.autoConfirm ? mad(slot.price) : t('garde.demander')}
              loading={booking.running !== null}
              onPress={() => (garde.autoConfirm ? setPaying(true) : book())}
              style={styles.iconLast}
            />
          </View>
        </FormFooter>
      )}
      <BottomSheet
        visible={paying && !!slot}
        onClose={() => booking.running === null && setPaying(false)}
        title={t('cantine.modePaiement')}
      >
        {garde && slot && (
          <>
            <BookedChild child={garde.child} note={order!} />
            <SumRow label={t('cantine.total')} value={mad(slot.price)} />
            <PaymentMethods busy={booking.running !== null} onChoose={book} />
          </>
        )}
      </BottomSheet>
    </View>
  );
}

type SlotProps = { slot: GardeSlot; chosen: boolean; taken: boolean; onPress: () => void };

/**
 * A slot overlapping one of the child's bookings that day cannot be pressed; it shows a lock and
 * hides its price. The lock wins over the tick if a slot is both taken and chosen. The number of
 * places given here is the slot's whole capacity, whereas the free ones appear in Places once the
 * slot is chosen.
 */
function Slot({ slot, chosen, taken, onPress }: SlotProps) {
  const { t } = useTranslation();
  return (
    <AnimatedPress
      accessibilityRole="radio"
      aria-checked={chosen}
      disabled={taken}
      onPress={onPress}
      style={[styles.card, styles.slot, chosen && styles.chosen, taken && styles.taken]}
    >
      {(taken || chosen) && (
        <Icon
          name={taken ? 'lock-closed' : 'checkmark-circle'}
          size={22}
          color={taken ? T.placeholder : T.teal}
        />
      )}
      <RowTexts
        title={leftToRight(timesOf(slot))}
        detail={taken ? t('garde.dejaReserve') : t('garde.places', { count: slot.capacity })}
        size={17}
        color={chosen ? T.teal : undefined}
      />
      {!taken && <Text style={[styles.price, chosen && styles.chosenText]}>{mad(slot.price)}</Text>}
    </AnimatedPress>
  );
}

/**
 * Says how many places are left for the chosen slot and day. With 12 in total and 9 used it offers
 * 3 in green.
 */
function Places({ total, used }: { total: number; used: number }) {
  const { t } = useTranslation();
  // Also true when more are booked than there are places, say 13 of 12, so that a negative count
  // is never written.
  const full = used >= total;
  const color = full ? T.red : T.green;
  return (
    <View accessibilityLiveRegion="polite" style={styles.places}>
      <Icon name={full ? 'alert-circle' : 'people'} size={18} color={color} />
      <Text style={[styles.placesText, { color: ink(color) }]}>
        {full ? t('garde.complet') : t('garde.nPlacesDisponibles', { count: total - used })}
      </Text>
    </View>
  );
}

/**
 * Each slot has a transparent border of the same width as the chosen one, so that choosing changes
 * only its colour and does not shift the text. The reversed row puts the button's icon after its
 * label.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  card: { marginHorizontal: 16, marginBottom: 12 },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 12,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 17, fontWeight: '600', color: T.label },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  note: { flexShrink: 1, fontSize: 14, lineHeight: 20, color: T.secondary },
  price: { fontSize: 17, fontWeight: '700', color: T.label },
  slot: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  chosen: { borderColor: T.teal },
  chosenText: { color: ink(T.teal) },
  taken: { opacity: 0.5 },
  places: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  placesText: { fontSize: 15, fontWeight: '600' },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  iconLast: { flexDirection: 'row-reverse' },
});
