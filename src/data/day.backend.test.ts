/*
 * Runs the data functions with test accounts, taking on one role after another to check what each
 * may read or change. A test first signs in through enter, because getSchoolId and getUserId
 * answer from the session shared by the whole module. Calls that should succeed pass through read,
 * which demands a null error and hands over the data; expected refusals are examined on the raw
 * result. Several tests write rows and take them back at the end, since the others count on the
 * original ones.
 */
import { groupNameOf } from '@/i18n/names';
import { getSchoolId, getUserId, signIn, signOut, useAuth } from '@/session/useAuth';

import { fetchAlbums, fetchAlbumsByStudent, fetchPhotos } from './albums';
import { fetchAppUpdatePolicy } from './appUpdate';
import {
  checkInStudent,
  checkOutStudent,
  deleteChildDay,
  fetchMonthlyAbsenceCounts,
  fetchPEAttendance,
  fetchTodayAbsenceIds,
  justifyAbsence,
  markStudentAbsent,
} from './attendance';
import {
  createGroup,
  deleteGroup,
  fetchAccessibleClasses,
  fetchActiveSchoolYear,
  fetchGroups,
  fetchPELevels,
  fetchTeachersOfClass,
  fetchUserClassIds,
} from './classes';
import { localDay } from './day';
import { errorText } from './errors';
import { fetchFamiliesSimple, fetchParentAccounts } from './families';
import { fetchHealthRecord } from './health';
import {
  deleteJournalRecord,
  endNap,
  fetchDailyRecords,
  fetchDailyRecordsByStudents,
  fetchNapStatus,
  fetchRecentPhotos,
  startNap,
} from './journal';
import { countUnreadNotifications, fetchNotifications } from './notifications';
import { insertOnce } from './once';
import { fetchContractTexts, fetchSchoolBrand, fetchSchoolInfo } from './school';
import { fetchPromotionSummary, fetchSchoolYears } from './schoolYears';
import {
  addStaffSpecialty,
  fetchAllStaff,
  fetchRoleCounts,
  fetchRoles,
  fetchStaff,
  fetchStaffSpecialties,
  removeStaffSpecialty,
  toggleStaffStatus,
} from './staff';
import { fetchMyStaffToday, fetchStaffAttendanceByDate } from './staffClock';
import {
  fetchAccessibleStudents,
  fetchStudentDetail,
  countStudents,
  fetchStudents,
  fetchStudentsByFamily,
  updateStudent,
} from './students';
import { checkEmailExists, fetchDirectionPublic, fetchUserPublicInfo } from './users';

const today = localDay();
/**
 * Returns the promise of signIn, so a refused account shows up as a rejection that a test can
 * expect.
 */
const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');

/** A data function's answer, which has to be one. */
async function read<T>(request: Promise<{ data: T; error: string | null }>) {
  const { data, error } = await request;
  // Checked before the data is used, so a failed request shows its own error text instead of a
  // type error further on.
  expect(error).toBeNull();
  // The cast only drops null from the type. Null data without an error still passes, which suits
  // writes whose data nobody reads.
  return data as NonNullable<T>;
}

afterEach(() => signOut());

