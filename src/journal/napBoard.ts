import type { DailyRecord } from '@/data/journal';

import { formatMinutes, napMinutes } from './vocabulary';

export type Nap = Pick<DailyRecord, 'id' | 'student_id' | 'nap_start' | 'nap_end' | 'nap_quality'>;

export type NapStatus = 'sleeping' | 'awake' | 'done';

export type NapPlace<Child> = { child: Child; status: NapStatus; nap: Nap | undefined };

/** Each child with one nap of the day, given in time order: the last that runs, else the first. */
export function napBoard<Child extends { id: string }>(
  children: readonly Child[],
  naps: readonly Nap[],
): NapPlace<Child>[] {
  const shown = new Map<string, Nap>();
  for (const nap of naps) {
    // Rows that only tell an end come from before such ends completed the nap.
    if (nap.nap_start && (!nap.nap_end || !shown.has(nap.student_id))) {
      shown.set(nap.student_id, nap);
    }
  }
  return children.map((child) => {
    const nap = shown.get(child.id);
    return { child, nap, status: !nap ? 'awake' : nap.nap_end ? 'done' : 'sleeping' };
  });
}

export const withNap = (naps: readonly Nap[], nap: Nap) =>
  naps.some(({ id }) => id === nap.id)
    ? naps.map((old) => (old.id === nap.id ? nap : old))
    : [...naps, nap];

/** "< 1 min", also when the phone's clock is behind. */
export function calcDuration(start: string, end: string) {
  const minutes = napMinutes(start, end) ?? 0;
  return minutes < 1 ? '< 1 min' : formatMinutes(minutes);
}
