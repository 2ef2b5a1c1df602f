/*
 * Keeps a school's years and prepares the move of its students from one to the next. A year is
 * created as a draft, then activated and closed by changes of its status. For the move, students
 * and levels are read together and grouped by class with the level that follows; the decisions
 * made on that summary go back through `executePromotion`.
 */
import { nameOf } from '@/i18n/names';

import { fetchPELevels } from './classes';
import { supabase } from './client';
import type { Tables, TablesInsert, TablesUpdate } from './database.types';
import { insertOnce } from './once';
import { changed, done, failed, mapped, ok, type Result, wrap } from './result';
import { fetchStudents, type Student } from './students';

export type SchoolYear = Tables<'school_years'>;

export const fetchSchoolYears = (schoolId: string) =>
  wrap(
    supabase
      .from('school_years')
      .select()
      .eq('school_id', schoolId)
      .order('created_at', { ascending: false }),
  );

/**
 * The status stands after the spread, so a row that carries one of its own still starts as a
 * draft.
 */
export const createSchoolYear = (
  row: Pick<TablesInsert<'school_years'>, 'id' | 'school_id' | 'name' | 'start_date' | 'end_date'>,
) => insertOnce('school_years', { ...row, status: 'draft' });

export const updateSchoolYear = (yearId: string, values: TablesUpdate<'school_years'>) =>
  changed(supabase.from('school_years').update(values).eq('id', yearId).select());

export const closeSchoolYear = (yearId: string, closedBy: string) =>
  updateSchoolYear(yearId, { status: 'closed', closed_by: closedBy });

/** A school has one active year: the present one closes first. */
export async function activateSchoolYear(yearId: string, schoolId: string) {
  // `done` and not `changed`: a school without an active year closes none, and that is no error.
  const { error } = await done(
    supabase
      .from('school_years')
      .update({ status: 'closed' })
      .eq('school_id', schoolId)
      .eq('status', 'active'),
  );
  // An error in closing ends it here, before a second year becomes active. A year that was active
  // already is closed and opened again.
  return error === null ? updateSchoolYear(yearId, { status: 'active' }) : failed(error);
}

export type PromotionStudent = {
  studentId: string;
  studentName: string;
  currentLevelName: string;
  currentClassName: string;
  currentClassId: string;
  decision: 'promote' | 'repeat';
};
export type PromotionClass = {
  classId: string;
  className: string;
  levelName: string;
  nextLevelName: string | null;
  students: PromotionStudent[];
};

const USUAL_LEVELS = ['Crèche', 'PS', 'MS', 'GS'];

function promotionSummary(students: Student[], levelNames: string[]): PromotionClass[] {
  // The next level is the one at the following position, so a name may stand only once: with PS,
  // PS, MS the level after PS would be PS again. Without any names the usual levels stand in.
  const levels = levelNames.length > 0 ? [...new Set(levelNames)] : USUAL_LEVELS;
  const classes = new Map<string, PromotionClass>();
  for (const student of students) {
    const { id, class_id, class: own } = student;
    const levelName = own.level.name;
    const position = levels.indexOf(levelName);
    // Students without a class, or whose level is not in the list, are left out of the summary.
    if (position < 0 || !class_id) continue;
    // The first student of a class makes its entry. With the usual levels, PS at position 1 leads
    // to MS, and GS at position 3 has nothing after it, hence null.
    const entry = classes.get(class_id) ?? {
      classId: class_id,
      className: own.name,
      levelName,
      nextLevelName: levels[position + 1] ?? null,
      students: [],
    };
    classes.set(class_id, entry);
    // Everybody starts as 'promote', those of the last level too.
    entry.students.push({
      studentId: id,
      studentName: nameOf(student),
      currentLevelName: levelName,
      currentClassName: own.name,
      currentClassId: class_id,
      decision: 'promote',
    });
  }
  // The sort is stable: classes of one level stay in the order in which their first students came.
  return [...classes.values()].sort(
    (a, b) => levels.indexOf(a.levelName) - levels.indexOf(b.levelName),
  );
}

export async function fetchPromotionSummary(schoolId: string): Promise<Result<PromotionClass[]>> {
  const [students, levels] = await Promise.all([fetchStudents(schoolId), fetchPELevels(schoolId)]);
  // Only the students are indispensable. When the levels bring no data the list is empty, and the
  // summary falls back on the usual ones.
  if (students.error !== null) return failed(students.error || 'No data');
  return ok(
    promotionSummary(
      students.data,
      (levels.data ?? []).map(({ name }) => name),
    ),
  );
}

export const fetchStudentsForPromotion = (schoolId: string) =>
  mapped(fetchPromotionSummary(schoolId), (classes) => classes.flatMap(({ students }) => students));

/**
 * All decisions go out in one call, as one JSON text. A whole `PromotionStudent` fits the type as
 * well, and then all its fields are sent.
 */
export const executePromotion = (promotion: {
  schoolId: string;
  targetYearId: string;
  decisions: Pick<PromotionStudent, 'studentId' | 'decision'>[];
}) =>
  wrap(
    supabase.rpc('execute_promotion', {
      p_school_id: promotion.schoolId,
      p_target_year_id: promotion.targetYearId,
      p_decisions: JSON.stringify(promotion.decisions),
    }),
  );
