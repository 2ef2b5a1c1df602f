/*
 * Reads a child's journal in pages and takes single records out of what is shown. `usePages` keeps
 * the rows and calls `fetchPage` with a limit and the last row, whose creation time marks where
 * the next page starts.
 */
import { recordPhotoPaths, signGalleryUrls } from '@/data/gallery';
import { type DailyRecord, fetchDailyRecordsByStudentPaginated } from '@/data/journal';
import { isParent } from '@/session/roles';
import { getRole, getSchoolId } from '@/session/useAuth';
import { usePages } from '@/ui';

async function fetchPage(studentId: string, limit: number, before?: string) {
  const rows = await fetchDailyRecordsByStudentPaginated(
    getSchoolId(),
    studentId,
    limit,
    before ?? null,
    isParent(getRole()),
  );
  // Awaited before the rows are handed on, so they are not drawn ahead of their photos' addresses.
  // A failed fetch has no data and signs an empty list.
  await signGalleryUrls(rows.data?.flatMap(recordPhotoPaths) ?? []);
  return rows;
}

/** A child's whole journal, newest first, page after page. */
export function useJournalFeed(studentId: string) {
  const { loadMore: loadMoreJournal, ...pages } = usePages(
    (limit, last) => fetchPage(studentId, limit, last?.created_at),
    [studentId],
  );
  // Takes the record out of the shown rows only; nothing is sent to the backend.
  const remove = ({ id }: DailyRecord) =>
    pages.load.update((now) => ({ ...now, rows: now.rows.filter((row) => row.id !== id) }));

  return { ...pages, loadMoreJournal, remove };
}
