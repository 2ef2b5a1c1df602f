/*
 * Keeps a school's fee types, their price on each level, its reductions, and the services each
 * child is subscribed to. Prices and reductions are plain rows that are read, added and changed
 * one at a time. Subscriptions build on the fee types: enrolling looks the types up first, then
 * writes one row for each type found, which can later be switched on or off.
 */
import { fold } from '@/i18n/fold';

import { supabase } from './client';
import type { TablesInsert, TablesUpdate } from './database.types';
import { deleteOnce, insertOnce } from './once';
import { type Answered, changed, counted, done, mapped, ok, type Result, wrap } from './result';

export const fetchFeeTypes = (schoolId: string) =>
  wrap(
    supabase
      .from('fee_types')
      .select('id, name, frequency, is_custom')
      .eq('school_id', schoolId)
      .order('name'),
  );
/**
 * Follows the columns selected above: adding or dropping one there changes this type as well.
 */
export type FeeType = Answered<typeof fetchFeeTypes>[number];

/** The fee grid: what each fee costs on each level. */
export const fetchLevelFees = (schoolId: string) =>
  wrap(
    supabase
      .from('level_fees')
      .select('*, levels(name), fee_types(name)')
      .eq('school_id', schoolId),
  );
export type LevelFee = Answered<typeof fetchLevelFees>[number];

export const createLevelFee = (
  row: Pick<
    TablesInsert<'level_fees'>,
    'id' | 'school_id' | 'level_id' | 'fee_type_id' | 'amount_mad'
  >,
) => insertOnce('level_fees', row);

export const updateLevelFee = (levelFeeId: string, amount: number) =>
  changed(supabase.from('level_fees').update({ amount_mad: amount }).eq('id', levelFeeId).select());

export const fetchAllReductions = (schoolId: string) =>
  wrap(supabase.from('reductions').select().eq('school_id', schoolId).order('name'));
export type Reduction = Answered<typeof fetchAllReductions>[number];

/**
 * Filters on the phone what `fetchAllReductions` loads, so the order by name stays.
 */
export const fetchReductions = (schoolId: string) =>
  mapped(fetchAllReductions(schoolId), (reductions) =>
    reductions.filter(({ is_active }) => is_active),
  );

/** The database's own defaults make it cumulative, for every fee, duration and family. */
export const createReduction = (fields: Omit<TablesInsert<'reductions'>, 'is_active'>) =>
  insertOnce('reductions', fields);

/**
 * Setting `is_active` to false takes a reduction out of `fetchReductions`, while
 * `fetchAllReductions` still lists it.
 */
export const updateReduction = (reductionId: string, values: TablesUpdate<'reductions'>) =>
  changed(supabase.from('reductions').update(values).eq('id', reductionId).select());

/** The backend refuses one that invoices use. */
export const deleteReduction = (reductionId: string) => deleteOnce('reductions', reductionId);

/** How many invoice lines name it. */
export const reductionUsageCount = (schoolId: string, reductionId: string) =>
  counted(
    supabase
      .from('invoice_lines')
      .select('id', { count: 'exact', head: true })
      .eq('school_id', schoolId)
      .eq('reduction_id', reductionId),
  );

/**
 * The upsert recognises a row by child, fee type and year, so repeating a call updates the rows
 * instead of doubling them, and turns a service that was switched off back on. Subscriptions to
 * types outside `feeTypeIds` stay as they are. An id given twice is harmless, as the lookup
 * answers each fee type once.
 */
export async function enrollStudentServices(
  schoolId: string,
  studentId: string,
  schoolYearId: string,
  feeTypeIds: string[],
): Promise<Result<null>> {
  // Nothing chosen counts as success, without a request.
  if (feeTypeIds.length === 0) return ok(null);
  const types = await wrap(
    supabase.from('fee_types').select('id, name, is_custom').in('id', feeTypeIds),
  );
  // A failed lookup is answered as it is, before anything is written.
  if (types.error !== null) return types;
  return done(
    supabase.from('student_services').upsert(
      types.data.map(({ id, name, is_custom }) => ({
        school_id: schoolId,
        student_id: studentId,
        school_year_id: schoolYearId,
        service: is_custom ? name.toLowerCase() : fold(name),
        fee_type_id: id,
        is_active: true,
      })),
      { onConflict: 'student_id,fee_type_id,school_year_id' },
    ),
  );
}

/** What a child is subscribed to, in every year when none is given. */
export const fetchStudentServices = (studentId: string, schoolYearId?: string | null) => {
  // Services that were switched off are included; `is_active` tells them apart.
  const services = supabase
    .from('student_services')
    .select('id, service, fee_type_id, is_active')
    .eq('student_id', studentId)
    .order('service');
  // The year can still be added after the order, because the query is sent only once it is
  // awaited.
  return wrap(schoolYearId ? services.eq('school_year_id', schoolYearId) : services);
};
export type StudentService = Answered<typeof fetchStudentServices>[number];

/**
 * The row stays when a service is switched off, so the same id can switch it on again.
 */
export const switchStudentService = (serviceId: string, isActive: boolean) =>
  changed(
    supabase
      .from('student_services')
      .update({ is_active: isActive })
      .eq('id', serviceId)
      .select('id'),
  );
