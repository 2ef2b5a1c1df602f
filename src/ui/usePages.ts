import { useRef, useState } from 'react';

import { failed, mapped, type Result } from '@/data/result';

import { useLoad } from './useLoad';

/** The backend gives no more rows at once. */
const MOST = 1000;

type Dated = { id: string; created_at: string };
type Page<Row> = { rows: Row[]; hasMore: boolean };

/**
 * A long list, page after page.
 *
 *     const photos = usePages((limit, last) => fetchPhotos(albumId, limit, last), [albumId]);
 *     <LoadList load={photos.load} data={photos.rows} onEndReached={photos.loadMore} … />
 */
export function usePages<Row extends Dated>(
  /** Given the row at which the last page ended. */
  fetchRows: (limit: number, last?: Dated) => Promise<Result<Row[]>>,
  dependencies: readonly unknown[],
  size = 20,
) {
  const fetchPage = (limit: number, last?: Dated) =>
    mapped(fetchRows(limit, last), (rows): Page<Row> => ({ rows, hasMore: rows.length === limit }));

  // A reload asks for all that is shown, so that nothing moves under the reader.
  const shown = useRef(size);
  // eslint-disable-next-line react-hooks/exhaustive-deps -- they are the caller's
  const load = useLoad(async () => fetchPage(Math.min(shown.current, MOST)), dependencies);
  const [next, setNext] = useState<'ready' | 'loading' | 'failed'>('ready');
  const asked = useRef(false);

  async function loadMore() {
    const last = load.data?.rows.at(-1);
    if (asked.current || !last || !load.data?.hasMore) return;
    asked.current = true;
    setNext('loading');
    const { data: page } = await fetchPage(size, last).catch(() => failed(''));
    asked.current = false;
    setNext(page ? 'ready' : 'failed');
    if (!page) return;
    load.update((now) => {
      // Reloaded meanwhile, the list may end elsewhere.
      if (now.rows.at(-1)?.id !== last.id) return now;
      const rows = [...now.rows, ...page.rows];
      shown.current = Math.max(size, rows.length);
      return { rows, hasMore: page.hasMore };
    });
  }

  return { load, rows: load.data?.rows, next, loadMore };
}

export type Pages<Row extends Dated> = ReturnType<typeof usePages<Row>>;
