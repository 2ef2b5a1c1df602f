import { act, render, screen } from '@testing-library/react-native';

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
const read = {
  staff: () => ok([{ id: 'salma', first_name: 'Salma', last_name: 'Berrada', role_name: '' }]),
  clockIns: () => ok([]),
};

test.each([
  ['everything', read, 'Salma Berrada'],
  ['no staff', { ...read, staff: () => failed('timeout') }, 'Réessayer'],
  ['no clock-ins', { ...read, clockIns: () => failed('timeout') }, 'Réessayer'],
])('with %s read the day shows %s', async (_case, { staff, clockIns }, shown) => {
  useAuth.setState({ profile: { id: 'director', school_id: 's' } as never });
  jest.mocked(fetchAllStaff).mockResolvedValue(staff() as never);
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
  screen.getByText(shown);
  expect(screen.queryAllByText('Absent')).toHaveLength(shown === 'Réessayer' ? 0 : 1);
});
