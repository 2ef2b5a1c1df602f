/*
 * Draws the director's home on mocked data and checks which parts survive a failed read. The setup
 * makes the day succeed and the recent activity fail; the second test then makes the day's entries
 * fail too. The screen's own rows and rings are real, so the expected texts show how the figures
 * are formatted.
 */
import { render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';
import { fetchDirectorKPIs } from '@/data/balances';
import { fetchDayHead, fetchDayPage } from '@/data/journal';
import { countUnreadNotifications } from '@/data/notifications';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { DirectorHome } from './DirectorHome';
import { fetchActivity } from './schoolActivity';

jest.mock('expo-router', () => ({
  // Runs the focus effect as a plain effect, as there is no navigator here to give focus.
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useRouter: () => ({ push: jest.fn() }),
}));
jest.mock('@/data/balances');
jest.mock('@/data/journal');
jest.mock('@/data/notifications');
// Parts that load late draw nothing.
jest.mock('@/ui/lazyLayer', () => ({ lazyLayer: () => () => null, lazyPart: () => () => null }));
jest.mock('./schoolActivity');

/**
 * Shown as 13k invoiced and 3k unpaid, both rounded; 10,000 of 12,500 paid makes the 80%.
 */
const figures = { totalStudents: 40, totalInvoiced: 12_500, totalPaid: 10_000, unpaid: 2_500 };
const incident = {
  id: 'i',
  record_type: 'incident',
  time: '10:00',
  observation: 'Genou écorché',
  student: { first_name: 'Adam', last_name: 'B' },
};

beforeEach(() => {
  useAuth.setState({ profile: { id: 'u', school_id: 's', first_name: 'Nadia' } as never });
  jest.mocked(fetchDirectorKPIs).mockResolvedValue(ok(figures as never));
  jest
    .mocked(fetchDayHead)
    .mockResolvedValue(ok({ children: 40, entries: { incident: 1, checkin: 1 } }));
  const arrival = { ...incident, id: 'c', record_type: 'checkin' };
  // Answers both reads of the day: with `types` only the incident, without it the arrival too.
  jest
    .mocked(fetchDayPage)
    .mockImplementation(
      async (_school, _day, { types }) => ok(types ? [incident] : [incident, arrival]) as never,
    );
  jest.mocked(countUnreadNotifications).mockResolvedValue(ok(0));
  // Fails in each test, so the day has to show without the activity.
  jest.mocked(fetchActivity).mockResolvedValue(failed('Failed to fetch'));
});

test("the day's incidents and the money stand there, whatever else fails", async () => {
  await render(<DirectorHome />);
  for (const text of ['Incident — Adam B', '1/40', '13k', '80%', '3k']) screen.getByText(text);
  screen.getByText('Hors connexion');

  // The journal's row writes the incident with a dot, the notice above with a dash, so this text
  // proves that the feed has changed.
  const user = userEvent.setup();
  await user.press(screen.getByText('Journal'));
  screen.getByText('Incident · Adam B');
});

test('a day that cannot be read is no quiet day', async () => {
  // Replaces the answer for both the latest entries and the incidents; the rings must then not
  // show a count.
  jest.mocked(fetchDayPage).mockResolvedValue(failed('Failed to fetch'));
  await render(<DirectorHome />);
  screen.getByText('Réessayer');
  expect(screen.queryByText('1/40')).toBeNull();
});
