/*
 * Runs `writeEntries` against a real backend, signed in as different members of staff, and reads
 * the rows back to see what was stored. The tests cover a batch that fails for one child, the same
 * entry sent twice, and the end of a nap that completes a running one. Each test signs in before
 * it builds rows, because the school and the author come from the session.
 */
import { localDay } from '@/data/day';
import { isAlreadySent } from '@/data/errors';
import { fetchDailyRecords, fetchNapStatus, startNap } from '@/data/journal';
import { fetchAccessibleStudents, fetchStudents } from '@/data/students';
import { newId } from '@/device/newId';
import { getSchoolId, getUserId, signIn, signOut } from '@/session/useAuth';

import { columnsOf, NEW_ENTRY } from './entry';
import { writeEntries } from './writeEntries';

const day = localDay();
const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');
/**
 * A function and not a constant, since the ids it reads depend on who is signed in when it is
 * called.
 */
const common = () => ({
  school_id: getSchoolId(),
  recorded_by: getUserId(),
  date: day,
  time: '13:40',
});

afterEach(() => signOut());

test('a meal reaches the children of the group, and names the one it could not reach', async () => {
  await enter('directrice');
  // The head's list is the wider one; it is needed to find a child outside the teacher's group.
  const school = (await fetchStudents(getSchoolId())).data!;
  await signOut();
  await enter('enseignante');
  const group = (await fetchAccessibleStudents(getSchoolId(), getUserId())).data!;
  const stranger = school.find(({ id }) => !group.some((child) => child.id === id))!;

  const meal = { ...common(), ...columnsOf('meal', { ...NEW_ENTRY, text: 'Sans sel' }, '13:40') };
  // The stranger stands between two reachable children, which shows that one refusal does not hold
  // back the others.
  const ids = [group[0]!.id, stranger.id, group[1]!.id];
  const failures = await writeEntries(ids.map((student_id) => ({ ...meal, student_id })));
  expect(failures.map(({ childId }) => childId)).toEqual([stranger.id]);

  const written = (await fetchDailyRecords(getSchoolId(), day)).data!.filter(
    ({ observation }) => observation === 'Sans sel',
  );
  // Rows are written side by side, so their order is not fixed and both lists are sorted.
  expect(written.map(({ student_id }) => student_id).sort()).toEqual([ids[0], ids[2]].sort());
  expect(written[0]).toMatchObject({ meal_detail: 'bien/bien/bien', time: '13:40' });
});

test('an entry sent again is the same one, unless its time was corrected', async () => {
  await enter('enseignante');
  const [child] = (await fetchAccessibleStudents(getSchoolId(), getUserId())).data!;
  // The id is made once and shared by the three sends; a new one each time would create separate
  // entries.
  const whose = { ...common(), id: newId(), student_id: child!.id };
  const send = (time: string) =>
    writeEntries([{ ...whose, ...columnsOf('bottle', NEW_ENTRY, time), time }]);
  // The awaits run one after the other, so the second send meets a row that is already stored.
  expect([await send('09:00'), await send('09:00')]).toEqual([[], []]);
  // Same id but another time: the stored 09:00 differs from 09:30, and that is reported instead of
  // passing as saved.
  const [failure] = await send('09:30');
  expect(isAlreadySent(failure!.error)).toBe(true);
});

test('the end of a nap completes the one that runs and keeps its note', async () => {
  await enter('educatrice');
  const school = getSchoolId();
  const group = (await fetchAccessibleStudents(school, getUserId())).data!;
  const naps = (await fetchNapStatus(school, day)).data!;
  // The naps of PS A belong to another test: the backend is shared.
  const [asleep, awake] = group.filter(
    ({ id, class: { name } }) => name !== 'PS A' && !naps.some((nap) => nap.student_id === id),
  );
  const start = columnsOf('nap', { ...NEW_ENTRY, text: 'Doudou' }, '13:00');
  await writeEntries([{ ...common(), ...start, student_id: asleep!.id }]);
  // The refusal proves that the first nap is stored and open before the test goes on to end it.
  expect((await startNap(school, asleep!.id, day, '13:05', getUserId())).error).toBe(
    'Sieste déjà en cours',
  );

  const end = columnsOf('nap', { ...NEW_ENTRY, nap: 'end', text: 'Réveil doux' }, '13:40');
  // The ids are fixed here because the same rows are sent again below, and a resend is recognised
  // by its id.
  const ended = [asleep!, awake!].map(({ id }) => ({
    ...common(),
    ...end,
    id: newId(),
    student_id: id,
  }));
  expect(await writeEntries(ended)).toEqual([]);
  // Pressed again, because the answer got lost.
  expect(await writeEntries(ended)).toEqual([]);
  // Keeps the ids but moves the end to 13:45, which matches neither the completed nap nor the
  // newly created row.
  const later = ended.map((row) => ({ ...row, time: '13:45', nap_end: '13:45' }));
  expect((await writeEntries(later)).map(({ error }) => isAlreadySent(error))).toEqual([
    true,
    true,
  ]);

  const after = (await fetchNapStatus(school, day)).data!;
  const rowsOf = ({ id }: { id: string }) => after.filter((nap) => nap.student_id === id);
  // One row with the note added once, so the repeated sends neither doubled the nap nor its text.
  expect(rowsOf(asleep!)).toMatchObject([
    { nap_start: '13:00', nap_end: '13:40', observation: 'Doudou · Réveil doux' },
  ]);
  // With no nap to complete, the end is stored as a row of its own, without a start.
  expect(rowsOf(awake!)).toMatchObject([{ nap_start: null, nap_end: '13:40' }]);
});
