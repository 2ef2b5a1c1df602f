/*
 * Fetches a child's Moments page by page, narrows them with a filter and lays them out as rows for
 * a grid. The steps follow one another: `fetchKeptMoments`, `passing`, `gridRows`, then
 * `rowOffsets` for the heights. `gridRows` needs the newest first, as it reads a day's `daysLeft`
 * from the last Moment of that day.
 */
import { given, type MomentResult } from '@/data/momentErrors';
import { fetchMoments, type Moment } from '@/data/moments';

import { daysLeft, groupByDay, isExpiringSoon } from './momentTimes';

const PAGE = 200;
const MOST_PAGES = 5;

/** All of a child's Moments that are still kept, the newest first: the latest thousand. */
export async function fetchKeptMoments(studentId: string): Promise<MomentResult<Moment[]>> {
  const kept: Moment[] = [];
  for (let page = 0; page < MOST_PAGES; page++) {
    // The first round passes undefined; later ones pass the `ready_at` of the last Moment kept,
    // from where the next page goes on.
    const answer = await fetchMoments(studentId, kept.at(-1)?.ready_at, PAGE);
    // An error on a later page gives up the pages already fetched, so callers get the whole list
    // or the error.
    if (answer.error !== null) return answer;
    kept.push(...answer.data);
    // A page that isn't full is the last: 450 Moments take three requests (200, 200, 50). Exactly
    // 400 also take three, the third coming back empty.
    if (answer.data.length < PAGE) break;
  }
  return given(kept);
}

export const MOMENT_FILTERS = ['all', 'unseen', 'soon', 'saved'] as const;
export type MomentFilter = (typeof MOMENT_FILTERS)[number];

/**
 * The `Record` type makes the compiler ask for a test here whenever a name joins `MOMENT_FILTERS`.
 */
const PASSES: Record<MomentFilter, (moment: Moment) => boolean> = {
  all: () => true,
  unseen: ({ seen }) => !seen,
  soon: ({ expires_at }) => isExpiringSoon(expires_at),
  saved: ({ saved }) => saved,
};

export const passing = (moments: readonly Moment[], filter: MomentFilter) =>
  moments.filter(PASSES[filter]);

export type GridRow =
  { key: string; date: string; count: number; daysLeft: number } | { key: string; tiles: Moment[] };

/**
 * Seven Moments in a day make three rows, with keys ending in -0, -3 and -6 and a single tile in
 * the last.
 */
const ACROSS = 3;

/** A heading for each day, and under it its Moments in rows of three. */
export const gridRows = (newestFirst: readonly Moment[]): GridRow[] =>
  groupByDay(newestFirst).flatMap(({ key, items }) => [
    {
      key,
      date: items[0]!.ready_at,
      count: items.length,
      daysLeft: daysLeft(items.at(-1)!.expires_at),
    },
    ...Array.from({ length: Math.ceil(items.length / ACROSS) }, (_, row) => ({
      key: `${key}-${row * ACROSS}`,
      tiles: items.slice(row * ACROSS, (row + 1) * ACROSS),
    })),
  ]);

/** How far below the first row each one begins. */
export function rowOffsets(rows: readonly GridRow[], heightOf: (row: GridRow) => number) {
  // Holds one entry more than there are rows, the last being the full height: heights 40, 120 and
  // 120 give 0, 40, 160, 280.
  const offsets = [0];
  for (const row of rows) offsets.push(offsets.at(-1)! + heightOf(row));
  return offsets;
}
