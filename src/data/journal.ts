/*
 * Reads, writes and deletes the rows of `pe_daily_records`, the entries made about children during
 * a school day. Queries are handed to `wrap`, `allPages` or `record`, so callers get a result with
 * `data` and an error text. Creating, ending and deleting go through the helpers of `./once`,
 * since a request may be repeated after its answer was lost. Where photos change or a record goes,
 * a procedure changes the database first, and what it answers is then passed to the gallery for
 * cleaning up; a failed change leaves the files alone.
 */
import { supabase } from './client';
import type { Tables, TablesInsert, TablesUpdate } from './database.types';
import { errorText } from './errors';
import { safeFileName, store, YEAR_S } from './files';
import { removeUnusedGalleryFiles } from './gallery';
import { deleteOnce, insertOnce, orGone, orStands } from './once';
import { allPages, changed, failed, ok, record, type Result, wrap } from './result';

export type DailyRecord = Tables<'pe_daily_records'>;

/**
 * The child arrives under the key `student`. The row types are inferred from this text, so a
 * column taken out here also disappears from them.
 */
const CHILD = 'student:students(id, first_name, last_name)';
const CHILD_AND_CLASS = 'student:students(id, first_name, last_name, class_id)';

/**
 * The final `id` gives rows with equal `time` and `created_at` a fixed order. Each page is a
 * request of its own, and without it a row could appear on two pages or on none.
 */
export const fetchDailyRecords = (schoolId: string, date: string) =>
  allPages((from, to) =>
    supabase
      .from('pe_daily_records')
      .select(`*, ${CHILD_AND_CLASS}`, { count: 'exact' })
      .eq('school_id', schoolId)
      .eq('date', date)
      .order('time', { ascending: false })
      .order('created_at', { ascending: false })
      .order('id')
      .range(from, to),
  );

/**
 * Taken from the query above, so its selected columns decide this type. `fetchDayPage` promises
 * the same type and must keep selecting the same child columns.
 */
export type RecordWithStudent = NonNullable<
  Awaited<ReturnType<typeof fetchDailyRecords>>['data']
>[number];

/**
 * A kind may be missing from `entries`, so readers must be ready for undefined as well as for a
 * number.
 */
export type DayHead = { children: number; entries: Partial<Record<string, number>> };

/** How many children the caller looks after, and how many entries of each kind they have on a day. */
export const fetchDayHead = (schoolId: string, date: string) =>
  record<DayHead>(supabase.rpc('get_day_head', { p_school_id: schoolId, p_date: date }));

/**
 * What fixes the place of an entry in the day: `created_at` and `id` tell apart entries with the
 * same `time`. All three must come from the same row, the last one shown.
 */
export type DayPlace = Pick<DailyRecord, 'id' | 'created_at' | 'time'>;

/** A page of these entries, the latest first, behind the last one shown. */
export const fetchDayPage = (
  schoolId: string,
  date: string,
  { limit, last, types }: { limit: number; last?: DayPlace; types?: readonly string[] },
): Promise<Result<RecordWithStudent[]>> =>
  wrap(
    supabase
      .rpc('list_day_records', {
        p_school_id: schoolId,
        p_date: date,
        p_limit: limit,
        p_types: types && [...types],
        p_before_time: last?.time ?? undefined,
        p_before: last?.created_at,
        p_before_id: last?.id,
      })
      .select(`*, ${CHILD_AND_CLASS}`),
  );

export const fetchDailyRecordsByStudents = (
  schoolId: string,
  studentIds: string[],
  date: string,
  hideStaffOnly: boolean,
) => {
  // Nothing is sent yet: the builder sends its request once it is awaited, so a filter can still
  // be added below.
  const rows = supabase
    .from('pe_daily_records')
    .select(`*, ${CHILD}`)
    .eq('school_id', schoolId)
    .in('student_id', studentIds)
    .eq('date', date)
    .order('time', { ascending: false })
    .order('created_at', { ascending: false });
  // The filter is part of the query, so with `hideStaffOnly` the staff's own entries do not reach
  // the device at all.
  return wrap(hideStaffOnly ? rows.eq('is_staff_only', false) : rows);
};

/**
 * The answer is still a list, as for several children.
 */
export const fetchDailyRecordsByStudent = (
  schoolId: string,
  studentId: string,
  date: string,
  hideStaffOnly: boolean,
) => fetchDailyRecordsByStudents(schoolId, [studentId], date, hideStaffOnly);

/** One page of a child's history; `before` is the `created_at` at which the last page ended. */
export const fetchDailyRecordsByStudentPaginated = (
  schoolId: string,
  studentId: string,
  limit: number,
  before: string | null,
  hideStaffOnly: boolean,
) => {
  // With `before` null this is the first page, the newest `limit` rows.
  let rows = supabase
    .from('pe_daily_records')
    .select()
    .eq('school_id', schoolId)
    .eq('student_id', studentId)
    .order('created_at', { ascending: false })
    .order('id', { ascending: false })
    .limit(limit);
  // Strictly earlier, so the row at which the last page ended does not come again.
  if (before) rows = rows.lt('created_at', before);
  // The database filters before it applies the limit. Filtering afterwards could turn a page of 20
  // into one of 12 and look like the end of the history.
  return wrap(hideStaffOnly ? rows.eq('is_staff_only', false) : rows);
};

