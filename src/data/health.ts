/*
 * Reads and writes a child's health record, and the vaccinations kept in it, through Supabase. The
 * record's own fields are saved by a plain upsert, while adding, updating and deleting a
 * vaccination share one helper that calls a database function with the action's name. Requests go
 * through wrap, so callers look at a result's error instead of catching.
 */
import { supabase } from './client';
import type { TablesUpdate } from './database.types';
import { wrap } from './result';

export type Vaccination = { name: string; date: string | null; status: 'fait' | 'a_faire' };

/**
 * A child without a record gives null here, where single would give an error.
 */
export const fetchHealthRecord = (schoolId: string, studentId: string) =>
  wrap(
    supabase
      .from('health_records')
      .select()
      .eq('school_id', schoolId)
      .eq('student_id', studentId)
      .maybeSingle(),
  );

/** False for a child of other groups: its record is hidden, not missing. */
export const mayReadHealth = (studentId: string) =>
  wrap(supabase.rpc('may_read_health', { p_student_id: studentId }));

export const fetchHealthRecords = (schoolId: string, studentId: string) =>
  wrap(
    supabase
      .from('health_records')
      .select()
      .eq('school_id', schoolId)
      .eq('student_id', studentId)
      .order('created_at', { ascending: false }),
  );

/**
 * The conflict is on student_id alone, so saving again updates the child's row. Both ids come
 * after the spread and so win over the same keys in fields.
 */
export const upsertHealthRecord = (
  schoolId: string,
  studentId: string,
  fields: TablesUpdate<'health_records'>,
) =>
  wrap(
    supabase
      .from('health_records')
      .upsert(
        { ...fields, school_id: schoolId, student_id: studentId },
        { onConflict: 'student_id' },
      )
      .select('id')
      .single(),
  );

/**
 * Undefined arguments drop out of the JSON body. A null date becomes undefined too, so an undated
 * vaccination sends no p_date.
 */
const manage = (
  schoolId: string,
  studentId: string,
  action: 'add' | 'update' | 'delete',
  index?: number,
  vaccination?: Vaccination,
) =>
  wrap(
    supabase.rpc('manage_vaccination', {
      p_school_id: schoolId,
      p_student_id: studentId,
      p_action: action,
      p_index: index,
      p_name: vaccination?.name,
      p_date: vaccination?.date ?? undefined,
      p_status: vaccination?.status,
    }),
  );

/** Each answers the child's whole health record. */
export const addVaccination = (schoolId: string, studentId: string, vaccination: Vaccination) =>
  manage(schoolId, studentId, 'add', undefined, vaccination);

export const updateVaccination = (
  schoolId: string,
  studentId: string,
  index: number,
  vaccination: Vaccination,
) => manage(schoolId, studentId, 'update', index, vaccination);

export const deleteVaccination = (schoolId: string, studentId: string, index: number) =>
  manage(schoolId, studentId, 'delete', index);
