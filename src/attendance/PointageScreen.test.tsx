/*
 * Drives the attendance screen through its accessible names, inside an in-memory router, with the
 * data functions replaced by spies. `open` has to come first: it signs a profile in, installs the
 * default answers and renders, and it hands back the two spies that tests answer anew. An answer
 * replaced after `open` shows up with the next read, so several tests switch to the class Ants to
 * force one. What the screen shows is then compared with what was sent.
 */
import { act, userEvent } from '@testing-library/react-native';
import { Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { AppState } from 'react-native';

import * as attendance from '@/data/attendance';
import * as classes from '@/data/classes';
import * as day from '@/data/day';
import * as pickups from '@/data/pickups';
import { failed, ok, type Result } from '@/data/result';
import * as students from '@/data/students';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { PointageScreen } from './PointageScreen';

/**
 * The id is the first name, so 'Lina' in a list of absent ids or in an entry points at the child
 * shown as "Lina Alami".
 */
const child = (name: string) => ({ id: name, first_name: name, last_name: 'Alami' });

/** A data function that answers this, as far as the screen reads it. */
const answers = (module: object, name: string, data: unknown) =>
  jest
    .spyOn(module as Record<string, () => Promise<Result<unknown>>>, name)
    .mockResolvedValue(ok(data));

/**
 * The profile and the spies must be in place before rendering, because mounting already starts the
 * reads.
 */
async function open() {
  useAuth.setState({ profile: { id: 'me', school_id: 'school', role_name: '' } as never });
  answers(classes, 'fetchAccessibleClasses', [
    { id: 'bees', name: 'Bees', level: { name: 'PS' } },
    { id: 'ants', name: 'Ants', level: { name: 'PS' } },
  ]);
  answers(attendance, 'fetchTodayAbsenceIds', []);
  // This function resolves to a bare array, not to a `Result`, so `answers` would give it the
  // wrong shape.
  jest.spyOn(pickups, 'getActiveAuthorizationsForSchool').mockResolvedValue([]);
  const reads = {
    children: answers(students, 'fetchStudentsByClass', [child('Lina'), child('Adam')]),
    day: answers(attendance, 'fetchPEAttendance', []),
  };
  await renderRouter({
    _layout: () => (
      <>
        <Stack />
        <Toasts />
      </>
    ),
    index: PointageScreen,
  });
  return reads;
}

const press = (name: string | RegExp) => userEvent.press(screen.getByRole('button', { name }));

afterEach(() => jest.restoreAllMocks());

test('an arrival shows at once, is sent once and is taken back when it is refused', async () => {
  const reads = await open();
  // Keeping the resolver leaves the write pending, so the screen can be examined before any answer
  // has come.
  let answer!: (result: Result<never>) => void;
  const write = jest
    .spyOn(attendance, 'checkInStudent')
    .mockReturnValue(new Promise((resolve) => (answer = resolve)));

  await press('Pointer Lina Alami');
  const confirm = screen.getByRole('button', { name: "Confirmer l'arrivée" });
  // Both clicks go to the same held element within one `act`, so the second arrives before a new
  // render could have taken the button away.
  await act(async () => {
    confirm.props.onClick({});
    confirm.props.onClick({});
  });
  screen.getByRole('button', { name: 'Départ de Lina ?' });
  expect(write).toHaveBeenCalledTimes(1);

  // The refusal brings the former button back and reads the day again: once on opening and once
  // now makes two.
  await act(async () => answer(failed('Refusé')));
  screen.getByRole('button', { name: 'Pointer Lina Alami' });
  screen.getByText('Lina Alami\nRefusé');
  expect(reads.day).toHaveBeenCalledTimes(2);
});

test('a child who has changed group leaves the open list of the former one', async () => {
  const reads = await open();
  // Set after opening, so Lina is listed at first and missing from the read that follows her
  // arrival.
  reads.children.mockResolvedValue(ok([child('Adam')]));
  answers(attendance, 'checkInStudent', {});
  await press('Pointer Lina Alami');
  await press("Confirmer l'arrivée");
  screen.getByRole('button', { name: 'Pointer Adam Alami' });
  expect(screen.queryByText('Lina Alami')).toBeNull();
});

test('whoever a colleague has just marked absent counts as absent, also on arrival', async () => {
  await open();
  answers(attendance, 'checkInStudent', {});
  // Spying again on a spied function returns the same spy with a new answer, so this replaces the
  // empty list from `open`.
  answers(attendance, 'fetchTodayAbsenceIds', ['Lina']);
  await press('Pointer Lina Alami');
  await press("Confirmer l'arrivée");
  screen.getByText("Arrivée enregistrée, mais Lina Alami compte comme absent(e) aujourd'hui.");
  screen.getByText('Erreur');
});

test('who has left already is not collected again, and one reads when and by whom', async () => {
  const { day } = await open();
  const entry = { student_id: 'Lina', check_in: '08:00', check_out: null, observation: null };
  const left = { ...entry, check_out: '12:30:00', observation: 'papa' };
  // The switch to Ants gets the first answer, with Lina still there; the read after the refused
  // departure gets the second, with 12:30:00 and "papa", which the message shows as "12:30 ·
  // Papa".
  day.mockResolvedValueOnce(ok([entry])).mockResolvedValue(ok([left]));
  jest.spyOn(pickups, 'handOverToParent').mockRejectedValue(new Error('ALREADY_LEFT: parti'));
  await press(/Changer/);
  await press(/Ants/);
  await press('Départ de Lina ?');
  await press('Confirmer le départ');
  screen.getByText('Lina Alami\nEnfant déjà parti · 12:30 · Papa');
  expect(screen.queryByRole('button', { name: 'Départ de Lina ?' })).toBeNull();
});

test('of two children with one first name the question tells the whole name', async () => {
  const reads = await open();
  // The twin needs an id of its own, since `child` would give both the id 'Adam'.
  const twin = { ...child('Adam'), id: 'other', last_name: 'Tazi' };
  reads.children.mockResolvedValue(ok([child('Adam'), twin, child('Lina')]));
  reads.day.mockResolvedValue(
    ok(['Adam', 'other', 'Lina'].map((student_id) => ({ student_id, check_in: '08:00' }))),
  );
  await press(/Changer/);
  await press(/Ants/);
  screen.getByRole('button', { name: 'Départ de Lina ?' });
  await press('Départ de Adam Tazi ?');
  screen.getByRole('header', { name: 'Départ de Adam Tazi ?' });
});

test('a question that was left open overnight is gone in the morning', async () => {
  // Both spies precede `open`: listeners are registered while mounting, and the screen hands
  // `localDay` itself to `useNow`.
  const woken = jest.spyOn(AppState, 'addEventListener');
  const today = jest.spyOn(day, 'localDay');
  const reads = await open();
  reads.day.mockResolvedValue(ok([{ student_id: 'Lina', check_in: '08:00' }]));
  await press(/Changer/);
  await press(/Ants/);
  await press('Départ de Lina ?');
  await press('Papa');
  today.mockReturnValue('2999-01-01');
  // Calling the recorded listeners by hand plays the return to the foreground, when the changed
  // day is noticed.
  await act(async () => woken.mock.calls.forEach(([, changed]) => changed('active')));
  expect(screen.queryByRole('button', { name: 'Confirmer le départ' })).toBeNull();

  // Nor does it come back with its answers.
  await press('Départ de Lina ?');
  // "Papa" was chosen the evening before; "Maman" being selected shows that the question starts
  // afresh.
  expect(screen.getByRole('button', { name: 'Maman' })).toBeSelected();
});

test('a class that cannot be read is an error, not an empty one', async () => {
  const reads = await open();
  reads.day.mockResolvedValue(failed('Failed to fetch'));
  await press(/Changer/);
  await press(/Ants/);
  screen.getByText('Hors connexion');
  // With no counters on screen, a failed read cannot be taken for a class where nobody is
  // expected.
  expect(screen.queryByText('Attendus')).toBeNull();

  reads.day.mockResolvedValue(ok([]));
  await press('Réessayer');
  screen.getByText('Lina Alami');
});
