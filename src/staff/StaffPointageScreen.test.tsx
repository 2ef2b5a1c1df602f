/*
 * Renders the day's staff attendance with its two reads in five different states and checks what
 * each leaves on screen. The rows of the table replace at most one read each, so a wrong result
 * points at that read. The settings are the same throughout, with every weekday open, so the day
 * on which the tests run does not matter.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import { fetchAttendanceSettings } from '@/data/attendance';
import { failed, ok } from '@/data/result';
import { fetchAllStaff } from '@/data/staff';
import { fetchStaffAttendanceByDate } from '@/data/staffClock';
import { useAuth } from '@/session/useAuth';

import { StaffPointageScreen } from './StaffPointageScreen';

jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useRouter: () => ({}),
}));
jest.mock('@/data/attendance');
jest.mock('@/data/staff');
jest.mock('@/data/staffClock');

const OPEN = { open: true, from: '08:00' };
/**
 * Being expected is what counts her in for the day; the second case turns that off.
 */
const SALMA = {
  id: 'salma',
  first_name: 'Salma',
  last_name: 'Berrada',
  role_name: '',
  expected: true,
};
const read = { staff: () => ok([SALMA]), clockIns: () => ok([]) };

test.each([
  ['everything', read, 'Salma Berrada', 'Tous 1'],
  [
    'nobody here yet',
    { ...read, staff: () => ok([{ ...SALMA, expected: false }]) },
    'Aucun pointage ce jour',
    'Tous 0',
  ],
  ['no answer yet', { ...read, clockIns: () => new Promise(() => {}) }, 'Présences', 'Tous'],
  ['no staff', { ...read, staff: () => failed('timeout') }, 'Réessayer', undefined],
  ['no clock-ins', { ...read, clockIns: () => failed('timeout') }, 'Réessayer', undefined],
])('the day with %s read', async (_case, { staff, clockIns }, shown, chip) => {
  useAuth.setState({ profile: { id: 'director', school_id: 's' } as never });
  jest.mocked(fetchAllStaff).mockResolvedValue(staff() as never);
  // A promise that never settles is adopted as it is, so in the third case this call stays
  // pending.
  jest.mocked(fetchStaffAttendanceByDate).mockResolvedValue(clockIns() as never);
  jest.mocked(fetchAttendanceSettings).mockResolvedValue(
    ok({
      tz: 'UTC',
      lateGrace: 15,
      schedule: Object.fromEntries([1, 2, 3, 4, 5, 6, 7].map((day) => [day, OPEN])),
    }),
  );
  await render(<StaffPointageScreen />);
  await act(async () => {});
  expect(screen.queryAllByText(shown)).not.toHaveLength(0);
  // Only a day that was read in full may call somebody absent; a pending or failed read must not.
  expect(screen.queryAllByText('Absent')).toHaveLength(shown === 'Salma Berrada' ? 1 : 0);
  expect(screen.queryByLabelText(/^Tous/)?.props.accessibilityLabel).toBe(chip);
  // Goes on only when the chip carries a number, that is for "Tous 1" and "Tous 0".
  if (!chip?.match(/\d/)) return;
  // Whoever is new belongs to the staff, whatever day is shown.
  await fireEvent.press(screen.getByText('Personnel'));
  screen.getByText('Salma Berrada');
});
