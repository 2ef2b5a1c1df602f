/*
 * Reads and changes a school's early-years classes, here also called groups, with their levels,
 * school year, children and teachers. The class lists share one select and one level filter, and
 * the two that offer classes to choose from put the active year first. Group summaries are put
 * together on the phone from three queries. Teachers hang on a class through assignment rows,
 * which need a school year and a subject, so adding one looks both up first.
 */
import { t } from '@/i18n';

import { supabase } from './client';
import type { Tables, TablesUpdate } from './database.types';
import { deleteOnce, insertOnce, orGone } from './once';
import { changed, counted, done, failed, mapped, ok, type Result, wrap } from './result';

/** Children who left: every list leaves them out. */
export const HIDDEN_STUDENT_STATUSES = '("inactif","exclu")';

/** Of a group: see `groupNameOf`. */
export const YEAR = 'year:school_years(name, status)';
/**
 * `!inner` makes a filter on the level drop the class itself; with a plain join, classes of other
 * levels would stay in the list with an empty level. `as const` keeps the exact text in the type,
 * from which the client works out the shape of the rows.
 */
const WITH_LEVEL = `level:levels!inner(name, profile), ${YEAR}` as const;

/** The app works with early-years groups alone. */
const EARLY_YEARS = 'PE';

export type AccessibleClass = Pick<Tables<'classes'>, 'id' | 'name' | 'level_id' | 'school_id'> & {
  level: { name: string; profile: string };
  /** Unknown of one that the phone remembers from before. */
  year?: Year;
};
/**
 * Only the status 'active' is told apart here; any other one counts as not present.
 */
type Year = { name: string; status: string };

/** Last year's groups stand behind this year's, so that none of them is the one chosen at first. */
const presentFirst = <Row extends { year: Year }>(rows: Row[]) =>
  [true, false].flatMap((present) =>
    rows.filter(({ year }) => (year.status === 'active') === present),
  );

/**
 * Sorting by name happens on the server, and splitting by year keeps that order in each half: A
 * (active), B (closed), C (active) becomes A, C, B.
 */
export const fetchPEClasses = (schoolId: string) =>
  mapped(
    wrap(
      supabase
        .from('classes')
        .select(`*, ${WITH_LEVEL}`)
        .eq('school_id', schoolId)
        .eq('level.profile', EARLY_YEARS)
        .order('name'),
    ),
    presentFirst,
  );

/**
 * A row stands for an assignment, with its class inside, not for a class. Both joins are inner, so
 * an assignment to a class of another level is left out.
 */
export const fetchTeacherClasses = (schoolId: string, teacherId: string) =>
  wrap(
    supabase
      .from('teacher_assignments')
      .select(`class_id, class:classes!inner(id, name, ${WITH_LEVEL})`)
      .eq('school_id', schoolId)
      .eq('teacher_id', teacherId)
      .eq('class.level.profile', EARLY_YEARS),
  );

/** Every class, but for teachers whose account is limited to their own. */
export const fetchAccessibleClasses = (
  schoolId: string,
  _userId: string,
): Promise<Result<AccessibleClass[]>> =>
  mapped(
    wrap(
      supabase
        .rpc('classes_for_me')
        .select(`*, ${WITH_LEVEL}`)
        .eq('school_id', schoolId)
        .eq('level.profile', EARLY_YEARS)
        .order('name'),
    ),
    presentFirst,
  );

/**
 * Staff get the classes open to their account; a parent gets those of the children linked to the
 * account.
 */
export async function fetchUserClassIds(
  schoolId: string,
  userId: string,
  parent: boolean,
): Promise<Result<string[]>> {
  if (!parent) {
    return mapped(fetchAccessibleClasses(schoolId, userId), (list) => list.map(({ id }) => id));
  }
  const children = wrap(
    supabase
      .from('students')
      .select('class_id, family:families!inner(parent_user_id)')
      .eq('family.parent_user_id', userId)
      .not('class_id', 'is', null)
      .not('status', 'in', HIDDEN_STUDENT_STATUSES),
  );
  // The query has already left out children without a class, which is what makes the `!` hold.
  // Siblings may share a class: c1, c1, c2 gives c1, c2.
  return mapped(children, (rows) => [...new Set(rows.map(({ class_id }) => class_id!))]);
}

