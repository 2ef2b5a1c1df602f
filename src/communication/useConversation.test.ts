/*
 * Runs the conversation hook with its data layer mocked and plays the backend by hand: the tests
 * take the handlers the hook gave to its subscriptions and call them with messages. They check
 * when a message counts as read, what is shown without a loaded page, and where a late change to
 * an old message goes.
 */
import { act, renderHook } from '@testing-library/react-native';

import '@/i18n';
import {
  fetchMessagePage,
  markRead,
  subscribeToConversationUpdates,
  subscribeToIncomingMessages,
} from '@/data/messages';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { useOutbox } from './outbox';
import { useConversation } from './useConversation';

/**
 * Read at each call of isFocused, so a test can move the screen out of sight without rendering
 * again.
 */
let mockInSight = true;
// The same one at each drawing, as on the phone.
const mockNavigation = { isFocused: () => mockInSight };
jest.mock('expo-router', () => ({
  // Stands in as a plain effect: it runs on mount and when the callback changes, whatever the
  // focus.
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useNavigation: () => mockNavigation,
}));
jest.mock('@/data/gallery');
jest.mock('@/data/messages');

/**
 * The id doubles as the time, and times are compared as text, so ids within a test need the same
 * number of digits.
 */
const message = (id: string) =>
  ({ id, sender_id: 'anna', created_at: id, updated_at: id, is_read: false }) as never;

const channel = { unsubscribe: jest.fn() };
beforeEach(() => {
  // Only the calls of this mock are cleared; the page mock keeps its last answer, so each test
  // sets its own.
  jest.mocked(markRead).mockClear();
  useOutbox.setState({ sent: [] });
  useAuth.setState({ profile: { id: 'me', school_id: 's' } as never });
  jest.mocked(subscribeToIncomingMessages).mockReturnValue(channel);
  jest.mocked(subscribeToConversationUpdates).mockReturnValue(channel);
});

test('what was never shown is not marked as read', async () => {
  const load = jest.mocked(fetchMessagePage).mockResolvedValue(failed('Failed to fetch'));
  const { result } = await renderHook(() => useConversation('anna'));
  const [, hear] = jest.mocked(subscribeToIncomingMessages).mock.lastCall!;
  await act(async () => hear(message('2')));
  // Without a page the heard message is not part of the thread, so nothing unread is in sight.
  expect(markRead).not.toHaveBeenCalled();

  load.mockResolvedValue(ok([message('2'), message('1')]));
  await act(() => result.current.written.load.reload());
  expect(markRead).toHaveBeenCalledWith('anna');
});

test('what arrives behind another screen is read on return', async () => {
  jest.mocked(fetchMessagePage).mockResolvedValue(ok([]));
  const { result } = await renderHook(() => useConversation('anna'));
  const [, hear] = jest.mocked(subscribeToIncomingMessages).mock.lastCall!;
  mockInSight = false;
  await act(async () => hear(message('1')));
  expect(markRead).not.toHaveBeenCalled();

  mockInSight = true;
  jest.mocked(fetchMessagePage).mockResolvedValue(ok([message('1')]));
  // The unread id is the same as before; it is the new page that makes the effect run again.
  await act(() => result.current.written.load.reload());
  expect(markRead).toHaveBeenCalledWith('anna');
});

test('without network one finds what this phone has yet to send', async () => {
  jest.mocked(fetchMessagePage).mockResolvedValue(failed('Failed to fetch'));
  const mine = (id: string, more: object) =>
    ({ id, sender_id: 'me', recipient_id: 'anna', created_at: id, ...more }) as never;
  useOutbox.setState({ sent: [mine('1', {}), mine('2', { _error: true })] });
  const { result } = await renderHook(() => useConversation('anna'));
  const shown = () => result.current.messages.map(({ id }) => id);
  // Message 1 had already gone out when the hook mounted, so it is left to the thread to bring;
  // message 2 still waits.
  expect(shown()).toEqual(['2']);
  await act(async () => useOutbox.setState({ sent: [mine('1', {}), mine('2', {})] }));
  // Sent since the mount, message 2 stays, because the set of arrived ones was taken only once.
  expect(shown()).toEqual(['2']);
});

test('an old message that changes does not jump over those that are not loaded yet', async () => {
  // Ids 59 down to 30, newest first, as a page delivers them.
  const thread = Array.from({ length: 30 }, (_, index) => message(String(59 - index)));
  jest
    .mocked(fetchMessagePage)
    .mockImplementation(async (_school, _people, limit, last) =>
      ok(last ? thread.slice(limit) : thread.slice(0, limit)),
    );
  const { result } = await renderHook(() => useConversation('anna'));
  const [, , hear] = jest.mocked(subscribeToConversationUpdates).mock.lastCall!;
  const shown = () => result.current.messages.map(({ id }) => Number(id));
  await act(async () => hear(message('33')));
  // The oldest loaded message is 40, so the change to 33 is held back.
  expect(shown()).toEqual(Array.from({ length: 20 }, (_, index) => 40 + index));
  await act(() => result.current.written.loadMore());
  expect(shown()).toEqual(Array.from({ length: 30 }, (_, index) => 30 + index));
});
