/*
 * Checks how children are picked class by class: which answers are shown, what happens to the
 * choice when another class is opened, and which presses are refused. Classes and children come
 * from replaced data functions, which each test can slow down or let fail. A small form around the
 * list holds the choice and reports it at each drawing, so the last report is the present choice.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import type { GestureResponderEvent } from 'react-native';

import '@/i18n';
import { fetchWhoIsThere } from '@/data/attendance';
import { fetchAccessibleClasses } from '@/data/classes';
import { failed, ok } from '@/data/result';
import { fetchStudentsByClass } from '@/data/students';
import { useAuth } from '@/session/useAuth';

import { ClassChildList } from './ClassChildList';
import { notePress, rootPresses } from './PressShield';

jest.mock('expo-router', () => ({
  // Stands in for the focus of a screen: the effect runs at mounting and again whenever the
  // function passed is a new one.
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));
jest.mock('@/data/attendance', () => ({
  ...jest.requireActual('@/data/attendance'),
  fetchWhoIsThere: jest.fn(),
}));
jest.mock('@/data/classes');
jest.mock('@/data/students');
// Waiting for a text moves these timers on, so the delays below take no real time.
jest.useFakeTimers();

const classes = jest.mocked(fetchAccessibleClasses);
const students = jest.mocked(fetchStudentsByClass);

/**
 * The name is also the id, so expected choices can be read as names.
 */
const child = (name: string) => ({ id: name, first_name: name, last_name: 'B', photo_url: null });
const answer = (...names: string[]) =>
  ok(names.map(child)) as Awaited<ReturnType<typeof fetchStudentsByClass>>;

/**
 * Class c is empty on purpose, for the test of the message shown then.
 */
const CHILDREN: Record<string, string[]> = { a: ['Adam', 'Inès'], b: ['Lina'], c: [] };

// Sets the answers anew, because some tests replace them with slow ones.
beforeEach(() => {
  useAuth.setState({ profile: { id: 'u', school_id: 's' } as never });
  // Gives two classes in the level PS and one in GS.
  const row = (id: string, name: string, level: string) => ({
    ...{ id, name, level_id: level, school_id: 's' },
    level: { name: level, profile: 'PE' },
  });
  classes.mockResolvedValue(
    ok([row('a', 'Papillons', 'PS'), row('b', 'Lutins', 'PS'), row('c', 'Étoiles', 'GS')]),
  );
  students.mockImplementation(async (_school, id) => answer(...CHILDREN[id]!));
});

const chosen = jest.fn();

function Form(props: Partial<Parameters<typeof ClassChildList>[0]>) {
  const [selected, setSelected] = useState<string[]>([]);
  chosen(selected);
  return <ClassChildList multi {...props} selected={selected} onChange={setSelected} />;
}

/**
 * Waits until the text is there, so a press also waits for the load before it.
 */
const press = async (name: string | RegExp) => fireEvent.press(await screen.findByText(name));

test('the children of the class opened last show, whichever answer comes last', async () => {
  const pending: Record<string, () => void> = {};
  students.mockImplementation(
    (_school, id) =>
      new Promise((resolve) => {
        // The answer is held back until the test calls for it by class.
        pending[id] = () => resolve(answer(...CHILDREN[id]!));
      }),
  );
  const loaded = jest.fn();
  await render(<Form keepAcrossClasses onStudentsLoaded={loaded} />);
  await press('Lutins');
  await waitFor(() => expect(pending).toHaveProperty('b'));
  pending.b!();
  await screen.findByText('Lina B');
  // The first class, opened without a press, answers after the one opened later. Its children must
  // neither show nor be reported as loaded.
  pending.a!();
  await press('Lina B');
  expect(screen.queryByText('Adam B')).toBeNull();
  expect(loaded.mock.calls.map(([rows]) => rows[0].id)).toEqual(['Lina']);
});

const opening = { pageX: 200, pageY: 500 };
const elsewhere = { pageX: 0, pageY: 0 };

