/*
 * Renders the staff header for a child of the class bees and presses its buttons under three
 * answers to the question of which classes are one's own. It checks both sides of the rule: how
 * often onOpen was called, and whether the refusing message is on screen.
 */
import { act, render, screen, userEvent } from '@testing-library/react-native';
import { makeMutable } from 'react-native-reanimated';

import '@/i18n';
import { fetchAccessibleClasses } from '@/data/classes';
import { failed, ok, type Result } from '@/data/result';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import type { HeaderProps } from './header';
import { StaffHeader } from './StaffHeader';

// There is no navigator here, so a focus effect is run as a plain effect, again whenever its
// function changes.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));
jest.mock('@/data/classes');

test.each<[string, Result<{ id: string }[]>, boolean]>([
  ["one's own group", ok([{ id: 'ants' }, { id: 'bees' }]), true],
  ['a group of which nobody knows whose it is', failed('Failed to fetch'), true],
  ['another group', ok([{ id: 'ants' }]), false],
])('for a child of %s an entry or a Moment is begun, or refused at once', async (_, own, opens) => {
  useAuth.setState({ profile: { id: 'u', school_id: 's', role_name: 'enseignant' } as never });
  jest.mocked(fetchAccessibleClasses).mockResolvedValue(own as never);
  const onOpen = jest.fn();
  const header = {
    child: { id: 'lina', first_name: 'Lina', last_name: 'Alami', class_id: 'bees' },
    moments: { enabled: true, total: 0 },
    offset: makeMutable(0),
    onOpen,
  };
  await render(
    <>
      <StaffHeader {...(header as unknown as HeaderProps)} />
      <Toasts />
    </>,
  );
  // Lets the mocked answer about the classes arrive before the first press.
  await act(async () => {});
  for (const button of ['Moment', 'Photo', 'Incident', 'Ajouter une activité', 'Repas']) {
    await userEvent.press(screen.getByText(button));
  }
  // Five presses make four openings: 'Ajouter une activité' merely unfolds the grid, which must
  // happen before 'Repas' can be found.
  expect(onOpen).toHaveBeenCalledTimes(opens ? 4 : 0);
  const told = screen.queryByText('Choisissez des enfants de vos classes.');
  expect(told === null).toBe(opens);
});
