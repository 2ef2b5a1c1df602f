import { dayKey } from './momentTimes';

type Dated = { ready_at: string };

const sameDay = (a: Dated | undefined, b: Dated | undefined) =>
  !!a && !!b && dayKey(a.ready_at) === dayKey(b.ready_at);

/** The run of one day round a place: where it begins, and where the next one does. */
export function dayAround(moments: readonly Dated[], index: number) {
  let from = index;
  let to = index + 1;
  while (sameDay(moments[from - 1], moments[index])) from -= 1;
  while (sameDay(moments[to], moments[index])) to += 1;
  return { from, to };
}

/** Where the story goes on once the Moment at `index` is deleted; -1 when nothing is left. */
export function placeAfterDeletion(moments: readonly Dated[], index: number): number {
  const { from, to } = dayAround(moments, index);
  const lastOfSeveral = index === to - 1 && from < index;
  const isVeryLast = index === moments.length - 1;
  return lastOfSeveral || isVeryLast ? index - 1 : index;
}
