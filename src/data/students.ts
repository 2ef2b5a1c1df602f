/*
 * Reads, counts, creates and moves the children of a school. Most lists start from `visible`,
 * which sets the joins, the hidden statuses and the order, and then narrow it. Reads of a single
 * child use looser joins, so they also find one without a class. Creation depends on an active
 * school year, and promotion goes through the ordinary update, one child at a time.
 */
import { t } from '@/i18n';

import {
  fetchActiveSchoolYear,
  fetchTeacherClasses,
  HIDDEN_STUDENT_STATUSES,
  YEAR,
} from './classes';
import { supabase } from './client';
import type { TablesInsert, TablesUpdate } from './database.types';
import { isMissing } from './errors';
import { insertOnce } from './once';
import { changed, counted, failed, ok, type Result, wrap } from './result';

/**
 * A left join: a child without a class is still returned, with `class` null.
 */
const CLASS = `class:classes(name, level:levels(name, profile), ${YEAR})` as const;

/** A child without a class is in none of the lists. */
const IN_A_CLASS =
  `*, class:classes!inner(name, level:levels!inner(name, profile), ${YEAR})` as const;

/**
 * First names repeat, so `id` settles ties and keeps the order the same between reads.
 */
const visible = () =>
  supabase
    .from('students')
    .select(IN_A_CLASS)
    .not('status', 'in', HIDDEN_STUDENT_STATUSES)
    .order('first_name')
    .order('id');

/**
 * The filter on the level drops whole children, not just the nested level, because both joins in
 * `IN_A_CLASS` are inner.
 */
export const fetchStudents = (schoolId: string) =>
  wrap(visible().eq('school_id', schoolId).eq('class.level.profile', 'PE'));

export type Student = NonNullable<Awaited<ReturnType<typeof fetchStudents>>['data']>[number];

/** How many there are of them. */
export const countStudents = (schoolId: string) =>
  counted(
    supabase
      .from('students')
      .select('id, class:classes!inner(level:levels!inner(profile))', {
        count: 'exact',
        head: true,
      })
      .eq('school_id', schoolId)
      .eq('class.level.profile', 'PE')
      .not('status', 'in', HIDDEN_STUDENT_STATUSES),
  );

/**
 * Unlike the school and family lists, this one does not filter on the level's profile: the class
 * alone decides.
 */
export const fetchStudentsByClass = (schoolId: string, classId: string) =>
  wrap(visible().eq('school_id', schoolId).eq('class_id', classId));

export const fetchStudentsByFamily = (schoolId: string, familyId: string) =>
  wrap(
    visible().eq('school_id', schoolId).eq('family_id', familyId).eq('class.level.profile', 'PE'),
  );

const inClasses = (schoolId: string, classIds: string[]) =>
  wrap(visible().eq('school_id', schoolId).in('class_id', classIds));

/**
 * Starts from a database function instead of the table, so the filters and order of `visible` are
 * repeated here; the same columns keep the rows of type `Student`.
 */
export const fetchAccessibleStudents = (
  schoolId: string,
  _userId: string,
): Promise<Result<Student[]>> =>
  wrap(
    supabase
      .rpc('students_for_me')
      .select(IN_A_CLASS)
      .eq('school_id', schoolId)
      .eq('class.level.profile', 'PE')
      .not('status', 'in', HIDDEN_STUDENT_STATUSES)
      .order('first_name')
      .order('id'),
  );

export async function fetchStudentsByTeacher(schoolId: string, teacherId: string) {
  const { data } = await fetchTeacherClasses(schoolId, teacherId);
  // No classes and a failed lookup both end here, with the list of the whole school.
  if (!data?.length) return fetchStudents(schoolId);
  return inClasses(
    schoolId,
    data.map(({ class_id }) => class_id),
  );
}

export const fetchStudentDetail = (studentId: string) =>
  wrap(supabase.from('students').select(`*, ${CLASS}, families(*)`).eq('id', studentId).single());

/** Where a list that is opened for a child begins: null without one, or when it is not to be seen. */
export async function fetchClassOf(studentId: string | undefined): Promise<Result<string | null>> {
  // Without an id nothing is asked of the database, and the null runs through the same return
  // below.
  const { data, error } = studentId ? await fetchStudentDetail(studentId) : ok(null);
  // A child that is not found counts as having no class; other errors are passed on.
  return error === null || isMissing(error) ? ok(data?.class_id ?? null) : failed(error);
}

/**
 * The inner join leaves no row for a child without a family, and `single` then answers with an
 * error.
 */
export const fetchFamilyByStudentId = (studentId: string) =>
  wrap(supabase.from('students').select('family:families!inner(*)').eq('id', studentId).single());

/** 0 when it cannot be counted. */
export const countFamilyStudents = async (schoolId: string, familyId: string) =>
  (
    await counted(
      supabase
        .from('students')
        .select('id', { count: 'exact', head: true })
        .eq('school_id', schoolId)
        .eq('family_id', familyId)
        .eq('status', 'actif'),
    )
  ).data ?? 0;

export async function createStudent(row: TablesInsert<'students'>) {
  const year = await fetchActiveSchoolYear(row.school_id);
  if (year.error !== null) return failed(t('apiError.noActiveSchoolYear'));
  // The year stands after the spread, so the active one replaces whatever `row` carries; a status
  // that is given is kept.
  const child = await insertOnce('students', {
    ...row,
    school_year_id: year.data.id,
    status: row.status ?? 'actif',
  });
  if (child.error !== null) return child;
  // Read again to get the joined class. If this read fails, the child has been created all the
  // same.
  return wrap(supabase.from('students').select(`*, ${CLASS}`).eq('id', child.data.id).single());
}

export const updateStudent = (studentId: string, values: TablesUpdate<'students'>) =>
  changed(supabase.from('students').update(values).eq('id', studentId).select());

/** Moves children one by one; the first failure ends it, the moves made stay. */
export async function bulkPromoteStudents(
  _schoolId: string,
  schoolYearId: string,
  moves: { studentId: string; newClassId: string }[],
) {
  // Each move sets fixed values, so running the same list again leaves children already moved
  // where they are.
  for (const { studentId, newClassId } of moves) {
    const { error } = await updateStudent(studentId, {
      class_id: newClassId,
      school_year_id: schoolYearId,
    });
    if (error !== null) return failed(error);
  }
  return ok(null);
}
