/*
 * Drives the clock card through presses and visible text, with the backend and the position mocked
 * and the time held by fake timers. `day` plays the backend's record: the mocked clock-in and
 * cancellation change it and the mocked read returns it, so a reload shows what earlier presses
 * did. Single tests replace a mock to bring in a refusal, a slow answer or a position.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import { failed, ok } from '@/data/result';
import * as backend from '@/data/staffClock';
import * as position from '@/device/position';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { type ClockDay } from './clock';
import { ClockCard, useMyClock } from './ClockCard';

// There is no navigator here, so focus counts as mounting: the effect runs after the first render
// and again only when its identity changes.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));
jest.mock('@/data/staffClock');
jest.mock('@/device/position');

const { clockStaff, cancelMyLastClock, fetchMyStaffToday, fetchGeoPointageConfig } =
  jest.mocked(backend);

/**
 * Built from local parts, so that the card reads 08:00 in whatever time zone the tests run.
 */
const EIGHT = new Date(2027, 0, 4, 8, 0);
let day: ClockDay;

function Home() {
  return (
    <>
      <ClockCard clock={useMyClock()} />
      <Toasts />
    </>
  );
}

const open = async ({ geo = false } = {}) => {
  fetchGeoPointageConfig.mockResolvedValue(
    ok({ enabled: geo, lat: 33.5, lng: -7.6, radius_m: 150 }),
  );
  await render(<Home />);
};
/**
 * The empty act lets the promises started by the press settle, so that the next line of a test
 * sees their result.
 */
const press = async (name: string | RegExp) => {
  await fireEvent.press(screen.getByRole('button', { name }));
  await act(async () => {});
};
const minutesPass = (minutes: number) =>
  act(async () => jest.advanceTimersByTime(minutes * 60_000));

beforeEach(() => {
  jest.useFakeTimers({ now: EIGHT });
  jest.clearAllMocks();
  useAuth.setState({ profile: { id: 'u', school_id: 's' } as never });
  day = { arrivee: null, depart: null };
  // Hands out a copy: a later change of `day` must reach the card through a new read, not through
  // a shared object.
  fetchMyStaffToday.mockImplementation(async () => ok({ ...day }) as never);
  clockStaff.mockImplementation(async (type) => {
    day[type] = { timestamp: new Date().toISOString() };
    return ok({ in_zone: null, distance_m: null });
  });
  cancelMyLastClock.mockImplementation(async () => {
    const type = day.depart ? 'depart' : 'arrivee';
    day[type] = null;
    return ok({ type });
  });
});
afterEach(() => jest.useRealTimers());

test('the card stays when only the settings of the position cannot be read', async () => {
  fetchGeoPointageConfig.mockResolvedValue(failed('Failed to fetch'));
  await render(<Home />);
  await press(/Pointer mon arrivée/);
  await press('Confirmer');
  screen.getByText('Arrivée enregistrée ✓');
});

test('a day: in, out, the way out taken back, until it can no longer be', async () => {
  await open();
  await press(/Pointer mon arrivée/);
  screen.getByText('Pointage à 08:00 ?');
  await press('Confirmer');
  screen.getByText('Arrivée enregistrée ✓');
  screen.getByText('· encore 15 min');

  await minutesPass(5);
  screen.getByText('· encore 10 min');
  await press(/Arrivé à 08:00/);
  await press('Confirmer');
  screen.getByText('Journée terminée');
  screen.getByText(/08:00 → 08:05/);

  await press(/Annuler mon pointage/);
  screen.getByText(/pointage de départ de 08:05/);
  await press('Annuler le pointage');
  screen.getByText('Pointer mon départ');
  // With the departure taken back, the undo is about the arrival of 08:00 again. Five and ten
  // minutes make 08:15, when its 15 minutes are used up.
  await minutesPass(10);
  expect(screen.queryByText('Annuler mon pointage')).toBeNull();
});

test('one clock-in at a time; a refusal leaves what is known', async () => {
  await open();
  let answer = (_: Awaited<ReturnType<typeof clockStaff>>) => {};
  // Keeps the first clock-in open until `answer` is called, so that the second press meets a busy
  // card.
  clockStaff.mockImplementation(() => new Promise((resolve) => (answer = resolve)));
  await press(/Pointer mon arrivée/);
  await press('Confirmer');
  await press(/Pointer mon arrivée/);
  expect(screen.queryByText('Confirmer')).toBeNull();

  // The clock-in is refused while the backend already holds an arrival, so 08:00 can reach the
  // card only through the reload that follows a refusal.
  day.arrivee = { timestamp: EIGHT.toISOString() };
  await act(async () => answer(failed('ALREADY_CLOCKED: Arrivée déjà pointée')));
  screen.getByText('Pointage déjà fait');
  screen.getByText('Arrivé à 08:00');
  expect(clockStaff).toHaveBeenCalledTimes(1);

  // Now the read fails as well, and the card has to keep the arrival it already shows.
  fetchMyStaffToday.mockResolvedValue(failed('Failed to fetch'));
  clockStaff.mockResolvedValue(failed('Failed to fetch'));
  await press(/Arrivé à 08:00/);
  await press('Confirmer');
  screen.getByText('Hors connexion');
  screen.getByText('Arrivé à 08:00');
});

describe('where the school wants the position', () => {
  const coords = { lat: 33.51, lng: -7.6, accuracy: null };
  const { isSwitchedOn, askPermission, currentPosition } = jest.mocked(position);
  beforeEach(() => {
    isSwitchedOn.mockResolvedValue(true);
    askPermission.mockResolvedValue(true);
    currentPosition.mockResolvedValue(coords);
  });

  // The verdict comes from the backend's answer, not from the coordinates. 1234 m is told as 1,2
  // km, between the marks U+2066 and U+2069 that keep it left to right.
  test.each([
    [true, 40, "À l'école"],
    [false, 1234, 'Hors zone · \u20661,2 km\u2069'],
  ])('it goes along, and the verdict is told (in the zone: %s)', async (in_zone, m, verdict) => {
    await open({ geo: true });
    clockStaff.mockResolvedValue(ok({ in_zone, distance_m: m }));
    await press(/Pointer mon arrivée/);
    await press('Confirmer');
    expect(clockStaff).toHaveBeenCalledWith('arrivee', coords, expect.any(String));
    screen.getByText(`Arrivée enregistrée ✓ · ${verdict}`);
  });

  // Each case breaks one step of getting the position. The first confirmation must stop before the
  // backend is called. The second sends `undefined` for the coordinates, and the default mock
  // answers with `in_zone: null`, which is told as not verified.
  test.each([
    ['the services are off', () => isSwitchedOn.mockResolvedValue(false), /^Active la local/],
    ['it is not allowed', () => askPermission.mockResolvedValue(false), /^Autorise l'accès/],
    ['there is none', () => currentPosition.mockRejectedValue(new Error()), /^Position indisp/],
  ])('when %s, a clock-in without it is a choice', async (_, arrange, message) => {
    arrange();
    await open({ geo: true });
    await press(/Pointer mon arrivée/);
    await press('Confirmer');
    screen.getByText(message);
    expect(clockStaff).not.toHaveBeenCalled();
    await press('Pointer quand même');
    expect(clockStaff).toHaveBeenCalledWith('arrivee', undefined, expect.any(String));
    screen.getByText('Arrivée enregistrée ✓ · position non vérifiée');
  });
});
