/*
 * Checks how an action URL becomes a screen, and then what the tap hook does with a series of
 * taps. The device module is mocked so that the test can hand taps to the hook itself; the router
 * and the marking as read are mocks whose calls are compared.
 */
import { act, renderHook } from '@testing-library/react-native';
import { router } from 'expo-router';

import { markNotificationRead } from '@/data/notifications';
import type { Tap } from '@/device/notifications';

import { openedBefore } from './openedBefore';
import { screenOf, useNotificationTaps } from './push';

/**
 * Set once the hook has mounted and subscribed, so the hook must be rendered before the first tap.
 */
let mockTap: (tap: Tap) => void;
jest.mock('@/device/notifications', () => ({
  onTap: (listener: (tap: Tap) => void) => {
    mockTap = listener;
    return () => {};
  },
}));
jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));
// The rest of the module stays real, because screenOf relies on its isAppScreen.
jest.mock('@/data/notifications', () => ({
  ...jest.requireActual('@/data/notifications'),
  markNotificationRead: jest.fn(),
}));

const LIST = { pathname: '/(screens)/notifications', params: {} };

// In the long query, '+' stays a plus, a piece without '=' or without a key is dropped,
// 'twice=1=2' keeps 1, and all after the second '?' is ignored. A value that cannot be decoded
// becomes empty.
test.each([
  [undefined, LIST],
  ['', LIST],
  [{ url: '/(tabs)' }, LIST],
  ['https://elsewhere.test/(screens)/enfant', LIST],
  ['/login', LIST],
  ['/(tabs)', { pathname: '/(tabs)', params: {} }],
  ['/(tabs)/annonces', { pathname: '/(tabs)/annonces', params: {} }],
  [
    '/(screens)/facturation-detail?invoiceId=a%20b%2Bc+d&empty=&none&=x&twice=1=2?more=1',
    {
      pathname: '/(screens)/facturation-detail',
      params: { invoiceId: 'a b+c+d', empty: '', twice: '1' },
    },
  ],
  ['/(screens)/enfant?id=%E0%A4%A', { pathname: '/(screens)/enfant', params: { id: '' } }],
])('%j leads to a screen of the app', (actionUrl, screen) => {
  expect(screenOf(actionUrl)).toEqual(screen);
});

test('a tap opens its screen and reads its notice once, and only when somebody is signed in', async () => {
  // At an earlier start.
  await openedBefore('notification', 'old');
  const tap = { id: 'first', notificationId: 'notice', actionUrl: '/(screens)/enfant?id=7' };
  const taps = await renderHook(useNotificationTaps, { initialProps: false });
  // Nobody is signed in yet: the hook keeps the tap in its state and opens it after the rerender
  // with true.
  await act(() => mockTap(tap));
  expect(router.push).not.toHaveBeenCalled();

  await taps.rerender(true);
  // Noted in storage above, so it is neither opened nor marked as read.
  await act(() => mockTap({ id: 'old', notificationId: 'older', actionUrl: '/(tabs)' }));
  // A copy is a new object and makes the effect run again; the id is what holds it back.
  await act(() => mockTap({ ...tap }));
  expect(jest.mocked(router.push).mock.calls).toEqual([
    [{ pathname: '/(screens)/enfant', params: { id: '7' } }],
  ]);
  // Without a notification id nothing is marked as read, and a null URL leads to the list.
  await act(() => mockTap({ id: 'second', notificationId: undefined, actionUrl: null }));
  expect(router.push).toHaveBeenLastCalledWith(LIST);
  expect(jest.mocked(markNotificationRead).mock.calls).toEqual([['notice']]);
});
