import { act, render, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';

import '@/i18n';
import { fetchDailyRecords } from '@/data/journal';
import { countUnreadNotifications } from '@/data/notifications';
import { failed, ok } from '@/data/result';
import * as clock from '@/data/staffClock';
import { fetchAccessibleStudents } from '@/data/students';
import { useAuth } from '@/session/useAuth';

import { StaffHome } from './StaffHome';

jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useRouter: () => ({}),
}));
jest.mock('@/data/journal');
jest.mock('@/data/notifications');
jest.mock('@/data/staffClock');
jest.mock('@/data/students');
jest.mock('@/moments/useMomentsEnabled', () => ({ useMomentsEnabled: () => ({ enabled: false }) }));
jest.mock('@/ui/lazyLayer', () => ({ lazyLayer: () => () => null, lazyPart: () => () => null }));

const records = jest.mocked(fetchDailyRecords);
const children = jest.mocked(fetchAccessibleStudents);

const entry = (record_type: string, name: string) =>
  ({
    id: `${record_type} ${name}`,
    record_type,
    student_id: name,
    time: '08:10:00',
    student: { first_name: name, last_name: 'B' },
  }) as never;
const classOf = (...names: string[]) => ok(names.map((id) => ({ id }))) as never;

/** The phone is taken up again. */
const wakeAt = (moment: Date) =>
  act(async () => {
    jest.setSystemTime(moment);
    for (const [, changed] of jest.mocked(AppState.addEventListener).mock.calls) changed('active');
  });

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(2027, 0, 4, 11, 59) });
  useAuth.setState({ profile: { id: 'u', school_id: 's', first_name: 'Salma' } as never });
  jest.mocked(countUnreadNotifications).mockResolvedValue(ok(100));
  jest.mocked(clock.fetchMyStaffToday).mockResolvedValue(ok({ arrivee: null, depart: null }));
  jest.mocked(clock.fetchGeoPointageConfig).mockResolvedValue(ok({ enabled: false } as never));
  children.mockResolvedValue(classOf('Adam', 'Lina'));
  records.mockResolvedValue(ok([entry('meal', 'Adam'), entry('checkin', 'Adam')]));
});
afterEach(() => jest.useRealTimers());

test('the day counts and lists the own children alone', async () => {
  records.mockResolvedValue(
    ok([entry('checkin', 'Adam'), entry('checkin', 'Zoé'), entry('checkout', 'Zoé')]),
  );
  await render(<StaffHome />);
  screen.getByText('1/2');
  screen.getByText("Aujourd'hui · 1 entrée");
  screen.getByText('Arrivée · Adam B');
  expect(screen.queryByText(/Zoé/)).toBeNull();
  screen.getByText('99+');
});

test('the page follows the clock, and a new day begins empty', async () => {
  await render(<StaffHome />);
  screen.getByText('LUNDI 4 JANVIER');
  screen.getByText('Bonjour, Salma');
  await wakeAt(new Date(2027, 0, 4, 12, 0));
  screen.getByText('Bon après-midi, Salma');

  records.mockResolvedValue(ok([]));
  await wakeAt(new Date(2027, 0, 5, 0, 0));
  screen.getByText('MARDI 5 JANVIER');
  expect(records).toHaveBeenLastCalledWith('s', '2027-01-05');
  screen.getByText('Aucune donnée');
});

test('without the children or their entries the day is an error, never an empty one', async () => {
  children.mockResolvedValue(failed('Failed to fetch'));
  await render(<StaffHome />);
  screen.getByText('Bonjour, Salma');
  screen.getByText('Hors connexion');
  screen.getByText('Réessayer');
  expect(screen.queryByText('Aucune donnée')).toBeNull();
});
