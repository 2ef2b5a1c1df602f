/*
 * Replaces a success by an error under fake timers and follows the error until it leaves.
 */
import { act, render, screen } from '@testing-library/react-native';

import '@/i18n';

import { showToast, Toasts } from './Toast';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

test('a success leaves by itself, an error stays longer, a new message has its whole time', async () => {
  await render(<Toasts />);
  await act(async () => showToast('saved'));
  await pass(2500);
  screen.getByText('saved');
  await act(async () => showToast('not saved', 'error'));
  await pass(3500);
  screen.getByText('not saved');
  // An error is gone after 400 + 3500 + 250 = 4150 ms: still there at 3500, no longer at 4500.
  await pass(1000);
  expect(screen.queryByText('not saved')).toBeNull();
});