test('the direction reads the whole school', async () => {
  await enter('directrice');
  const school = getSchoolId();
  const students = await read(fetchStudents(school));
  expect(await read(countStudents(school))).toBe(students.length);
  const groups = await read(fetchGroups(school));
  expect(groups).toHaveLength(6);
  // Only children with status 'actif' count towards a group, so the sum matches the filtered list,
  // not all students. It also breaks if an active child is in no group or is counted twice.
  expect(groups.reduce((sum, { student_count }) => sum + student_count, 0)).toBe(
    students.filter(({ status }) => status === 'actif').length,
  );

  // The requests start together as the array is built, which is fine because they only read. The
  // cast gives rows of different types one common type, so that read can be mapped over them.
  const lists = [
    fetchFamiliesSimple(school),
    fetchParentAccounts(school),
    fetchStaff(school),
    fetchAllStaff(school),
    fetchRoles(school),
    fetchRoleCounts(school),
    fetchPELevels(school),
    fetchSchoolYears(school),
    fetchPromotionSummary(school),
    fetchTeachersOfClass(groups.find(({ teachers }) => teachers.length > 0)!.id),
    fetchAlbums(school),
    fetchRecentPhotos(school),
  ] as Promise<{ data: unknown[]; error: string | null }>[];
  // An empty list fails too, because rows hidden by an access rule can come back as no rows and no
  // error.
  for (const rows of await Promise.all(lists.map(read))) expect(rows.length).toBeGreaterThan(0);

  // Compares text, which gives date order because the year comes first, then month and day.
  expect((await read(fetchActiveSchoolYear(school))).start_date < today).toBe(true);
  expect((await read(fetchSchoolInfo(school))).city).toBe('Casablanca');
  // The brand arrives directly, or as null, without a data and error pair, so read does not fit
  // here.
  expect((await fetchSchoolBrand(school))?.name).toBe('Crèche Les Petits Jasmins');
  expect((await read(fetchContractTexts(school))).contract_content_version).toBe(1);
  expect((await read(fetchAppUpdatePolicy('android'))).enabled).toBe(false);
  // Only the absence of an error is required, since the number of clock-ins today is not known.
  await read(fetchStaffAttendanceByDate(school, today));
  expect(await checkEmailExists(' PARENT@ecole.test ')).toBe(true);
  expect(await checkEmailExists('nobody@ecole.test')).toBe(false);
});

test('a teacher limited to a class reads its children and their journal alone', async () => {
  await enter('enseignante');
  const school = getSchoolId();
  const classes = await read(fetchAccessibleClasses(school, getUserId()));
  expect(classes.map(({ name }) => name)).toEqual(['PS A']);
  const children = await read(fetchAccessibleStudents(school, getUserId()));
  const ids = children.map(({ id }) => id);
  expect(ids.length).toBeGreaterThan(3);
  // Arrivals and departures have types beginning with 'check'. They are set aside, so the claim
  // below covers the rest of the journal only.
  const journal = (await read(fetchDailyRecords(school, today))).filter(
    ({ record_type }) => !record_type.startsWith('check'),
  );
  for (const { student_id } of journal) expect(ids).toContain(student_id);
  // A person who has not clocked in gets an object with two nulls, not null itself.
  expect(await read(fetchMyStaffToday())).toEqual({ arrivee: null, depart: null });
});

test('a parent reads the own children and nobody else', async () => {
  await enter('parent');
  const school = getSchoolId();
  const children = await read(
    fetchStudentsByFamily(school, useAuth.getState().profile!.family_id!),
  );
  expect(children).toHaveLength(2);
  const ids = children.map(({ id }) => id);
  // No family is passed here, yet the answer is still two children: the limit comes from who is
  // signed in, not from an argument.
  expect(await read(fetchStudents(school))).toHaveLength(2);
  expect(await read(fetchUserClassIds(school, getUserId(), true))).toHaveLength(2);

  const child = await read(fetchStudentDetail(ids[0]!));
  expect(child.families?.id).toBe(useAuth.getState().profile!.family_id);
  expect(await read(fetchHealthRecord(school, ids[0]!))).toMatchObject({ student_id: ids[0] });
  const journal = await read(fetchDailyRecords(school, today));
  for (const record of journal) {
    expect(ids).toContain(record.student_id);
    expect(record.is_staff_only).toBe(false);
  }
  await read(fetchDailyRecordsByStudents(school, ids, today, true));
  for (const album of await read(fetchAlbumsByStudent(school, ids[0]!, child.class_id!))) {
    await read(fetchPhotos(album.id));
  }
  expect((await read(fetchNotifications(getUserId()))).length).toBeGreaterThan(0);
  await read(countUnreadNotifications(getUserId(), true));
  const [director] = await fetchDirectionPublic();
  expect((await read(fetchUserPublicInfo(director!.id))).role_name).toBe('directrice');
  expect(await read(fetchStaff(school))).not.toHaveLength(0);
});

