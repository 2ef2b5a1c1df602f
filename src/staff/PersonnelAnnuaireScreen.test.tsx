/*
 * Checks two paths through the staff directory: a password that arrives after the reset was
 * reported as failed, and a block that is refused. The route parameter names the one member in the
 * mocked list, so her sheet is open before each test begins. The staff calls are automocked, while
 * the reset goes through a replaced Supabase client.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import { supabase } from '@/data/client';
import { ok } from '@/data/result';
import * as backend from '@/data/staff';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { PersonnelAnnuaireScreen } from './PersonnelAnnuaireScreen';

jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useLocalSearchParams: () => ({ memberId: 'salma' }),
  useRouter: () => ({}),
}));
jest.mock('@/data/staff');

const SALMA = {
  id: 'salma',
  first_name: 'Salma',
  last_name: 'Berrada',
  email: 'salma@ecole.test',
  status: 'actif',
  roles: { id: 'r', name: 'Enseignant' },
  teaching_specialties: [],
  teacher_assignments: [],
};

const press = async (name: string) => {
  await fireEvent.press(screen.getByRole('button', { name }));
  await act(async () => {});
};
const pass = (seconds: number) => act(() => jest.advanceTimersByTimeAsync(seconds * 1000));

beforeEach(async () => {
  jest.useFakeTimers();
  // The id differs from Salma's because the screen offers no block button on one's own account.
  useAuth.setState({ profile: { id: 'director', school_id: 's' } as never });
  jest.mocked(backend.fetchStaff).mockResolvedValue(ok([SALMA]) as never);
  jest.mocked(backend.fetchRoleCounts).mockResolvedValue(ok([]));
  await render(
    <>
      <PersonnelAnnuaireScreen />
      <Toasts />
    </>,
  );
  // Lets the mocked lists resolve, which is what opens the sheet.
  await act(async () => {});
});

test('a new password that comes late is handed over all the same', async () => {
  jest.spyOn(supabase, 'from').mockReturnValue({
    select: () => ({
      eq: () => ({ maybeSingle: async () => ({ data: { auth_id: 'a' }, error: null }) }),
    }),
  } as never);
  let answer: (reply: object) => void;
  // Keeps the resolver, so the test itself decides when the reply arrives.
  const invoke = () => new Promise((resolve) => (answer = resolve));
  jest.spyOn(supabase, 'functions', 'get').mockReturnValue({ invoke } as never);

  await press('Réinitialiser le mot de passe');
  // Time enough without a reply for the error to show; the real answer follows only after it.
  await pass(16);
  expect(screen.getAllByText('Erreur')).toBeTruthy();
  await act(async () => answer({ data: { temp_password: 'Qt7uXm2pLk9a' }, error: null }));
  await pass(1);
  screen.getByText('Qt7uXm2pLk9a');
});

test('a block that fails is told where it was asked for', async () => {
  jest
    .mocked(backend.toggleStaffStatus)
    .mockResolvedValue({ data: null, error: 'ACCESS_DENIED: Action non autorisée' });
  await press('Désactiver');
  await press('Confirmer');
  expect(backend.toggleStaffStatus).toHaveBeenCalledWith('salma', 'bloque');
  // Only whitespace may stand between question and reason, so this also proves that the
  // "ACCESS_DENIED:" prefix was removed.
  screen.getByText(/Désactiver Salma Berrada \?\s+Action non autorisée/);
});
