/*
 * Renders the list of children with two classes and mocked data, and checks three things in turn:
 * the first class is open by default, picking another replaces its rows, and the search narrows
 * the open class.
 */
import { render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';
import { fetchAccessibleClasses } from '@/data/classes';
import { ok } from '@/data/result';
import { countStudents, fetchStudentsByClass } from '@/data/students';
import { useAuth } from '@/session/useAuth';

import { ProfilsScreen } from './ProfilsScreen';

// There is no navigator in this test, so the focus effect runs as an ordinary effect. The empty
// router is enough because no row is pressed.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useRouter: () => ({}),
}));
jest.mock('@/data/classes');
jest.mock('@/data/students');

/**
 * The id doubles as the name, so a class can be pressed by the text of its pill.
 */
const classOf = (id: string) => ({ id, name: id, level: { name: 'PS' } });
const child = (first_name: string, class_id: string) => ({
  id: first_name,
  first_name,
  last_name: 'Alami',
  class_id,
  class: classOf(class_id),
});

test('one class at a time, searched by first and last name', async () => {
  useAuth.setState({ profile: { id: 'u', school_id: 's' } as never });
  jest.mocked(fetchAccessibleClasses).mockResolvedValue(ok(['Ants', 'Bees'].map(classOf)) as never);
  jest.mocked(countStudents).mockResolvedValue(ok(3));
  const children = [child('Adam', 'Ants'), child('Lina', 'Bees'), child('Sami', 'Bees')];
  // Answers by class id, so asking for the wrong class would show up as wrong rows.
  jest
    .mocked(fetchStudentsByClass)
    .mockImplementation(
      async (_school, group) => ok(children.filter(({ class_id }) => class_id === group)) as never,
    );
  const user = userEvent.setup();
  await render(<ProfilsScreen />);
  await screen.findByText('Adam Alami');
  expect(screen.queryByText('Lina Alami')).toBeNull();

  await user.press(screen.getByText('Bees'));
  await screen.findByText('2 enfants');
  const field = screen.getByLabelText('Rechercher un enfant');
  // Trimmed and lowercased this is "na al", which spans first and last name: it occurs in "lina
  // alami" but not in "sami alami".
  await user.type(field, ' NA al ');
  screen.getByText('1 enfant');
  screen.getByText('Lina Alami');
  // Adds to the text already there, giving "na al x", which matches nobody.
  await user.type(field, 'x');
  screen.getByText('Aucun résultat');
});
