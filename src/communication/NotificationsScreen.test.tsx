/*
 * Mounts the notifications screen in an in-memory router with the data layer mocked, and checks
 * what it shows and which calls it makes. Each test first sets the answers of the mocked calls,
 * then mounts through open, then presses and reads the result.
 */
import { fireEvent, userEvent } from '@testing-library/react-native';
import { Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';

import '@/i18n';
import * as notifications from '@/data/notifications';
import { fetchReminderConfig } from '@/data/reminders';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { NotificationsScreen } from './NotificationsScreen';

// isAppScreen keeps its real implementation; the calls that would reach the backend are replaced.
jest.mock('@/data/notifications', () => ({
  isAppScreen: jest.requireActual('@/data/notifications').isAppScreen,
  fetchNotifications: jest.fn(),
  markNotificationRead: jest.fn(),
  markAllNotificationsRead: jest.fn(),
  deleteNotification: jest.fn(),
}));
jest.mock('@/data/reminders');

const backend = jest.mocked(notifications);
const user = userEvent.setup();

/**
 * The id doubles as the title, so rows can be found by it. Its length gives the day: 'a' is dated
 * 2027-01-01 and 'aa' 2027-01-02, which makes 'aa' the newer one.
 */
const notice = (id: string, more = {}) => ({
  ...{ id, title: id, body: '', module: 'message', is_read: false, is_urgent: false },
  ...{ action_url: null, created_at: `2027-01-0${id.length}T08:00:00Z` },
  ...more,
});

async function open(role_name: string, rows: object[]) {
  // The store must hold the profile before rendering, since the screen takes the user id and the
  // role from it.
  useAuth.setState({ profile: { id: 'me', school_id: 'school', role_name } as never });
  backend.fetchNotifications.mockResolvedValue(ok(rows) as never);
  await renderRouter({
    _layout: () => (
      <>
        <Stack />
        <Toasts />
      </>
    ),
    index: NotificationsScreen,
    '(screens)/enfant': () => <Text>child</Text>,
  });
}

test('a notification opens its screen and is read; all are read with one press', async () => {
  backend.markNotificationRead.mockResolvedValue(ok(null));
  backend.markAllNotificationsRead.mockResolvedValue(ok(1));
  await open('enseignant', [notice('aa'), notice('a', { action_url: '/(screens)/enfant?id=7' })]);
  await user.press(await screen.findByText('Tout lire'));
  await screen.findByText('1 notification marquée comme lue');
  expect(screen.queryByText('Tout lire')).toBeNull();

  // The row became read through "Tout lire", so pressing it opens its target without marking it
  // again.
  await user.press(screen.getByText('a'));
  expect(screen).toHavePathnameWithParams('/enfant?id=7');
  expect(backend.markNotificationRead).not.toHaveBeenCalled();
  expect(fetchReminderConfig).not.toHaveBeenCalled();
});

test('one that could not be deleted or marked stays as it was', async () => {
  backend.markNotificationRead.mockResolvedValue(failed('no'));
  backend.deleteNotification.mockResolvedValue(failed('Refusé'));
  await open('enseignant', [notice('aa'), notice('a')]);
  await user.press(await screen.findByText('aa'));
  expect(backend.markNotificationRead).toHaveBeenCalledWith('aa');
  await fireEvent(screen.getByRole('button', { name: /aa/ }), 'accessibilityAction');
  await screen.findByText('Refusé');
  expect(backend.deleteNotification).toHaveBeenCalledWith('aa');
  // Removal left only 'a'; the refusal puts 'aa' back in front, as it is newer.
  expect(screen.getAllByText(/^a+$/).map(({ props }) => props.children)).toEqual(['aa', 'a']);
  screen.getByText('Tout lire');
});

// Invoices are hidden only on an explicit false; a failed answer leaves them shown.
test.each([
  [ok({ parent_billing_visible: false }), true],
  [ok({ parent_billing_visible: true }), false],
  [failed('no'), false],
])('a parent whose school answers %j: invoices hidden is %s', async (config, hidden) => {
  jest.mocked(fetchReminderConfig).mockResolvedValue(config as never);
  await open('parent', []);
  await screen.findByText('Aucune notification');
  expect(backend.fetchNotifications).toHaveBeenLastCalledWith('me', hidden);
});
