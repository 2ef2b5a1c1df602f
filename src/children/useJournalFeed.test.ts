/*
 * Walks `useJournalFeed` through a first page, a failed one, its retry, the end of the journal and
 * a reload. Each step queues one answer of the mocked backend and then checks which page was asked
 * for and what is shown.
 */
import { act, renderHook } from '@testing-library/react-native';

import { fetchDailyRecordsByStudentPaginated } from '@/data/journal';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { useJournalFeed } from './useJournalFeed';

// Runs the focus effect as a plain effect, since no navigator is there to give focus.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));
jest.mock('@/data/journal');

const fetchPage = jest.mocked(fetchDailyRecordsByStudentPaginated);
/**
 * `from` continues the numbering: `rows(7, 20)` gives ids 20 to 26, created at 't20' to 't26'.
 */
const rows = (count: number, from = 0) =>
  ok(Array.from({ length: count }, (_, i) => ({ id: from + i, created_at: `t${from + i}` })));

test('a journal is read page by page, also after a page that did not come', async () => {
  // The parent role is what makes the last argument of each expected fetch true.
  useAuth.setState({ profile: { school_id: 's', role_name: 'parent' } as never });
  fetchPage.mockResolvedValueOnce(rows(20) as never);
  const { result } = await renderHook(() => useJournalFeed('adam'));
  const more = () => act(() => result.current.loadMoreJournal());
  const shown = () => result.current.load.data?.rows.length;
  expect(fetchPage).toHaveBeenLastCalledWith('s', 'adam', 20, null, true);

  fetchPage.mockResolvedValueOnce(failed('down'));
  await more();
  // The 20 rows stay in sight after the failure.
  expect([shown(), result.current.next]).toEqual([20, 'failed']);

  fetchPage.mockResolvedValueOnce(rows(7, 20) as never);
  await more();
  // The retry asks again from 't19', the last row shown, so the failed page is not skipped.
  expect(fetchPage).toHaveBeenLastCalledWith('s', 'adam', 20, 't19', true);
  // 20 and 7 rows make 27. Seven are fewer than the 20 asked for, so the journal is at its end.
  expect([shown(), result.current.load.data?.hasMore]).toEqual([27, false]);

  await more();
  // The first page, the failed one and its retry: asking for more after the end sends nothing.
  expect(fetchPage).toHaveBeenCalledTimes(3);
  // What is shown stays in sight after a reload.
  fetchPage.mockResolvedValueOnce(rows(27) as never);
  // Asks for all 27 rows at once instead of the first 20, so the list does not shrink.
  await act(() => result.current.load.reload());
  expect(fetchPage).toHaveBeenLastCalledWith('s', 'adam', 27, null, true);
});
