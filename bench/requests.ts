/*
 * Lists the requests that the benches time, made by the app's own data functions so that the app's
 * real queries are measured. Each `Ask` names the account it is sent as and holds a `send` that
 * does nothing until it is called, so one list serves many rounds and several databases. The ids
 * are computed, not looked up, and have to match the rows that the loaders insert.
 */
import { fetchMonthlyAbsenceCounts, fetchPEAttendance } from '@/data/attendance';
import { supabase } from '@/data/client';
import { fetchParentAccountPage } from '@/data/families';
import { fetchInvoices } from '@/data/invoices';
import {
  fetchDailyRecordsByStudentPaginated,
  fetchDailyRecordsByStudents,
  fetchDayHead,
  fetchDayPage,
  fetchNapStatus,
  fetchRecentPhotos,
} from '@/data/journal';
import { countUnreadMessages, fetchInbox } from '@/data/messages';
import { countUnreadNotifications } from '@/data/notifications';
import { wrap } from '@/data/result';

/**
 * `id(7, 48)` gives 70000000-0000-4000-8000-000000000048. The kind has to be a single digit, or
 * the first group grows beyond the eight of a UUID.
 */
const id = (kind: number, number: number) =>
  `${kind}0000000-0000-4000-8000-${String(number).padStart(12, '0')}`;

const school = id(1, 1);
const group = id(3, 2);
/**
 * One number serves twice: under kind 5 it is the account that sends, under kind 4 the id that the
 * message and notification functions are given.
 */
const [director, teacher, parent] = [1, 12, 1048];
const child = id(7, 48);

/**
 * A failure comes as text in `error`; the timer in `backend.ts` throws on anything but null, so a
 * refused request is not timed as a fast one.
 */
type Answer = Promise<{ data: unknown; error: string | null }>;
export type Ask = { who: string; account: string; what: string; send: () => Answer };

const as = (who: string, user: number, requests: Record<string, () => Answer>): Ask[] =>
  Object.entries(requests).map(([what, send]) => ({ who, account: id(5, user), what, send }));

/** What the app asks most, on the school's last day. */
export const dailyRequests = (day: string) => [
  ...as('teacher', teacher, {
    "the day's figures": () => fetchDayHead(school, day),
    "the day's journal": () => fetchDayPage(school, day, { limit: 20 }),
    "the group's arrivals": () => fetchPEAttendance(school, day, group),
    "the group's naps": () => fetchNapStatus(school, day, group),
    "the month's absences": () => fetchMonthlyAbsenceCounts(school, day.slice(0, 7)),
  }),
  ...as('parent', parent, {
    "the child's day": () => fetchDailyRecordsByStudents(school, [child], day, true),
    "the child's history": () => fetchDailyRecordsByStudentPaginated(school, child, 20, null, true),
    'unread notifications': () => countUnreadNotifications(id(4, parent)),
    'unread messages': () => countUnreadMessages(id(4, parent)),
    conversations: () => fetchInbox(school, id(4, parent)),
  }),
  ...as('direction', director, {
    'recent photos': () => fetchRecentPhotos(school),
    'latest invoices': () => fetchInvoices(school, null, 10),
    "families' accounts": () => fetchParentAccountPage(school, { query: '' }, 30),
  }),
];

/** What looks for one file or one author among all schools' rows. */
export const filesOf = (days: string[]) => [
  ...as('teacher', teacher, {
    'ten pictures': () => signPictures(days),
    'a Moment': () =>
      wrap(
        supabase.rpc('rpc_moment_reserve', {
          p_student_ids: [child],
          p_caption: '',
          p_duration_ms: 9000,
          p_width: 720,
          p_height: 1280,
          p_video_bytes: 1_000_000,
          p_thumb_bytes: 9000,
        }),
      ),
  }),
];

async function signPictures(days: string[]) {
  const paths = days.map((day) => `${school}/photos/${day}_2.jpg`);
  const { data, error } = await supabase.storage.from('gallery').createSignedUrls(paths, 60);
  // The call can succeed while single files fail, so the first file's error counts as the error of
  // the whole request.
  return { data, error: error?.message ?? data?.find((file) => file.error)?.error ?? null };
}

/** One row by its key. */
export const lookUp = (account: string): Ask => ({
  who: '',
  account,
  what: 'look-up by key',
  // `single` makes an error of no row, so an account that may not read this child stops the bench
  // instead of timing an empty answer.
  send: () => wrap(supabase.from('students').select().eq('id', child).single()),
});
