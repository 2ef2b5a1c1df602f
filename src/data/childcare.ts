/*
 * Reads and writes the garde slots of a school, their reservations and four settings, each through
 * a Supabase query or a server function. A reservation moves between three statuses here:
 * 'en_attente' and 'confirmee' count as a booking, while 'annulee' drops out of the lists.
 * Creating one goes through the server under an id chosen by the caller or made on the spot, and
 * the same id serves to look the booking up afterwards. Confirming and cancelling likewise name
 * the status that the row should end in.
 */
import { newId } from '@/device/newId';

import { supabase } from './client';
import type { Tables, TablesInsert, TablesUpdate } from './database.types';
import { deleteOnce, insertOnce, orStands, orStored, standing } from './once';
import { type Answered, changed, done, mapped, ok, type Result, wrap } from './result';
import { configGroup } from './schoolConfig';

/**
 * One call gives both the reader and the writer, so the two work on the same four settings.
 */
export const [fetchGardeConfig, updateGardeConfig] = configGroup(
  'garde_quotidien_prix',
  'garde_demi_journee_prix',
  'garde_demi_journee_day',
  'garde_auto_confirm',
);
export type GardeConfig = Answered<typeof fetchGardeConfig>;

export type GardeSlot = Tables<'garde_slots'>;

export const fetchGardeSlots = (schoolId: string) =>
  wrap(supabase.from('garde_slots').select().eq('school_id', schoolId).order('start_time'));

export const createGardeSlot = (row: TablesInsert<'garde_slots'>) => insertOnce('garde_slots', row);

/**
 * Both filters must match, so a slot id under another school's id changes no row. The select asks
 * for the changed ids, because an update returns no rows without it; callers get null in place of
 * them.
 */
export const updateGardeSlot = (
  slotId: string,
  schoolId: string,
  values: TablesUpdate<'garde_slots'>,
): Promise<Result<null>> =>
  mapped(
    changed(
      supabase
        .from('garde_slots')
        .update(values)
        .eq('id', slotId)
        .eq('school_id', schoolId)
        .select('id'),
    ),
    () => null,
  );

export const toggleGardeSlot = (slotId: string, schoolId: string, active: boolean) =>
  updateGardeSlot(slotId, schoolId, { is_active: active });

export const deleteGardeSlot = (slotId: string, _schoolId: string) =>
  deleteOnce('garde_slots', slotId);

/**
 * Nothing is subtracted here: a slot for 12 children with 5 booked on the date gives total 12 and
 * used 5.
 */
export type GardeCapacity = { total: number; used: number };

/** The server counts: a parent sees the bookings of the own children alone. */
export async function fetchGardeCapacity(
  slotId: string,
  date: string,
): Promise<Result<GardeCapacity>> {
  // Neither query needs the other's answer, so they run side by side. The first reads the slot
  // itself, the second counts for one date.
  const [slot, used] = await Promise.all([
    wrap(supabase.from('garde_slots').select('capacity').eq('id', slotId).single()),
    wrap(supabase.rpc('rpc_garde_slot_used', { p_garde_slot_id: slotId, p_date: date })),
  ]);
  // When both fail, the slot's error is the one reported. A slot that does not exist also ends
  // here, since `single` makes an error of no row.
  if (slot.error !== null) return slot;
  if (used.error !== null) return used;
  return ok({ total: slot.data.capacity, used: used.data });
}

/** The booking that this phone sent under this id, while it counts. */
const findGardeReservation = (id: string) =>
  wrap(
    supabase
      .from('garde_reservations')
      .select()
      .eq('id', id)
      .in('status', ['en_attente', 'confirmee'])
      .maybeSingle(),
  );

/**
 * The default id is made anew at each call that leaves it out. To repeat a request as the same
 * booking, pass the first call's id again, because the server function and the lookup both go by
 * it.
 */
export const requestGardeReservation = (
  schoolId: string,
  studentId: string,
  familyId: string,
  slotId: string,
  date: string,
  reservedBy: string,
  id = newId(),
) =>
  orStored(
    wrap(
      supabase.rpc('rpc_request_garde_reservation', {
        p_school_id: schoolId,
        p_student_id: studentId,
        p_family_id: familyId,
        p_garde_slot_id: slotId,
        p_date: date,
        p_reserved_by: reservedBy,
        p_id: id,
      }),
    ),
    () => findGardeReservation(id),
  );

/** The server bills the slot's price and refuses when `amount` is another one. */
export const createOccasionalGardeAndBill = (
  schoolId: string,
  studentId: string,
  familyId: string,
  schoolYearId: string,
  slotId: string,
  date: string,
  reservedBy: string,
  amount: number,
  method = 'especes',
  id = newId(),
) =>
  orStored(
    wrap(
      supabase.rpc('create_occasional_garde_and_bill', {
        p_school_id: schoolId,
        p_student_id: studentId,
        p_family_id: familyId,
        p_school_year_id: schoolYearId,
        p_garde_slot_id: slotId,
        p_date: date,
        p_reserved_by: reservedBy,
        p_amount: amount,
        p_method: method,
        p_id: id,
      }),
    ),
    () => findGardeReservation(id),
  );

/**
 * The second argument names the outcome wanted, this reservation at 'confirmee', for the case that
 * the call itself reports a failure.
 */
export const validateGardeReservation = (reservationId: string, validatedBy: string) =>
  orStands(
    done(
      supabase.rpc('rpc_validate_garde_reservation', {
        p_reservation_id: reservationId,
        p_validated_by: validatedBy,
      }),
    ),
    standing('garde_reservations', reservationId, 'confirmee'),
  );
export const confirmGardeReservation = validateGardeReservation;

/**
 * The outcome looked for is the status 'annulee', not a missing row, although the server function
 * speaks of deleting.
 */
export const cancelGardeReservation = (reservationId: string, schoolId: string) =>
  orStands(
    done(
      supabase.rpc('rpc_delete_garde_reservation', {
        p_reservation_id: reservationId,
        p_school_id: schoolId,
      }),
    ),
    standing('garde_reservations', reservationId, 'annulee'),
  );

/**
 * Shared by the day list and the unbilled list, so that both show a child with the same names and
 * class.
 */
const CHILD = 'student:students(first_name, last_name, class:classes(name))';

/**
 * Reservations still waiting are listed beside the confirmed ones; only cancelled ones are left
 * out. They come in the order in which they were made.
 */
export const fetchGardeReservationsByDate = (schoolId: string, date: string) =>
  wrap(
    supabase
      .from('garde_reservations')
      .select(`*, ${CHILD}, slot:garde_slots(*)`)
      .eq('school_id', schoolId)
      .eq('date', date)
      .neq('status', 'annulee')
      .order('created_at'),
  );
/**
 * Taken from the query's own answer, so a change to its select changes this type too.
 */
export type GardeReservation = Answered<typeof fetchGardeReservationsByDate>[number];

/** The child's latest ten. */
export const fetchMyGardeReservations = (studentId: string) =>
  wrap(
    supabase
      .from('garde_reservations')
      .select('*, slot:garde_slots(slot_type, start_time, end_time)')
      .eq('student_id', studentId)
      .neq('status', 'annulee')
      .order('date', { ascending: false })
      .limit(10),
  );

/**
 * A reservation must be confirmed to appear here, so one that still waits is not offered for
 * billing. The oldest date comes first.
 */
export const fetchUnbilledGardeReservations = (schoolId: string) =>
  wrap(
    supabase
      .from('garde_reservations')
      .select(`*, ${CHILD}`)
      .eq('school_id', schoolId)
      .eq('billed', false)
      .eq('status', 'confirmee')
      .order('date'),
  );
