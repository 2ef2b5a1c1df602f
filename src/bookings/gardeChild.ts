import { fetchGardeConfig, fetchGardeSlots, fetchMyGardeReservations } from '@/data/childcare';
import { ok } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';

import { fetchChildToBook, fetchYearId, isSubscribed } from './childToBook';

/** A child with the childcare that it has and may have. */
export async function fetchGardeChild(studentId?: string) {
  const child = await fetchChildToBook(studentId);
  if (child.error !== null) return child;
  if (child.data === null) return ok(null);
  const school = getSchoolId();
  const [slots, bookings, config, year] = await Promise.all([
    fetchGardeSlots(school),
    fetchMyGardeReservations(child.data.id),
    fetchGardeConfig(school),
    fetchYearId(school),
  ]);
  if (slots.error !== null) return slots;
  if (bookings.error !== null) return bookings;
  if (config.error !== null) return config;
  const subscribed = year.data
    ? await isSubscribed(child.data.id, child.data.school_year_id, 'garde')
    : ok(false);
  if (subscribed.error !== null) return subscribed;
  return ok({
    child: child.data,
    slots: slots.data,
    // One whose slot was deleted keeps the times at which it was booked.
    bookings: bookings.data.map((booking) => ({ ...booking, slot: booking.slot ?? booking })),
    autoConfirm: config.data.garde_auto_confirm,
    yearId: year.data,
    subscribed: subscribed.data,
  });
}

type Times = { start_time: string; end_time: string };

/** Whether the child is already taken care of at that time. Slots that only touch leave it free. */
export const isTaken = (
  slot: Times,
  day: string,
  bookings: readonly { date: string; slot: Times }[],
) =>
  bookings.some(
    ({ date, slot: booked }) =>
      date === day && slot.start_time < booked.end_time && slot.end_time > booked.start_time,
  );
