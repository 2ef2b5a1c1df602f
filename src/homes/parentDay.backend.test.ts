/*
 * Runs fetchParentDay against a real backend, signing in as several families and as the directrice
 * in turn. The tests share one session and one set of stored rows, so the account signed in last
 * decides what the next call may read or write. The withdrawal in the last test is not undone
 * here, so it should stay after the tests that read the same family.
 */
import { localDay } from '@/data/day';
import { withdrawStudent } from '@/data/enrolment';
import { createDailyRecord, deleteJournalRecord } from '@/data/journal';
import { getSchoolId, getUserId, signIn, useAuth } from '@/session/useAuth';

import { fetchParentDay } from './parentDay';

const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');
const today = localDay();

/**
 * Signs in first because the family id is read from the current session's profile. The session
 * stays with this account afterwards, so a write by staff needs its own enter.
 */
async function dayOf(who: string) {
  await enter(who);
  const { data } = await fetchParentDay(useAuth.getState().profile!.family_id, today);
  return data!;
}

test('a parent finds the day of the own children, without what is for staff alone', async () => {
  const { children, ...before } = await dayOf('parent');
  expect(children.map(({ first_name }) => first_name)).toEqual(['Adam', 'Lina']);
  const own = children.map(({ id }) => id);
  expect(before.records.length).toBeGreaterThan(0);
  // Each entry must belong to one of the own children, though a child may have no entry at all.
  expect(own).toEqual(expect.arrayContaining(before.records.map(({ student_id }) => student_id)));
  expect(before.attendance.map(({ check_in }) => check_in)).toEqual([
    expect.any(String),
    expect.any(String),
  ]);

  await enter('directrice');
  // The staff-only note concerns the parent's own child, so belonging to the family is not enough
  // to hide it.
  const note = await createDailyRecord({
    school_id: getSchoolId(),
    student_id: own[0]!,
    recorded_by: getUserId(),
    record_type: 'observation',
    date: today,
    is_staff_only: true,
  });
  const { records } = await dayOf('parent');
  await enter('directrice');
  // Deleted before the expectation, so a failure there does not leave the note behind for other
  // tests.
  await deleteJournalRecord(note.data!.id);
  expect(records).toHaveLength(before.records.length);
});

test('what one family has brought for a whole class is still asked of the others', async () => {
  // One family's acknowledged cap must not settle the request of another, which stays pending;
  // famille14 sees no such request.
  const asked = async (who: string) =>
    (await dayOf(who)).supplies
      .filter(({ item_label_snapshot }) => item_label_snapshot === 'Casquette')
      .map(({ status }) => status);
  expect(await asked('parent')).toEqual(['pending']);
  expect(await asked('famille14')).toEqual([]);
  expect(await asked('famille15')).toEqual(['acknowledged']);
});

// A null means that the whole day fails: entries and absences are required, invoices are not.
test.each([
  ['pe_daily_records', null],
  ['student_absences', null],
  ['invoices', ['Adam', 'Lina']],
])('without the answer of %s the day shows %j', async (table, names) => {
  await enter('parent');
  const shown = (await fetchParentDay(useAuth.getState().profile!.family_id, today)).data!;
  const { fetch } = globalThis;
  // Only requests to the one table are rejected, the rest reach the backend. The real fetch is put
  // back before the expectations, so a failed one does not leave the stub in place.
  globalThis.fetch = (address, options) =>
    String(address).includes(`/rest/v1/${table}?`)
      ? Promise.reject(new TypeError('Failed to fetch'))
      : fetch(address, options);
  const day = await fetchParentDay(useAuth.getState().profile!.family_id, today, () => shown);
  globalThis.fetch = fetch;
  expect(day.data?.children.map(({ first_name }) => first_name) ?? null).toEqual(names);
  if (day.error !== null) expect(day.error).toContain('Failed to fetch');
  if (day.data) expect(day.data.billing).toEqual(shown.billing);
});

test('what a child did before it left is not told of its sister', async () => {
  const { records, children } = await dayOf('famille14');
  const [gone, sister] = children.map(({ id }) => id);
  // Makes sure the child about to leave has entries today; otherwise the comparison at the end
  // would prove nothing.
  expect(records.map(({ student_id }) => student_id)).toContain(gone);
  await enter('directrice');
  const { error } = await withdrawStudent({
    studentId: gone!,
    schoolId: getSchoolId(),
    reason: 'autre',
    effectiveDate: today,
    withdrawnBy: getUserId(),
  });
  expect(error).toBeNull();
  const after = await dayOf('famille14');
  expect(after.records).toEqual(records.filter(({ student_id }) => student_id === sister));
});
