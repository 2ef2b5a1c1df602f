/*
 * Renders the whole staff home with its data modules mocked and the clock held still, and checks
 * the French texts that come out. Before each test every request gets a good answer; a test then
 * overrides only what it is about. Time moves only through wakeAt, which sets the clock and
 * reports the app as active.
 */
import { act, render, screen, userEvent } from '@testing-library/react-native';
import { AppState } from 'react-native';

import '@/i18n';
import { fetchDayHead, fetchDayPage } from '@/data/journal';
import { fetchMomentSettings } from '@/data/moments';
import { countUnreadNotifications } from '@/data/notifications';
import { failed, ok } from '@/data/result';
import * as clock from '@/data/staffClock';
import { useAuth } from '@/session/useAuth';

import { StaffHome } from './StaffHome';

// There is no navigator here, so a focus effect runs as a plain effect. React is required inside
// the factory because jest lifts the mock above the imports.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useRouter: () => ({}),
}));
jest.mock('@/data/journal');
jest.mock('@/data/moments');
jest.mock('@/data/notifications');
jest.mock('@/data/staffClock');
// Both helpers give components that draw nothing, so what would be loaded lazily stays out of
// these tests.
jest.mock('@/ui/lazyLayer', () => ({ lazyLayer: () => () => null, lazyPart: () => () => null }));

const head = jest.mocked(fetchDayHead);
const moments = jest.mocked(fetchMomentSettings);
const records = jest.mocked(fetchDayPage);

/**
 * The id joins type and name, so that Adam's two entries have different keys in the list.
 */
const entry = (record_type: string, name: string) =>
  ({
    id: `${record_type} ${name}`,
    record_type,
    student_id: name,
    time: '08:10:00',
    student: { first_name: name, last_name: 'B' },
  }) as never;

/** The phone is taken up again. */
const wakeAt = (moment: Date) =>
  act(async () => {
    // The clock is set before the listeners are called, so they already read the new time.
    jest.setSystemTime(moment);
    for (const [, changed] of jest.mocked(AppState.addEventListener).mock.calls) changed('active');
  });

beforeEach(() => {
  jest.useFakeTimers({ now: new Date(2027, 0, 4, 11, 59) });
  useAuth.setState({ profile: { id: 'u', school_id: 's', first_name: 'Salma' } as never });
  jest.mocked(countUnreadNotifications).mockResolvedValue(ok(100));
  jest.mocked(clock.fetchMyStaffToday).mockResolvedValue(ok({ arrivee: null, depart: null }));
  jest.mocked(clock.fetchGeoPointageConfig).mockResolvedValue(ok({ enabled: false } as never));
  moments.mockResolvedValue(ok({ enabled: true }) as never);
  // The head counts 24 meals and 1 arrival, while the page below brings only two rows. A total
  // taken from the rows would be 2 and not 25.
  head.mockResolvedValue(ok({ children: 2, entries: { meal: 24, checkin: 1 } }));
  records.mockResolvedValue(ok([entry('meal', 'Adam'), entry('checkin', 'Adam')]));
});
afterEach(() => jest.useRealTimers());

// One arrival among two children gives 1/2, the meals 24/2, and 100 unread notifications are cut
// to 99+.
test('the day is counted whole, also beyond the entries that are loaded', async () => {
  await render(<StaffHome />);
  screen.getByText('1/2');
  screen.getByText('24/2');
  screen.getByText("Aujourd'hui · 25 entrées");
  screen.getByText('Arrivée · Adam B');
  screen.getByText('99+');
});

test('the page follows the clock, and a new day begins empty', async () => {
  await render(<StaffHome />);
  screen.getByText('LUNDI 4 JANVIER');
  screen.getByText('Bonjour, Salma');
  await wakeAt(new Date(2027, 0, 4, 12, 0));
  screen.getByText('Bon après-midi, Salma');

  // Must come before the phone wakes, as the new day's request goes out then.
  records.mockResolvedValue(ok([]));
  await wakeAt(new Date(2027, 0, 5, 0, 0));
  screen.getByText('MARDI 5 JANVIER');
  expect(records).toHaveBeenLastCalledWith('s', '2027-01-05', expect.anything());
  screen.getByText('Aucune donnée');
});

test('without the children or their entries the day is an error, and one retry mends it all', async () => {
  head.mockResolvedValueOnce(failed('Failed to fetch'));
  // Clearing forgets the earlier calls but keeps the good answer, so the count of 2 further down
  // is the failed request and its retry.
  moments.mockClear().mockResolvedValueOnce(failed('Failed to fetch') as never);
  jest.mocked(clock.fetchMyStaffToday).mockResolvedValueOnce(failed('Failed to fetch'));
  await render(<StaffHome />);
  screen.getByText('Bonjour, Salma');
  screen.getByText('Hors connexion');
  expect(screen.queryByText('Aucune donnée')).toBeNull();
  await userEvent.press(screen.getByText('Réessayer'));
  screen.getByText('Pointer mon arrivée');
  screen.getByText('Moment');
  expect(moments).toHaveBeenCalledTimes(2);
  expect(screen.queryByText('Hors connexion')).toBeNull();
});
