/*
 * Follows one search through the palette: typing, a lock in between, choosing a result, and
 * opening again to find it among the recent ones. The router is mocked to catch the screen that is
 * opened.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import { useBioLockStore } from '@/session/appLock';

import SearchPalette from './SearchPalette';

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);

/**
 * Jest lifts `jest.mock` above the other code and lets its factory use outer variables whose names
 * begin with `mock`.
 */
const mockPush = jest.fn();
jest.mock('expo-router', () => ({ useRouter: () => ({ push: mockPush }) }));

test('a choice closes the palette, opens its screen and is offered again', async () => {
  const close = jest.fn();
  const palette = (visible: boolean) => (
    <SearchPalette visible={visible} role="staff" onClose={close} />
  );
  const field = () => screen.getByPlaceholderText('Rechercher une fonction…');
  const { rerender } = await render(palette(true));
  await fireEvent.changeText(field(), 'biberon');

  // Locking hides the palette without ending its opening, so the typed query must be there again
  // after unlocking.
  await act(async () => useBioLockStore.setState({ locked: true }));
  expect(screen.queryByText('Ajouter un biberon')).toBeNull();
  await act(async () => useBioLockStore.setState({ locked: false }));
  expect(field().props.value).toBe('biberon');

  await fireEvent.press(screen.getByText('Ajouter un biberon'));
  expect(close).toHaveBeenCalledTimes(1);
  expect(mockPush).toHaveBeenCalledWith({
    pathname: '/(screens)/journal-form',
    params: { type: 'bottle' },
  });

  // Unlike the lock, closing and opening again starts with an empty field, which brings up the
  // recent choices.
  await rerender(palette(false));
  await rerender(palette(true));
  expect(field().props.value).toBe('');
  expect(screen.getByText('Récents')).toBeTruthy();
  expect(screen.getByText('Ajouter un biberon')).toBeTruthy();
  await fireEvent.press(screen.getByText('Effacer'));
  expect(screen.queryByText('Récents')).toBeNull();
  expect(screen.queryByText('Ajouter un biberon')).toBeNull();
});
