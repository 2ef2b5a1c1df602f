/*
 * Checks two cases in which an answer comes late or gets lost: a copy that is confirmed after the
 * person has moved to another week, and a withdrawal that is pressed twice. The screen runs for
 * real, while the menu, the copy and the publishing are mocked.
 */
import { act, render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';
import { publishMenuWeek } from '@/data/canteen';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { CantineMenuScreen } from './CantineMenuScreen';
import { fetchWeekMenu } from './menu';
import { copyWeek } from './saveWeek';

// There is no navigator in the test, so a focus effect runs as a plain effect, on mount and
// whenever it changes.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useRouter: () => ({}),
  useNavigation: () => ({}),
}));
jest.mock('@/data/canteen', () => ({
  fetchWaitingMeals: async () => ({ data: [], error: null }),
  publishMenuWeek: jest.fn(),
}));
jest.mock('./menu', () => ({ ...jest.requireActual('./menu'), fetchWeekMenu: jest.fn() }));
jest.mock('./saveWeek');
// The clock starts on a Tuesday, so the week in sight begins on 2027-01-04. It moves on with real
// time, so that waiting for elements does not hang.
jest.useFakeTimers({ now: new Date('2027-01-05T10:00'), advanceTimers: true });

beforeEach(() => useAuth.setState({ profile: { id: 'u', school_id: 's' } as never }));

test('a menu is copied from the week in which that was asked for, whatever is in sight by the answer', async () => {
  jest
    .mocked(fetchWeekMenu)
    .mockImplementation(async (_, monday) =>
      ok({ mode: 'tableau', rows: [{ date: monday, main_course: `Plat ${monday}` }] } as never),
    );
  const user = userEvent.setup();
  await render(<CantineMenuScreen />);
  let answer!: (value: never) => void;
  // The test keeps resolve in its own hands, to answer after the week in sight has changed.
  jest.mocked(copyWeek).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)) as never);
  await user.press(await screen.findByText('Copier'));
  await user.press(screen.getByRole('button', { name: /Semaine 3/ }));
  await screen.findByText('Plat 2027-01-11');
  // false means that nothing was copied because the target week needs a confirmation.
  await act(async () => answer(ok(false) as never));
  await screen.findByText(/Le remplacer/);
  jest.mocked(copyWeek).mockResolvedValueOnce(ok(true));
  await user.press(screen.getAllByText('Copier').at(-1)!);
  // The target starts on the 11th and the dishes are those of the 4th, although the week of the
  // 11th is in sight.
  const [, dates, days, over] = jest.mocked(copyWeek).mock.lastCall!;
  expect([dates[0]!.getDate(), days[0]!.main_course, over]).toEqual([11, 'Plat 2027-01-04', true]);
});

test('a menu taken back without an answer is not published by the second press', async () => {
  let stored = true;
  jest
    .mocked(fetchWeekMenu)
    .mockImplementation(async (_, date) =>
      ok({ mode: 'tableau', rows: [{ date, main_course: 'Riz', is_published: stored }] } as never),
    );
  // The change is stored before the failure is returned, as when an answer gets lost on its way.
  jest.mocked(publishMenuWeek).mockImplementation(async (_school, _from, _to, published) => {
    stored = published!;
    return failed('Failed to fetch');
  });
  const user = userEvent.setup();
  await render(<CantineMenuScreen />);
  await user.press(await screen.findByText('Dépublier'));
  const confirm = async () => user.press(screen.getAllByRole('button').at(-1)!);
  await confirm();
  await screen.findByText('Brouillon');
  await confirm();
  // Both presses send false. Had the second gone by the reloaded state, it would have sent true
  // and published the menu again.
  expect(jest.mocked(publishMenuWeek).mock.calls.map((call) => call[3])).toEqual([false, false]);
});