/**
 * `single()` makes a missing row an error, so success means exactly one record.
 */
export const fetchDailyRecordById = (recordId: string) =>
  wrap(supabase.from('pe_daily_records').select(`*, ${CHILD}`).eq('id', recordId).single());

/**
 * The newest photo entries of the whole school, whatever their day. An entry of this type without
 * a `photo_url` is left out and takes no place in the limit.
 */
export const fetchRecentPhotos = (schoolId: string, limit = 50) =>
  wrap(
    supabase
      .from('pe_daily_records')
      .select(`*, ${CHILD}`)
      .eq('school_id', schoolId)
      .eq('record_type', 'photo')
      .not('photo_url', 'is', null)
      .order('created_at', { ascending: false })
      .limit(limit),
  );

export const fetchStudentPhotos = (studentId: string, limit = 30) =>
  wrap(
    supabase
      .from('pe_daily_records')
      .select()
      .eq('student_id', studentId)
      .eq('record_type', 'photo')
      .not('photo_url', 'is', null)
      .order('created_at', { ascending: false })
      .limit(limit),
  );

export const fetchNapStatus = (schoolId: string, date: string, classId?: string) => {
  // `!inner` lets the class filter below remove whole naps. With a plain embed, a nap of another
  // class would stay in the list with `student` null.
  const naps = supabase
    .from('pe_daily_records')
    .select('*, student:students!inner(id, first_name, last_name, class_id)')
    .eq('school_id', schoolId)
    .eq('date', date)
    .eq('record_type', 'nap')
    .order('time')
    .order('created_at');
  return wrap(classId ? naps.eq('student.class_id', classId) : naps);
};

export const createDailyRecord = (row: TablesInsert<'pe_daily_records'>) =>
  insertOnce('pe_daily_records', row);

/**
 * `select()` makes the update answer the rows it touched. Without it, an update that matched no
 * row would look the same as one that worked.
 */
export const updateDailyRecord = (recordId: string, values: TablesUpdate<'pe_daily_records'>) =>
  changed(supabase.from('pe_daily_records').update(values).eq('id', recordId).select());

export const deleteDailyRecord = (recordId: string) => deleteOnce('pe_daily_records', recordId);

/** The backend keeps one open nap a day, so two phones cannot both start it. */
export async function startNap(
  schoolId: string,
  studentId: string,
  date: string,
  time: string,
  recordedBy: string,
  id?: string,
) {
  // The start is stored twice: `time` places the entry in the day's order, `nap_start` belongs to
  // the nap itself.
  const nap = await createDailyRecord({
    id,
    school_id: schoolId,
    student_id: studentId,
    recorded_by: recordedBy,
    record_type: 'nap',
    date,
    time,
    nap_start: time,
  });
  // The name of the database constraint is looked for in the error text, so renaming it there
  // would end this branch. Other errors and successes pass unchanged.
  return nap.error?.includes('pe_daily_records_one_open_nap') ? failed(errorText(nap.error)) : nap;
}

/** The backend changes only a nap that still runs: whoever ends it first is right. */
export const endNap = (recordId: string, napEnd: string, napQuality: string) =>
  orStands(
    updateDailyRecord(recordId, { nap_end: napEnd, nap_quality: napQuality }),
    supabase
      .from('pe_daily_records')
      .select()
      .eq('id', recordId)
      .eq('nap_quality', napQuality)
      .not('nap_end', 'is', null),
  );

export async function updateJournalPhotos(
  recordId: string,
  photoPaths: string[],
  caption: string,
): Promise<Result<null>> {
  const { data, error } = await wrap(
    supabase.rpc('rpc_update_journal_photos', {
      p_id: recordId,
      p_photo_urls: photoPaths,
      p_caption: caption,
    }),
  );
  // The gallery is touched only after this check: after a failed update the record may still show
  // its old photos.
  if (error !== null) return failed(error);
  await removeUnusedGalleryFiles(data);
  return ok(null);
}

/**
 * PostgREST's code for a function it cannot find.
 */
const NO_SUCH_PROCEDURE = 'PGRST202';

async function removeRecord(recordId: string): Promise<Result<null>> {
  // Asked without `wrap`, because the error's code is needed and not just its text.
  const { data, error } = await supabase.rpc('rpc_delete_journal_record', { p_id: recordId });
  // Must come before the general error check. Without the procedure the row is deleted directly,
  // and no gallery files are looked at.
  if (error?.code === NO_SUCH_PROCEDURE) return deleteDailyRecord(recordId);
  if (error) return failed(error.message);
  await removeUnusedGalleryFiles(data);
  return ok(null);
}

/** The row goes first; its files only when no other record uses them. */
export const deleteJournalRecord = (recordId: string) =>
  orGone(removeRecord(recordId), supabase.from('pe_daily_records').select('id').eq('id', recordId));

/** Answers the path that rows store. */
export const uploadPhotoToStorage = (schoolId: string, base64: string, fileName: string) =>
  store('gallery', `${schoolId}/photos/${Date.now()}_${safeFileName(fileName)}`, base64, {
    seconds: YEAR_S,
  });
