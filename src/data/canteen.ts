/*
 * Manages the canteen's menus and the children's meal reservations, from the request to the list
 * of what is still to be billed. A week's picture consists of a storage file and a row with its
 * path: the upload answers the path, and saving the row is a separate step. Bookings,
 * confirmations and cancellations are left to database functions, several of them paired with a
 * second query that looks for the state they aim at. Reservations carry a `cancelled` flag as well
 * as a status, and the lists filter by one or both.
 */
import { fetchActiveSchoolYear } from './classes';
import { supabase } from './client';
import type { Tables, TablesInsert } from './database.types';
import { isMissing } from './errors';
import { store } from './files';
import { deleteOnce, orGone, orStands, orStored, standing } from './once';
import {
  allPages,
  type Answered,
  changed,
  done,
  mapped,
  ok,
  record,
  type Result,
  wrap,
} from './result';
import { configGroup, readConfig } from './schoolConfig';

export const [fetchCantineConfig, updateCantineConfig] = configGroup(
  'cantine_occasionnel_prix',
  'cantine_reservation_deadline',
  'cantine_auto_confirm',
  'cantine_menu_mode',
  'cantine_occasional_enabled',
);
export type CantineConfig = Answered<typeof fetchCantineConfig>;

export type MenuMode = 'tableau' | 'image';

/**
 * Only the exact value 'image' selects the picture; a missing or unknown setting means the table.
 */
export const fetchCantineMenuMode = (schoolId: string): Promise<Result<MenuMode>> =>
  mapped(readConfig(schoolId, ['cantine_menu_mode']), (config) =>
    config?.cantine_menu_mode === 'image' ? 'image' : 'tableau',
  );

export type DayMenu = Tables<'menus'>;

/**
 * Both ends are included. A day without a menu has no row, so there may be fewer rows than days.
 */
export const fetchMenusByWeek = (schoolId: string, from: string, to: string) =>
  wrap(
    supabase
      .from('menus')
      .select()
      .eq('school_id', schoolId)
      .gte('date', from)
      .lte('date', to)
      .order('date'),
  );

/**
 * School and date identify a menu, so saving a day again replaces what it had instead of adding a
 * second one. `updated_at` stands after the spread and therefore wins over a value from the
 * caller.
 */
export const upsertMenu = (menu: TablesInsert<'menus'>) =>
  wrap(
    supabase
      .from('menus')
      .upsert({ ...menu, updated_at: new Date().toISOString() }, { onConflict: 'school_id,date' })
      .select()
      .single(),
  );

export const deleteMenu = (menuId: string, _schoolId: string) => deleteOnce('menus', menuId);

/** Shows the menus of these days to the parents, or hides them again. */
export const publishMenuWeek = (
  schoolId: string,
  from: string,
  to: string,
  published = true,
): Promise<Result<null>> =>
  mapped(
    changed(
      supabase
        .from('menus')
        .update({ is_published: published, updated_at: new Date().toISOString() })
        .eq('school_id', schoolId)
        .gte('date', from)
        .lte('date', to)
        .select('id'),
    ),
    () => null,
  );

/**
 * The bucket for the menu pictures; stored paths are relative to it.
 */
const MENUS = 'cantine-menus';

/** Rows keep a file's path; older ones a full address, which is shown as it stands. */
const isAddress = (value: string) => value.startsWith('http');

export const resolveCantineMenuUrl = (value: string | null | undefined): string | null => {
  if (!value || value.startsWith('file://')) return null;
  return isAddress(value) ? value : supabase.storage.from(MENUS).getPublicUrl(value).data.publicUrl;
};

/**
 * A week without a picture is a success with null data, not an error.
 */
export const fetchMenuImage = (schoolId: string, weekStart: string) =>
  wrap(
    supabase
      .from('cantine_menu_images')
      .select()
      .eq('school_id', schoolId)
      .eq('week_start', weekStart)
      .maybeSingle(),
  );

/** Answers the path that the week's row stores. */
export const uploadCantineMenuImage = (schoolId: string, base64: string, weekStart: string) =>
  store(MENUS, `${schoolId}/${weekStart}_${Date.now()}.jpg`, base64);