test("a child's day: one arrival and a departure, or an absence that stays justified", async () => {
  await enter('directrice');
  const [school, me] = [getSchoolId(), getUserId()];
  const child = (await read(fetchStudents(school)))[0]!;
  // The last day of a leap February: a month range for '2024-02' that stopped at the 28th would
  // miss it.
  const day = '2024-02-29';
  // Reads the attendance again on every call, and gives undefined when the child has no entry for
  // the day.
  const entry = async () =>
    (await read(fetchPEAttendance(school, day, child.class_id!))).find(
      ({ student_id }) => student_id === child.id,
    );

  await read(checkInStudent(school, child.id, day, me));
  expect((await checkInStudent(school, child.id, day, me)).error).toBe(
    "Enfant déjà pointé aujourd'hui",
  );
  await read(checkOutStudent(school, child.id, day, me, ''));
  expect(await entry()).toMatchObject({
    student_name: `${child.first_name} ${child.last_name}`,
    check_in: expect.stringMatching(/^\d\d:\d\d$/),
    observation: null,
  });
  // The child is listed because of the entry on the 29th, with 0 because it is a presence. Being
  // the only key, it also shows that children without entries that month are left out.
  expect(await read(fetchMonthlyAbsenceCounts(school, '2024-02'))).toEqual({ [child.id]: 0 });

  expect(errorText((await markStudentAbsent(school, child.id, day)).error!)).toBe(
    "Enfant déjà pointé aujourd'hui",
  );
  // Removes arrival and departure together, which clears the way for an absence on the same day.
  expect((await deleteChildDay(child.id, day)).error).toBeNull();
  expect(await entry()).toBeUndefined();

  expect((await justifyAbsence(child.id, day, '  ')).error).not.toBeNull();
  expect((await justifyAbsence(child.id, day, 'Varicelle')).error).toBeNull();
  // Marking a child who already has a justified absence succeeds and adds no second entry: the
  // list below holds the id once.
  expect((await markStudentAbsent(school, child.id, day)).error).toBeNull();
  expect(await read(fetchTodayAbsenceIds(school, day))).toEqual([child.id]);

  expect((await deleteChildDay(child.id, day)).error).toBeNull();
  expect(await read(fetchTodayAbsenceIds(school, day))).toEqual([]);
});

test('a child has one open nap a day', async () => {
  await enter('educatrice');
  const [school, me] = [getSchoolId(), getUserId()];
  const child = (await read(fetchStudents(school)))[0]!;
  const day = '2024-03-01';
  const nap = await read(startNap(school, child.id, day, '13:00', me));
  expect((await startNap(school, child.id, day, '13:05', me)).error).toBe('Sieste déjà en cours');
  await read(endNap(nap.id, '14:10', 'paisible'));
  const second = await read(startNap(school, child.id, day, '15:00', me));
  expect(await read(fetchNapStatus(school, day, child.class_id!))).toHaveLength(2);
  // The second nap was never ended. Left in place, it would make the 13:00 start fail on a further
  // run over the same data.
  for (const { id } of [nap, second]) expect((await deleteJournalRecord(id)).error).toBeNull();
});

test('what row rules filter out is a failure, never a success', async () => {
  await enter('parent');
  // To a database, an update that matches no row is not an error, so updateStudent has to turn
  // that outcome into one itself.
  const { error } = await updateStudent('70000000-0000-4000-8000-000000000020', {
    pe_profile: {},
  });
  expect(errorText(error!)).toBe('Aucune modification enregistrée');
});

