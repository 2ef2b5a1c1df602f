import { addDays, isWeekend, parseISO } from 'date-fns';

import type { GardeReservation, GardeSlot } from '@/data/childcare';
import { _isoDow, localDay } from '@/data/day';

/** A slot as it stands on one day. */
export type DaySlot = GardeSlot & {
  reservations: GardeReservation[];
  reservedCount: number;
  /** Switched off or moved to another weekday, it stays while children are booked in it. */
  closed: boolean;
};

export const runsOn = ({ is_active, day_of_week }: GardeSlot, day: string) =>
  is_active && (day_of_week === null || day_of_week === _isoDow(day));

/** The day's slots, the bookings whose slot was deleted, and what the day comes to. */
export function gardeDay(
  slots: readonly GardeSlot[],
  reservations: readonly GardeReservation[],
  day: string,
) {
  const shown = slots.flatMap((slot): DaySlot[] => {
    const own = reservations.filter(({ garde_slot_id }) => garde_slot_id === slot.id);
    const closed = !runsOn(slot, day);
    return closed && own.length === 0
      ? []
      : [{ ...slot, reservations: own, reservedCount: own.length, closed }];
  });
  return {
    slots: shown,
    withoutSlot: reservations.filter(({ garde_slot_id }) => garde_slot_id === null),
    enrolled: reservations.length,
    free: shown
      .filter(({ closed }) => !closed)
      .reduce((sum, { capacity, reservedCount }) => sum + capacity - reservedCount, 0),
  };
}

/** How full a slot is, and the colour that tells it. */
export function fillOf({ reservedCount, capacity }: Pick<DaySlot, 'reservedCount' | 'capacity'>) {
  const ratio = capacity > 0 ? reservedCount / capacity : 0;
  return { ratio, level: ratio >= 0.9 ? 'full' : ratio >= 0.6 ? 'filling' : 'free' } as const;
}

/** The next or the last day that is not a weekend. */
export function neighbourDay(day: string, direction: 1 | -1) {
  let date = addDays(parseISO(day), direction);
  while (isWeekend(date)) date = addDays(date, direction);
  return localDay(date);
}
