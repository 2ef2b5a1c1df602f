/*
 * Runs the nap screen and the day's journal through the app's own sign-in and data functions, with
 * only the router mocked. The tests write records for today and delete them at the end, and they
 * count on the accounts and children they name. Who is signed in matters at each step, because
 * reads and writes go out as that user.
 */
import { act, configure, fireEvent, render, screen } from '@testing-library/react-native';

import { checkOutStudent } from '@/data/attendance';
import { localDay } from '@/data/day';
import {
  createDailyRecord,
  deleteJournalRecord,
  endNap,
  fetchNapStatus,
  startNap,
} from '@/data/journal';
import { getSchoolId, getUserId, signIn } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { fetchMyChildren, fetchMyDay } from './journalDay';
import { SiesteScreen } from './SiesteScreen';

// There is no navigator to give focus, so the focus effect becomes a plain effect. Jest lifts this
// call above the imports, hence React is fetched inside the factory.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useLocalSearchParams: () => ({}),
  useRouter: () => ({}),
}));
// The library waits one second by default, which round trips to a backend can exceed.
configure({ asyncUtilTimeout: 10_000 });

const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');
const today = localDay();

test('"all" goes past who is away and what a colleague was faster with', async () => {
  await enter('enseignante');
  const naps = async () => (await fetchNapStatus(getSchoolId(), today)).data!;
  await render(
    <>
      <SiesteScreen />
      <Toasts />
    </>,
  );
  // Haroun is absent.
  await screen.findByText('Éveillés (6)');
  screen.getByText('Haroun Belhaj');
  // Done after the screen has counted six awake: Kenza is already asleep and Rim has gone home
  // when the button is pressed.
  const departure = await act(async () => {
    const { data } = await fetchMyChildren();
    const idOf = (name: string) => data!.find(({ first_name }) => first_name === name)!.id;
    await startNap(getSchoolId(), idOf('Kenza'), today, '00:00', getUserId());
    return checkOutStudent(getSchoolId(), idOf('Rim'), today, getUserId(), 'maman');
  });

  // Of the six, Rim is passed over and Kenza is refused as already asleep, which leaves four
  // written and one failed. Kenza's own nap makes it five asleep.
  await act(async () => fireEvent.press(screen.getByText('Tout coucher')));
  await screen.findByText('4 enregistré(s), 1 en échec.\nSieste déjà en cours');
  await screen.findByText('En train de dormir (5)');
  const open = await naps();
  expect(open.filter(({ nap_end }) => !nap_end)).toHaveLength(5);

  // One of the five naps is ended first, so waking all writes four and is refused one.
  await act(async () => {
    await endNap(open[0]!.id, '00:30', 'pleurs');
  });
  await fireEvent.press(screen.getByText('Tout réveiller'));
  await screen.findByText('4 enregistré(s), 1 en échec.\nAucune modification enregistrée');
  await screen.findByText('Siestes terminées (5)');
  // The earlier end and its quality must survive: the bulk action may not overwrite them.
  expect((await naps())[0]).toMatchObject({ nap_end: '00:30', nap_quality: 'pleurs' });
  for (const { id } of [...open, departure.data!]) await deleteJournalRecord(id);
});

test('parents find the day of their own children and nothing that is for staff', async () => {
  await enter('parent');
  const own = (await fetchMyChildren()).data!.map(({ id }) => id);
  await enter('directrice');
  const note = await createDailyRecord({
    school_id: getSchoolId(),
    student_id: own[0]!,
    recorded_by: getUserId(),
    record_type: 'observation',
    date: today,
    is_staff_only: true,
  });
  // The limit is set high so that the day fits on one page and both views can be compared whole.
  const ofStaff = (await fetchMyDay(today, 1000)).data!;
  await enter('parent');
  const ofParent = (await fetchMyDay(today, 1000)).data!;
  // Only now is the note removed, once both views are read, yet before the checks, so that a
  // failing check leaves no note behind.
  await enter('directrice');
  await deleteJournalRecord(note.data!.id);

  // What the parent should see is derived from the staff's view: own children, without staff-only
  // rows.
  const meant = ofStaff.filter((row) => own.includes(row.student_id) && !row.is_staff_only);
  expect(ofStaff.map(({ id }) => id)).toContain(note.data!.id);
  // Without this, two empty lists would pass as equal.
  expect(meant.length).toBeGreaterThan(0);
  expect(ofParent.map(({ id }) => id).sort()).toEqual(meant.map(({ id }) => id).sort());
});