test('groups: an empty one can go, one with children stays, also when they wait to pay', async () => {
  await enter('directrice');
  const school = getSchoolId();
  const [level] = await read(fetchPELevels(school));
  const group = await read(
    createGroup({ school_id: school, level_id: level!.id, name: 'Essai', capacity: 8 }),
  );
  // Reads the groups afresh each time; 'gone' stands for a group that is no longer listed.
  const shown = async () =>
    (await read(fetchGroups(school))).find(({ id }) => id === group.id) ?? 'gone';
  expect(await shown()).toMatchObject({ student_count: 0, is_empty: true });

  const waiting = (await read(fetchStudents(school))).find(
    ({ status }) => status === 'paiement_requis',
  )!;
  await read(updateStudent(waiting.id, { class_id: group.id }));
  // The two fields differ on purpose: a child with 'paiement_requis' is not counted, so
  // student_count stays 0, but still occupies the group, so is_empty is false and deletion is
  // refused.
  expect(await shown()).toMatchObject({ student_count: 0, is_empty: false });
  const { error } = await deleteGroup(group.id);
  expect(errorText(error!)).toBe('Impossible de supprimer un groupe avec des élèves actifs');

  // The child returns to the former class first, because the group cannot be deleted while
  // occupied.
  await read(updateStudent(waiting.id, { class_id: waiting.class_id }));
  await read(deleteGroup(group.id));
  expect(await shown()).toBe('gone');
});

test('a group of last year stands behind the others and shows its year', async () => {
  await enter('directrice');
  const school = getSchoolId();
  const last = (await read(fetchSchoolYears(school))).find(({ status }) => status === 'closed')!;
  const name = (await read(fetchGroups(school)))[0]!.name;
  // Takes the name of a current group, so that only the year can tell the two apart.
  const group = await read(
    insertOnce('classes', {
      school_id: school,
      school_year_id: last.id,
      level_id: (await read(fetchPELevels(school)))[0]!.id,
      name,
    }),
  );
  const groups = await read(fetchGroups(school));
  // The current group keeps its bare name, while the one from the closed year gets the year's name
  // after a space.
  expect([groups[0]!, groups.at(-1)!].map(groupNameOf)).toEqual([name, `${name} ${last.name}`]);
  expect((await read(fetchAccessibleClasses(school, getUserId()))).at(-1)!.id).toBe(group.id);
  // A group left behind would raise the count of six that the first test expects.
  await read(deleteGroup(group.id));
});

test('parents are not sent to a teacher whose account is closed', async () => {
  await enter('directrice');
  // With exactly one teacher, the expected count can only be 0 or 1.
  const group = (await read(fetchGroups(getSchoolId()))).find(
    ({ teachers }) => teachers.length === 1,
  )!;
  const teacher = group.teachers[0]!.id;
  // Entries keep the order in which they are written, so 'actif' comes last and leaves the account
  // open again.
  for (const [status, count] of Object.entries({ archive: 0, bloque: 0, inactif: 0, actif: 1 })) {
    await read(toggleStaffStatus(teacher, status));
    expect(await read(fetchTeachersOfClass(group.id))).toHaveLength(count);
  }
});

test('a specialty joins and leaves the list as it is stored, which begins with the usual three', async () => {
  await enter('directrice');
  const school = getSchoolId();
  // Needs a school whose list has not been changed yet: the first addition stores the usual three
  // along with the new one, trimmed of its spaces.
  expect(await read(addStaffSpecialty(school, ' Éveil '))).toEqual([
    'Arabe',
    'Français',
    'Anglais',
    'Éveil',
  ]);
  await read(removeStaffSpecialty('Arabe'));
  // Adding a stored name again creates no duplicate, and the removed 'Arabe' does not return with
  // the defaults.
  expect(await read(addStaffSpecialty(school, 'Éveil'))).toEqual(['Français', 'Anglais', 'Éveil']);
  expect(await fetchStaffSpecialties(school)).toEqual(['Français', 'Anglais', 'Éveil']);
});

test('a blocked member is out at once and comes back', async () => {
  await enter('directrice');
  const member = (await read(fetchStaff(getSchoolId()))).find(
    ({ email }) => email === 'comptable@ecole.test',
  )!;
  await read(toggleStaffStatus(member.id, 'bloque'));
  await expect(enter('comptable')).rejects.toThrow();
  // The next change needs the direction's rights, whatever the refused attempt left of the
  // session.
  await enter('directrice');
  await read(toggleStaffStatus(member.id, 'actif'));
  await enter('comptable');
  expect(getUserId()).toBe(member.id);
});
