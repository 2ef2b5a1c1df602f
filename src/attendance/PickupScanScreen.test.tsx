import { act, userEvent } from '@testing-library/react-native';
import { renderRouter, screen } from 'expo-router/testing-library';

import * as pickups from '@/data/pickups';
import { useAuth } from '@/session/useAuth';

import { PickupScanScreen } from './PickupScanScreen';

/**
 * The name must begin with `mock`: Jest lifts `jest.mock` above the imports and lets its factory
 * use only outside variables named so.
 */
let mockScan: (code: string) => void;
jest.mock('@/device/codeScanner', () => ({
  canScanCodes: true,
  useCameraAccess: () => ({ granted: true }),
  CodeScanner: ({ onCode }: { onCode: typeof mockScan }) => {
    // Stored anew at each render, so the tests call the latest handler.
    mockScan = onCode;
    return null;
  },
}));

const permit = {
  id: 'permit',
  authorized_name: 'Karim Idrissi',
  created_at: '2027-01-04T08:00:00Z',
  photo_url: null,
  student: { first_name: 'Lina', last_name: 'Alami', photo_url: null, class: null },
  creator: null,
} as pickups.VerifiedAuthorization;

const check = jest.spyOn(pickups, 'verifyToken');
const handOver = jest.spyOn(pickups, 'handOverChild');
const press = (name: string) => userEvent.press(screen.getByRole('button', { name }));

beforeEach(async () => {
  // Also drops one-time answers that an earlier test left unused.
  check.mockReset();
  handOver.mockReset();
  await renderRouter({ index: PickupScanScreen });
});

test('a code that got no answer is not refused, and lets nobody leave until it is checked', async () => {
  check.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  // Two reports before any render, as a camera sends them; only the first may reach the server.
  await act(async () => {
    mockScan('CODE');
    mockScan('CODE');
  });
  expect(check).toHaveBeenCalledTimes(1);
  expect(screen.getByRole('alert')).toHaveTextContent('Hors connexion');

  check.mockResolvedValueOnce({ valid: true, authorization: permit });
  await press('Réessayer');
  expect(screen.getByRole('alert')).toHaveTextContent('Sortie autorisée');
  // A valid code alone hands nobody over; that takes a press of its own.
  expect(handOver).not.toHaveBeenCalled();
});

test('a child whose arrival nobody noted may leave, but the door is told', async () => {
  jest
    .spyOn(pickups, 'getTodayPresence')
    .mockResolvedValue({ status: 'not_arrived', checkoutTime: null });
  useAuth.setState({ profile: { id: 'teacher', school_id: 'school' } as never });
  check.mockResolvedValueOnce({ valid: true, authorization: permit });
  handOver.mockResolvedValue(null);
  await act(async () => mockScan('CODE'));
  screen.getByText('Enfant pas encore arrivé');
  await press('Confirmer la sortie');
  expect(handOver).toHaveBeenCalledTimes(1);
});

test('a code used elsewhere while it was looked at turns into a refusal', async () => {
  check.mockResolvedValueOnce({ valid: true, authorization: permit });
  await act(async () => mockScan('CODE'));
  // The first check passes, the hand-over is refused, and the screen then asks about the same code
  // again, which gets the answer queued below.
  handOver.mockRejectedValue(new Error('PICKUP_NOT_ACTIVE: …'));
  check.mockResolvedValueOnce({ valid: false, error: 'revoked' });
  await press('Confirmer la sortie');
  expect(screen.getByRole('alert')).toHaveTextContent(/révoquée par le parent/);
  expect(screen.queryByText('Confirmer la sortie')).toBeNull();
});
