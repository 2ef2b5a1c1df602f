import { useRef, useState } from 'react';

import { recordPhotoPaths, signGalleryUrls } from '@/data/gallery';
import { type DailyRecord, fetchDailyRecordsByStudentPaginated } from '@/data/journal';
import { failed, ok } from '@/data/result';
import { isParent } from '@/session/roles';
import { getRole, getSchoolId } from '@/session/useAuth';
import { useLoad } from '@/ui';

const PAGE = 20;

async function fetchPage(studentId: string, limit: number, before: string | null) {
  const { data: rows, error } = await fetchDailyRecordsByStudentPaginated(
    getSchoolId(),
    studentId,
    limit,
    before,
    isParent(getRole()),
  );
  if (error !== null) return failed(error);
  await signGalleryUrls(rows.flatMap(recordPhotoPaths));
  return ok({ rows, hasMore: rows.length === limit });
}

/** A child's whole journal, newest first, page after page. */
export function useJournalFeed(studentId: string) {
  // A reload asks for all that is shown, so that nothing moves under the reader.
  const shown = useRef(PAGE);
  const load = useLoad(async () => fetchPage(studentId, shown.current, null), [studentId]);
  const [next, setNext] = useState<'ready' | 'loading' | 'failed'>('ready');
  const asked = useRef(false);

  async function loadMoreJournal() {
    const last = load.data?.rows.at(-1);
    if (asked.current || !last || !load.data?.hasMore) return;
    asked.current = true;
    setNext('loading');
    const { data: page } = await fetchPage(studentId, PAGE, last.created_at).catch(() =>
      failed(''),
    );
    asked.current = false;
    setNext(page ? 'ready' : 'failed');
    if (!page) return;
    load.update((now) => {
      // Reloaded meanwhile, the list may end elsewhere.
      if (now.rows.at(-1)?.id !== last.id) return now;
      const rows = [...now.rows, ...page.rows];
      shown.current = Math.max(PAGE, rows.length);
      return { rows, hasMore: page.hasMore };
    });
  }

  const remove = ({ id }: DailyRecord) =>
    load.update((now) => ({ ...now, rows: now.rows.filter((row) => row.id !== id) }));

  return { load, next, loadMoreJournal, remove };
}