export const fetchPELevels = (schoolId: string) =>
  wrap(
    supabase
      .from('levels')
      .select('id, name')
      .eq('school_id', schoolId)
      .eq('profile', EARLY_YEARS)
      .order('sort_order'),
  );

/**
 * `single` makes an error of no active year, and of more than one, so a success always carries
 * exactly one.
 */
export const fetchActiveSchoolYear = (schoolId: string) =>
  wrap(
    supabase
      .from('school_years')
      .select('id, name, start_date, end_date')
      .eq('school_id', schoolId)
      .eq('status', 'active')
      .single(),
  );

export type Group = {
  id: string;
  name: string;
  /**
   * Null when the group was created without a capacity.
   */
  capacity: number | null;
  level_name: string;
  level_id: string;
  year: Year;
  /** Active ones. */
  student_count: number;
  /** No child would be left without a group: nobody in it is active or waits for a first payment. */
  is_empty: boolean;
  teachers: Teacher[];
};
type Teacher = Pick<Tables<'users'>, 'id' | 'first_name' | 'last_name' | 'avatar_url'>;

/** The school's groups with their numbers and teachers, which may be missing when only they fail. */
export async function fetchGroups(schoolId: string): Promise<Result<Group[]>> {
  // The three answers are kept apart: a failure of the classes fails the whole, while the other
  // two only leave gaps in the numbers or the teachers.
  const [classes, children, assignments] = await Promise.all([
    fetchPEClasses(schoolId),
    wrap(
      supabase
        .from('students')
        .select('class_id, status')
        .eq('school_id', schoolId)
        .in('status', ['actif', 'paiement_requis']),
    ),
    wrap(
      supabase
        .from('teacher_assignments')
        .select('class_id, teacher:users(id, first_name, last_name, avatar_url)')
        .eq('school_id', schoolId),
    ),
  ]);
  return mapped(Promise.resolve(classes), (rows) =>
    rows.map(({ id, name, capacity, level_id, level, year }) => {
      // Undefined when the children could not be read. The count then falls back to 0, but
      // `is_empty` stays false, because undefined is not 0, and so an unread group never passes
      // for an empty one. With two active children and one at 'paiement_requis', the count is 2
      // and the group is not empty.
      const own = children.data?.filter((child) => child.class_id === id);
      return {
        id,
        name,
        capacity,
        level_id,
        level_name: level.name,
        year,
        student_count: own?.filter(({ status }) => status === 'actif').length ?? 0,
        is_empty: own?.length === 0,
        teachers: (assignments.data ?? []).flatMap(({ class_id, teacher }) =>
          class_id === id && teacher ? [teacher] : [],
        ),
      };
    }),
  );
}

/**
 * Takes the place of the year lookup's own error in both functions that need a year.
 */
const noActiveYear = () => failed(t('apiError.noActiveSchoolYear'));

/**
 * The group always goes into the active school year; the caller cannot choose another. An id may
 * be given by the caller.
 */
export async function createGroup(input: {
  id?: string;
  school_id: string;
  level_id: string;
  name: string;
  capacity?: number | null;
}) {
  const year = await fetchActiveSchoolYear(input.school_id);
  if (year.error !== null) return noActiveYear();
  // The spread comes first so that the two fields after it win: a capacity left out is stored as
  // null, and the year is the one just read.
  return insertOnce('classes', {
    ...input,
    capacity: input.capacity ?? null,
    school_year_id: year.data.id,
  });
}

export const updateGroup = (classId: string, values: TablesUpdate<'classes'>) =>
  changed(supabase.from('classes').update(values).eq('id', classId).select('id, name'));

/** The backend refuses a class that still holds children, and lets its teachers go with it. */
export const deleteGroup = (classId: string) => deleteOnce('classes', classId);

/**
 * `head` asks for the number alone, without rows. The query is returned unsent, so that a caller
 * can still narrow it, as the check for one teacher does.
 */
const assignmentsOf = (schoolId: string, classId: string) =>
  supabase
    .from('teacher_assignments')
    .select('id', { count: 'exact', head: true })
    .eq('school_id', schoolId)
    .eq('class_id', classId);

/**
 * Gives an assignment the subject id that it has to carry. Any subject of the school will do; only
 * when there is none is one created.
 */
