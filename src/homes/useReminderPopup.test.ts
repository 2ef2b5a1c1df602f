/*
 * Tests the reminder at two levels: mayRemind alone against a fixed clock, then the whole hook
 * with its stored memory. The second test is one story whose steps depend on what earlier ones
 * left in storage, so their order matters.
 */
import { act, renderHook } from '@testing-library/react-native';

import { storage } from '@/device/storage';
import { useAuth } from '@/session/useAuth';

import type { ParentDay } from './parentDay';
import { mayRemind, useReminderPopup } from './useReminderPopup';

const NOW = Date.parse('2027-01-10T12:00:00Z');
/**
 * Negative hours give a time ahead of NOW, which is how the table sets a snooze that still runs.
 */
const before = (hours: number) => new Date(NOW - hours * 3_600_000).toISOString();

// The limits are inclusive: exactly 24 or 168 hours later the reminder is allowed again, and a
// snooze ending right now no longer holds.
test.each([
  [true, 'once_per_day', {}],
  [true, 'once_per_day', { last_shown: before(24) }],
  [false, 'once_per_day', { last_shown: before(23.99) }],
  [true, 'weekly', { last_shown: before(168) }],
  [false, 'weekly', { last_shown: before(167) }],
  [true, 'every_launch', { last_shown: before(0) }],
  [true, 'every_launch', { snoozed_until: before(0) }],
  [false, 'every_launch', { snoozed_until: before(-1) }],
  [true, 'weekly', { last_shown: 'unreadable' }],
])('reminds: %s (%s, %j)', (expected, frequency, memory) => {
  expect(mayRemind(memory, frequency, NOW)).toBe(expected);
});

const day = (days: number[] | null, settings = {}) =>
  ({
    overdue: days && days.map((days_overdue) => ({ id: String(days_overdue), days_overdue })),
    reminders: {
      reminder_popup_enabled: true,
      parent_billing_visible: true,
      reminder_popup_threshold_days: 15,
      reminder_popup_frequency: 'every_launch',
      reminder_popup_snooze_hours: 24,
      ...settings,
    },
  }) as ParentDay;

async function popupOf(shown: ParentDay) {
  const home = await renderHook(useReminderPopup, { initialProps: shown });
  // Lets the promises started by the effect settle before the result is read.
  await act(async () => {});
  return home;
}

test('"later" is kept until the debt is settled; an answer that failed settles nothing', async () => {
  useAuth.setState({ profile: { id: 'p' } as never });
  const { result, rerender } = await popupOf(day([20, 3]));
  expect(result.current).toMatchObject({ due: true, invoices: [{ id: '20' }, { id: '3' }] });
  await act(async () => result.current.snooze());
  await rerender(day([21]));
  expect(result.current.due).toBe(false);

  // Each pass mounts a new hook, so only storage can hold the popup back. Neither the unread debt
  // (null) nor the one under the threshold erases the snooze.
  for (const other of [day([21]), day(null), day([14])]) {
    expect((await popupOf(other)).result.current.due).toBe(false);
  }
  expect(await storage.getItem('reminder_popup_p')).toContain('snoozed_until');
  // An empty list that was read does erase it, so 15 days, which just meets the threshold, is due
  // at the end.
  await popupOf(day([]));
  expect((await popupOf(day([14]))).result.current.due).toBe(false);
  expect((await popupOf(day([15], { parent_billing_visible: false }))).result.current.due).toBe(
    false,
  );
  expect((await popupOf(day([15]))).result.current.due).toBe(true);
});
