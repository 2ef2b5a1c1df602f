import type { ClockType, StaffClockRecord } from '@/data/staffClock';

/** A member's own clock-ins of one day. */
export type ClockDay = Record<ClockType, Pick<StaffClockRecord, 'timestamp'> | null>;

const UNDO_MINUTES = 15;

export function lastClock({ arrivee, depart }: ClockDay) {
  if (depart) return { type: 'depart', at: new Date(depart.timestamp) } as const;
  return arrivee && ({ type: 'arrivee', at: new Date(arrivee.timestamp) } as const);
}

/** How long the latest clock-in can still be taken back, in whole minutes begun. */
export function undoMinutes(day: ClockDay, now = Date.now()): number {
  const last = lastClock(day);
  if (!last) return 0;
  const left = UNDO_MINUTES - (now - last.at.getTime()) / 60_000;
  // The server's clock may be ahead of the phone's.
  return Math.min(Math.max(Math.ceil(left), 0), UNDO_MINUTES);
}

/** "850 m", "1,2 km". */
export function formatDistance(metres: number | null): string {
  if (metres === null) return '';
  return metres < 1000
    ? `${Math.round(metres)} m`
    : `${(metres / 1000).toFixed(1).replace('.', ',')} km`;
}