async function subjectOf(schoolId: string): Promise<Result<string>> {
  const subjects = await wrap(
    supabase.from('subjects').select('id').eq('school_id', schoolId).limit(1),
  );
  if (subjects.error !== null) return subjects;
  if (subjects.data[0]) return ok(subjects.data[0].id);
  return mapped(
    wrap(
      supabase
        .from('subjects')
        .insert({ school_id: schoolId, name: 'Éveil PE' })
        .select('id')
        .single(),
    ),
    ({ id }) => id,
  );
}

/** Adds a teacher to a class; the first one becomes its main teacher. */
export async function addTeacherToGroup(
  schoolId: string,
  classId: string,
  teacherId: string,
): Promise<Result<null>> {
  // The first count covers the whole class and decides who is main teacher; the second covers this
  // teacher alone and tells whether there is anything to do.
  const [year, subject, teachers, already] = await Promise.all([
    fetchActiveSchoolYear(schoolId),
    subjectOf(schoolId),
    counted(assignmentsOf(schoolId, classId)),
    counted(assignmentsOf(schoolId, classId).eq('teacher_id', teacherId)),
  ]);
  if (year.error !== null) return noActiveYear();
  if (subject.error !== null) return subject;
  if (teachers.error !== null) return teachers;
  if (already.error !== null) return already;
  // Adding the same teacher again succeeds without a second row.
  if (already.data > 0) return ok(null);
  // A class with no assignments gives 0 and so a main teacher; with one or more, the newcomer is
  // not main.
  return done(
    supabase.from('teacher_assignments').insert({
      school_id: schoolId,
      school_year_id: year.data.id,
      teacher_id: teacherId,
      class_id: classId,
      subject_id: subject.data,
      is_main_teacher: teachers.data === 0,
    }),
  );
}

export function removeTeacherFromGroup(schoolId: string, classId: string, teacherId: string) {
  // The delete and the lookup after it share these three values, so both speak of the same
  // assignments.
  const own = { school_id: schoolId, class_id: classId, teacher_id: teacherId };
  // A function, because the delete and the lookup each need a query of their own.
  const assignments = () => supabase.from('teacher_assignments');
  return orGone(
    changed(assignments().delete().match(own).select('id')),
    assignments().select('id').match(own),
  );
}

/** Makes one teacher the class's only, main teacher. */
export async function assignTeacherToGroup(schoolId: string, classId: string, teacherId: string) {
  // The old assignments must be gone before the new one is added: `addTeacherToGroup` makes a
  // teacher main only when it counts none, and stops early when it finds this teacher there
  // already.
  const { error } = await wrap(
    supabase.from('teacher_assignments').delete().eq('school_id', schoolId).eq('class_id', classId),
  );
  return error === null ? addTeacherToGroup(schoolId, classId, teacherId) : failed(error);
}

export type ClassTeacher = Teacher & { is_main: boolean };

/** Main teachers first, each person once. */
export const fetchTeachersOfClass = (classId: string): Promise<Result<ClassTeacher[]>> =>
  mapped(
    wrap(
      supabase
        .from('teacher_assignments')
        .select('is_main_teacher, teacher:users(id, first_name, last_name, avatar_url, status)')
        .eq('class_id', classId),
    ),
    (rows) =>
      rows
        .flatMap(({ is_main_teacher, teacher }) => {
          // An assignment whose person cannot be read, or whose account is not 'actif', gives no
          // entry.
          if (teacher?.status !== 'actif') return [];
          // The status was needed for the check alone and is taken off before the person is handed
          // on.
          const { status: _status, ...person } = teacher;
          return [{ ...person, is_main: is_main_teacher }];
        })
        .sort((a, b) => Number(b.is_main) - Number(a.is_main)),
  );

/**
 * Null, not an error, when the class has no active main teacher.
 */
export const fetchMainTeacherOfClass = (classId: string) =>
  mapped(
    fetchTeachersOfClass(classId),
    (teachers) => teachers.find(({ is_main }) => is_main) ?? null,
  );

/**
 * Groups without teachers are left out. Since `fetchGroups` answers a failed teacher query with
 * empty lists, an empty result can also mean that.
 */
export const fetchAssignmentsByClass = (schoolId: string) =>
  mapped(fetchGroups(schoolId), (groups) =>
    groups
      .filter(({ teachers }) => teachers.length > 0)
      .map(({ id, name, teachers }) => ({ class_id: id, class_name: name, teachers })),
  );