/**
 * Replaces the week's row if there is one, but touches no file. Each upload has the time in its
 * path, so a new picture does not overwrite the old file, which stays until
 * `removeCantineMenuFile` gets its path.
 */
export const upsertMenuImage = (
  image: Pick<
    TablesInsert<'cantine_menu_images'>,
    'school_id' | 'week_start' | 'image_url' | 'uploaded_by'
  >,
) =>
  done(
    supabase
      .from('cantine_menu_images')
      .upsert(
        { ...image, updated_at: new Date().toISOString() },
        { onConflict: 'school_id,week_start' },
      ),
  );

/** A file that stays is no harm. */
export async function removeCantineMenuFile(value: string | null | undefined): Promise<void> {
  // Storage removes by path within the bucket, so a row with a full address is left out.
  if (value && !isAddress(value)) await supabase.storage.from(MENUS).remove([value]);
}

/**
 * Removes the row first and the file after it. If the second step fails, a file is left over that
 * nothing shows; the other way round, a row could point to a picture that is gone.
 */
export async function deleteMenuImage(schoolId: string, weekStart: string): Promise<Result<null>> {
  const week = { school_id: schoolId, week_start: weekStart };
  // A function, because the deletion and the later look at the table each need a query of their
  // own.
  const images = () => supabase.from('cantine_menu_images');
  // The deletion returns the stored path, which could not be read any more once the row is gone.
  const image = await changed(images().delete().match(week).select('image_url'));
  if (image.error === null) await removeCantineMenuFile(image.data.image_url);
  // The second query looks for the same week, which lets `orGone` see whether a row is still there
  // when the deletion reported a failure.
  return orGone(Promise.resolve(image), images().select('id').match(week));
}

export type MealReservation = Tables<'meal_reservations'>;

/** What the server knows about one child's meals. */
export type CantineBookingContext = {
  lunch_subscriber: boolean;
  subscriptions: { kind: 'lunch' | 'breakfast' | 'snack'; subscribed: boolean }[];
  day_enabled: boolean;
  week_enabled: boolean;
  day_price: number;
  /**
   * May be null, unlike the price of a day.
   */
  week_price: number | null;
  auto_confirm: boolean;
  billing_visible: boolean;
  /** 1 for Monday to 7 for Sunday. */
  open_days: number[];
  /** The first day that a parent may still book. */
  min_parent_date: string;
  deadline: '12h' | '24h' | '48h';
  student_active: boolean;
  year_start: string | null;
  year_end: string | null;
  /**
   * `bookMealWeeks` searches these by id to find out whether a booking was stored after all.
   */
  week_bookings: {
    id: string;
    week_start: string;
    status: 'en_attente' | 'confirmee';
    days: string[];
    price: number;
    invoice_id: string | null;
    invoice_status: string | null;
  }[];
};

export const fetchCantineBookingContext = (studentId: string) =>
  record<CantineBookingContext>(
    supabase.rpc('get_cantine_booking_context', { p_student_id: studentId }),
  );

/** All these weeks, told by their Mondays, or none. */
export const bookMealWeeks = (studentId: string, weekStarts: string[], ids: string[] = []) =>
  orStored(
    record<{ status: 'en_attente' | 'confirmee' }>(
      supabase.rpc('rpc_book_meal_weeks', {
        p_student_id: studentId,
        p_week_starts: weekStarts,
        p_ids: ids,
      }),
    ),
    () =>
      mapped(
        fetchCantineBookingContext(studentId),
        ({ week_bookings }) => week_bookings.find(({ id }) => ids.includes(id)) ?? null,
      ),
  );

/** Nobody may read the booked week itself, but its meals are cancelled with it. */
export const cancelMealWeek = (bookingId: string) =>
  orStands(
    done(supabase.rpc('rpc_cancel_meal_week', { p_booking_id: bookingId })),
    supabase
      .from('meal_reservations')
      .select('id')
      .eq('week_booking_id', bookingId)
      .eq('status', 'annulee'),
  );

export const requestMealReservation = (
  schoolId: string,
  studentId: string,
  familyId: string,
  date: string,
  reservedBy: string,
  id?: string,
) =>
  wrap(
    supabase.rpc('rpc_request_meal_reservation', {
      p_school_id: schoolId,
      p_student_id: studentId,
      p_family_id: familyId,
      p_date: date,
      p_reserved_by: reservedBy,
      p_id: id,
    }),
  );

