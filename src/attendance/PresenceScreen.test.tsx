/*
 * Follows one absence through the presence screen: a first save fails, a second succeeds, and a
 * third without changes sends nothing. The data modules are mocked, while the key figures are
 * computed by the real code.
 */
import { render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';
import { justifyAbsence } from '@/data/attendance';
import { fetchChildPresence } from '@/data/presence';
import { keyFigures, type PresenceDay } from '@/data/presenceDays';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { PresenceScreen } from './PresenceScreen';

// Without a navigator, the focus effect runs as an ordinary effect. The parameters have no `mode`,
// so the screen takes the path for a child.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useLocalSearchParams: () => ({ studentId: 'adam' }),
  useRouter: () => ({}),
}));
jest.mock('@/data/attendance');
jest.mock('@/data/presence');

const day = (date: string, news: Partial<PresenceDay>): PresenceDay => ({
  date,
  status: 'present',
  check_in: null,
  check_out: null,
  duration_min: null,
  reason: null,
  ...news,
});

/**
 * The figures are derived from the same days as the rows, so the two cannot contradict each other.
 */
const answer = (...days: PresenceDay[]) =>
  jest.mocked(fetchChildPresence).mockResolvedValue(
    ok({
      student: { id: 'adam', name: 'Adam Alami', class_name: null },
      range: { from: '2026-09-01', to: '2027-06-30' },
      days,
      kpis: keyFigures(days),
    }),
  );

test('an absence gets its reason, which is kept while it cannot be saved', async () => {
  useAuth.setState({ profile: { id: 'u', school_id: 's' } as never });
  // From 08:10 to 16:15 is 485 minutes, shown as 8h05; the absent day has no duration and does not
  // lower the average.
  const present = day('2027-01-05', { check_in: '08:10', check_out: '16:15', duration_min: 485 });
  answer(present, day('2027-01-04', { status: 'absent' }));
  jest.mocked(justifyAbsence).mockResolvedValueOnce(failed('Failed to fetch'));
  const user = userEvent.setup();
  await render(<PresenceScreen />);
  screen.getByText('Adam Alami');
  screen.getByText('8h05');

  await user.press(screen.getByText('Mar. 5 janv.'));
  // A present day cannot be pressed, so no sheet opens.
  expect(screen.queryByText("Justifier l'absence")).toBeNull();
  await user.press(screen.getByText('Lun. 4 janv.'));
  await user.press(screen.getByText('Autre'));
  await user.type(screen.getByLabelText('Motif'), ' Grève ');
  await user.press(screen.getByText('Enregistrer le motif'));
  screen.getByText('Hors connexion');

  jest.mocked(justifyAbsence).mockResolvedValueOnce(ok(null));
  // Must be set before the second save, because saving reloads the year.
  answer(present, day('2027-01-04', { status: 'absent_justified', reason: 'Grève' }));
  await user.press(screen.getByText('Enregistrer le motif'));
  // The blanks typed around the word are gone, and the text survived the failed attempt without
  // being typed again.
  expect(justifyAbsence).toHaveBeenLastCalledWith('adam', '2027-01-04', 'Grève');
  expect(screen.queryByText("Justifier l'absence")).toBeNull();
  screen.getByText('Absent justifié · Grève');

  // Unchanged, it is not written over what another phone has stored since.
  await user.press(screen.getByText('Lun. 4 janv.'));
  await user.press(screen.getByText('Enregistrer le motif'));
  expect(screen.queryByText("Justifier l'absence")).toBeNull();
  // One refused and one accepted call; the unchanged reason closed the sheet without a third.
  expect(justifyAbsence).toHaveBeenCalledTimes(2);
});
