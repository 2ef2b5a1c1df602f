import { useEffect, useRef, useState } from 'react';

import { failed, mapped, type Result } from '@/data/result';

import { sameItems, useLoad } from './useLoad';

/** The backend gives no more rows at once. */
const MOST = 1000;

type Dated = { id: string; created_at: string };
type Page<Row> = { rows: Row[]; hasMore: boolean };
type Next = { state: 'ready' | 'loading' | 'failed'; dependencies: readonly unknown[] };

/**
 * A long list, page after page. What it is filtered and sorted by belongs to the dependencies.
 *
 *     const photos = usePages((limit, last) => fetchPhotos(albumId, limit, last), [albumId]);
 *     <LoadList load={photos.load} data={photos.rows} onEndReached={photos.loadMore} … />
 */
export function usePages<Row extends Last, Last extends { id: string } = Dated>(
  /** Given the row at which the last page ended. */
  fetchRows: (limit: number, last?: Last) => Promise<Result<Row[]>>,
  dependencies: readonly unknown[],
  size = 20,
) {
  const fetchPage = (limit: number, last?: Last) =>
    mapped(fetchRows(limit, last), (rows): Page<Row> => ({ rows, hasMore: rows.length === limit }));

  const list = useRef({ dependencies, shown: size, asked: false });
  // Before the load's own effects, which ask anew.
  useEffect(() => {
    if (sameItems(list.current.dependencies, dependencies)) return;
    list.current = { dependencies, shown: size, asked: false };
  });
  // A reload asks for all that is shown, so that nothing moves under the reader.
  const load = useLoad(
    async () => fetchPage(Math.min(list.current.shown, MOST)),
    // eslint-disable-next-line react-hooks/exhaustive-deps -- they are the caller's
    dependencies,
  );
  const [next, setNext] = useState<Next>({ state: 'ready', dependencies });

  async function loadMore() {
    const mine = list.current;
    const last = load.data?.rows.at(-1);
    if (mine.asked || !last || !load.data?.hasMore) return;
    mine.asked = true;
    setNext({ state: 'loading', dependencies });
    const { data: page } = await fetchPage(size, last).catch(() => failed(''));
    mine.asked = false;
    if (mine !== list.current) return;
    setNext({ state: page ? 'ready' : 'failed', dependencies });
    if (!page) return;
    load.update((now) => {
      // Reloaded meanwhile, the list may end elsewhere.
      if (now.rows.at(-1)?.id !== last.id) return now;
      const rows = [...now.rows, ...page.rows];
      mine.shown = Math.max(size, rows.length);
      return { rows, hasMore: page.hasMore };
    });
  }

  return {
    load,
    rows: load.data?.rows,
    next: sameItems(next.dependencies, dependencies) ? next.state : 'ready',
    loadMore,
  };
}

export type Pages<Row extends { id: string }> = ReturnType<typeof usePages<Row, Row>>;