/** The server bills its own price and refuses when `amount` is another one. */
export const createOccasionalMealAndBill = (
  schoolId: string,
  studentId: string,
  familyId: string,
  schoolYearId: string,
  date: string,
  reservedBy: string,
  amount: number,
  method = 'especes',
  id?: string,
) =>
  wrap(
    supabase.rpc('create_occasional_meal_and_bill', {
      p_school_id: schoolId,
      p_student_id: studentId,
      p_family_id: familyId,
      p_school_year_id: schoolYearId,
      p_date: date,
      p_reserved_by: reservedBy,
      p_amount: amount,
      p_method: method,
      p_id: id,
    }),
  );

/**
 * The second query asks for the reservation in the status 'confirmee', the state that this call
 * aims at.
 */
export const validateMealReservation = (reservationId: string, validatedBy: string) =>
  orStands(
    done(
      supabase.rpc('rpc_validate_meal_reservation', {
        p_reservation_id: reservationId,
        p_validated_by: validatedBy,
      }),
    ),
    standing('meal_reservations', reservationId, 'confirmee'),
  );

/**
 * The row is expected to remain with the status 'annulee', although the database function speaks
 * of deleting. Lists that should not show it have to leave that status out.
 */
export const cancelMealReservation = (reservationId: string, schoolId: string) =>
  orStands(
    done(
      supabase.rpc('rpc_delete_meal_reservation', {
        p_reservation_id: reservationId,
        p_school_id: schoolId,
      }),
    ),
    standing('meal_reservations', reservationId, 'annulee'),
  );

/**
 * Newest first, without cancelled meals. Both ends are optional and included: with only `from`,
 * everything from that day on comes, future days too.
 */
export const fetchStudentMealReservations = (
  studentId: string,
  from?: string | null,
  to?: string | null,
) => {
  // A meal can be marked as cancelled by the flag or by the status, so both are checked.
  let meals = supabase
    .from('meal_reservations')
    .select()
    .eq('student_id', studentId)
    .eq('cancelled', false)
    .neq('status', 'annulee')
    .order('date', { ascending: false });
  if (from) meals = meals.gte('date', from);
  return wrap(to ? meals.lte('date', to) : meals);
};

/**
 * Shared by the lists for the school, so that child and class have the same shape in each.
 */
const CHILD = 'student:students(first_name, last_name, class:classes(name))';

/**
 * Filters by the flag only; each caller has to add its own condition on the status.
 */
const withChild = (schoolId: string) =>
  supabase
    .from('meal_reservations')
    .select(`*, ${CHILD}`)
    .eq('school_id', schoolId)
    .eq('cancelled', false);

/**
 * Keeps meals that still wait for an answer along with the confirmed ones, in the order in which
 * they were entered.
 */
export const fetchMealReservationsByDate = (schoolId: string, date: string) =>
  wrap(withChild(schoolId).eq('date', date).neq('status', 'annulee').order('created_at'));

/**
 * What families have asked for and the school has not answered, also of days gone by. Those before
 * the active school year can no longer be confirmed.
 */
export async function fetchWaitingMeals(schoolId: string) {
  const year = await fetchActiveSchoolYear(schoolId);
  // Without an active school year there is nothing left to confirm, so the list is empty; any
  // other failure is passed on.
  if (year.error !== null) return isMissing(year.error) ? ok([]) : year;
  // The first day of the year is included: if it starts on 2 September, a request for the 1st is
  // left out and one for the 2nd stays. Many meals share a date, so the id is needed to keep the
  // order the same from page to page.
  return allPages((first, last) =>
    supabase
      .from('meal_reservations')
      .select(`id, date, week_booking_id, ${CHILD}`, { count: 'exact' })
      .eq('school_id', schoolId)
      .eq('status', 'en_attente')
      .gte('date', year.data.start_date)
      .order('date')
      .order('id')
      .range(first, last),
  );
}

/**
 * Only confirmed meals are listed, so a request that nobody has answered does not turn up for
 * billing. The oldest come first.
 */
export const fetchUnbilledMealReservations = (schoolId: string) =>
  wrap(withChild(schoolId).eq('billed', false).eq('status', 'confirmee').order('date'));