// Both cases open the list with a press at the same spot and end by trying that spot again. They
// differ in where the last press before the children's arrival fell.
test.each([
  ['picks no child after another one there', opening, true],
  ['picks one after a press elsewhere', elsewhere, false],
])(
  'where the list was opened a press %s, however late groups and children come',
  async (title, last, refused) => {
    // Whose groups the phone does not know yet.
    useAuth.setState({ profile: { id: title, school_id: 's' } as never });
    // Fetched before the function is replaced, so the late answer holds the same classes.
    const groups = await fetchAccessibleClasses('s', title);
    // Lets 50 milliseconds pass before the answer, so that classes and children arrive one after
    // the other.
    const later = async <T,>(answer: T) => {
      await new Promise((resolve) => setTimeout(resolve, 50));
      return answer;
    };
    classes.mockImplementation(() => later(groups));
    students.mockImplementation(() => later(answer('Adam')));
    // The press that opened the list, noted before anything is drawn.
    notePress(opening);
    await render(<Form />);
    await screen.findByText('Papillons');
    // Without a child in sight, this one lifts any shield.
    await act(async () => notePress(elsewhere));
    notePress(last);
    await screen.findByText('Adam B');
    const event = { nativeEvent: opening } as GestureResponderEvent;
    // True means that the root takes the touch for itself, and the child under the finger does not
    // get it.
    expect(rootPresses.onStartShouldSetResponderCapture(event)).toBe(refused);
  },
);

test('a choice kept across classes is counted by class and emptied at once', async () => {
  await render(<Form keepAcrossClasses />);
  // Takes Adam and Inès, to whom Lina is added from the other class: three in all, two and one by
  // class.
  await press('Tous (2)');
  await press('Lutins');
  await press('Lina B');
  expect(screen.getByText('3 enfants')).toBeTruthy();
  expect(screen.getByText('Papillons 2 · Lutins 1')).toBeTruthy();
  // Lina is the only one in this class and chosen already, so "all" takes her out again and leaves
  // the other class alone.
  await press('Tous (1)');
  expect(chosen).toHaveBeenLastCalledWith(['Adam', 'Inès']);
  await press('Tout retirer');
  expect(chosen).toHaveBeenLastCalledWith([]);
});

test('otherwise opening a class empties the choice, and the child asked for is chosen in its class', async () => {
  // Lina is in the second class, while the list opens with the first.
  await render(<Form initialStudentId="Lina" />);
  await press('Adam B');
  expect(chosen).toHaveBeenLastCalledWith(['Adam']);
  await press('Lutins');
  await screen.findByText('Lina B');
  // Adam is gone with the change of class, and Lina is chosen without a press.
  expect(chosen).toHaveBeenLastCalledWith(['Lina']);
  // Going away and back shows that the child asked for is chosen once, not at each opening of the
  // class.
  await press('Papillons');
  await press('Lutins');
  await screen.findByText('Lina B');
  expect(chosen).toHaveBeenLastCalledWith([]);
});

test('"all" passes over who is away, each of whom can be chosen alone', async () => {
  // Inès has arrived and left again, so she counts as away and "all" stands for Adam alone.
  jest
    .mocked(fetchWhoIsThere)
    .mockResolvedValue(ok({ arrivedIds: ['Adam', 'Inès'], leftIds: ['Inès'], absentIds: [] }));
  await render(<Form allHere="now" />);
  await press('Inès B');
  await press('Tous (1)');
  // Inès was chosen by hand and stays when "all" adds Adam.
  expect(chosen).toHaveBeenLastCalledWith(['Adam', 'Inès']);
  await press('Inès B');
  // With Inès taken out, Adam is left, and "all" removes him as everyone it stands for is chosen.
  await press('Tous (1)');
  expect(chosen).toHaveBeenLastCalledWith([]);
});

test('a failed load offers to try again, an empty class says so', async () => {
  // Fails once. The second try gets the usual answer again.
  students.mockResolvedValueOnce(failed('Failed to fetch'));
  await render(<Form />);
  await press('Réessayer');
  await screen.findByText('Adam B');
  // Opens the level GS, whose one class has no children.
  await press('GS (1)');
  expect(await screen.findByText('Aucun enfant dans votre groupe')).toBeTruthy();
});
