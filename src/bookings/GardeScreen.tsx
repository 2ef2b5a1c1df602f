/*
 * Shows the childcare of one day: three figures, a card for each slot, and the bookings that have
 * no slot, which can be confirmed or cancelled in place. The shown day drives everything, as
 * changing it in the bar loads slots and reservations again and gardeDay combines them into one
 * plan. Tapping a card opens a sheet that looks its slot up in the current plan, so changes made
 * there appear after the reload it triggers.
 */
import { isValid, parseISO } from 'date-fns';
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchGardeReservationsByDate, fetchGardeSlots } from '@/data/childcare';
import { localDay } from '@/data/day';
import { getSchoolId } from '@/session/useAuth';
import { R, T } from '@/theme/tokens';
import {
  EmptyState,
  Figure,
  IconButton,
  LoadScroll,
  ScreenHeader,
  Sec,
  SkeletonBox,
  useLoad,
  useOpen,
  useShownDay,
} from '@/ui';

import { gardeDay } from './gardeDay';
import { DayBar } from './parts/DayBar';
import { GardeBooking } from './parts/GardeBooking';
import { SlotCard } from './parts/SlotCard';
import { SlotSheet } from './parts/SlotSheet';
import { useGardeAnswers } from './useGardeAnswers';

/** Who stays in childcare on one day, and who still waits for an answer. */
export function GardeScreen() {
  const { t } = useTranslation();
  const open = useOpen();
  // A notice about a request leads to the day that it is about.
  const { date } = useLocalSearchParams<{ date?: string }>();
  const [sheet, setSheet] = useState(false);
  // A missing date becomes an empty string, which parses to an invalid date, as does the 30th of
  // February; both give undefined. A valid value is passed on as the original string, not as the
  // parsed date.
  const given = isValid(parseISO(date ?? '')) ? date : undefined;
  const { shown: day, show, follow } = useShownDay(localDay, given);
  // Runs during rendering, but not while the sheet is open, so that it cannot change the day
  // underneath a slot that someone is looking at.
  if (!sheet) follow();
  // Both lists are fetched again for each day, although only the reservations are asked for by
  // day. The day is also the key of LoadScroll, so another day starts with a freshly mounted list.
  const load = useLoad(
    () => ({
      slots: fetchGardeSlots(getSchoolId()),
      reservations: fetchGardeReservationsByDate(getSchoolId(), day),
    }),
    [day],
  );
  // Holds the id and not the slot, because a reload builds a new plan and a kept slot would go
  // stale. Closing the sheet leaves the id in place; only its visibility changes.
  const [openSlot, setOpenSlot] = useState<string>();
  const { doing, confirm, cancel } = useGardeAnswers({ reload: load.reload });
  // Worked out on each render from the loaded data, with no state of its own, so it is undefined
  // exactly as long as that data is.
  const planned = load.data && gardeDay(load.data.slots, load.data.reservations, day);

  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={t('garde.title')}
        right={
          <IconButton
            icon="settings-outline"
            label={t('home.parametresCreche')}
            onPress={() => open('/(screens)/parametres-garde')}
          />
        }
      />
      <DayBar day={day} onDay={show} />
      <LoadScroll
        key={day}
        load={load}
        skeleton={[0, 1, 2].map((index) => (
          <SkeletonBox
            key={index}
            height={96}
            borderRadius={R.card}
            width="auto"
            style={styles.block}
          />
        ))}
      >
        {() => {
          // The assertion rests on LoadScroll calling this function only once the data is there;
          // rendering it earlier would fail on this line.
          const { slots, withoutSlot, enrolled, free } = planned!;
          return (
            <>
              <View style={styles.figures}>
                <Figure value={enrolled} label={t('garde.inscrits')} color={T.blue} />
                <Figure value={free} label={t('garde.placesDisponibles')} color={T.green} />
                <Figure value={slots.length} label={t('garde.creneaux')} color={T.purple} />
              </View>
              {slots.length === 0 && withoutSlot.length === 0 && (
                <EmptyState
                  icon="calendar-outline"
                  title={t('garde.aucunCreneau')}
                  subtitle={t('garde.aucunCreneauDesc')}
                  iconColor={T.blue}
                  ctaLabel={t('home.parametresCreche')}
                  onCta={() => open('/(screens)/parametres-creche')}
                />
              )}
              {slots.map((slot) => (
                <SlotCard
                  key={slot.id}
                  slot={slot}
                  onPress={() => {
                    // React applies both updates in one render, so the sheet becomes visible
                    // together with the slot that was tapped.
                    setOpenSlot(slot.id);
                    setSheet(true);
                  }}
                />
              ))}
              {withoutSlot.length > 0 && (
                <Sec title={t('garde.sansCreneau')}>
                  <View style={styles.list}>
                    {withoutSlot.map((booking) => (
                      <GardeBooking
                        key={booking.id}
                        booking={booking}
                        doing={doing.get(booking.id)}
                        onConfirm={() => confirm(booking.id)}
                        onCancel={() => cancel(booking.id)}
                      />
                    ))}
                  </View>
                </Sec>
              )}
            </>
          );
        }}
      </LoadScroll>
      <SlotSheet
        visible={sheet}
        onClose={() => setSheet(false)}
        slot={planned?.slots.find(({ id }) => id === openSlot)}
        day={day}
        onChanged={load.reload}
      />
    </View>
  );
}

/**
 * Loading blocks and figures share the same side margins, which keeps the edges in place when the
 * data arrives.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  block: { marginHorizontal: 16, marginBottom: 12 },
  figures: { flexDirection: 'row', gap: 8, marginHorizontal: 16, marginBottom: 16 },
  list: { paddingHorizontal: 14 },
});
