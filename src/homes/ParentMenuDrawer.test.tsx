/*
 * Checks the drawer's closing, the choice that runs after it, and the panel's width, all on fake
 * timers. Menu is a small host that owns visible and really closes when asked; its entries come
 * from parentMenu, and one mock records what they open.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';

import { t } from '@/i18n';

import { drawerWidth, ParentMenuDrawer } from './ParentMenuDrawer';
import { schoolEntries, shortcutsOf } from './parentMenu';

const open = jest.fn();
const child = { id: 'c1', first_name: 'Lina', last_name: 'Idrissi' };

function Menu() {
  const [visible, setVisible] = useState(true);
  return (
    <ParentMenuDrawer
      visible={visible}
      onClose={() => setVisible(false)}
      user={{ fullName: 'Sanaa Idrissi', initials: 'SI' }}
      onOpenProfile={() => open('profile')}
      shortcuts={shortcutsOf(child, false, t, open)}
      school={schoolEntries({ parentToDirector: false, parentToTeacher: false }, t, open)}
      onOpenSettings={() => open('settings')}
    />
  );
}

beforeEach(() => {
  jest.useFakeTimers();
  // The mock is shared by the tests, so calls left from one would count in the next.
  open.mockClear();
});
afterEach(() => jest.useRealTimers());

test('the last choice runs once, after the menu has gone', async () => {
  await render(<Menu />);
  // Neither money nor messages where the school shows none.
  expect(screen.queryByText('Mes factures')).toBeNull();
  expect(screen.queryByText("Contacter l'école")).toBeNull();

  // Both presses fall before the closing time is over, so the second replaces the first and only
  // its route is recorded.
  await fireEvent.press(screen.getByText('Cantine'));
  await fireEvent.press(screen.getByText('Garde'));
  expect(open).not.toHaveBeenCalled();
  // 1000 ms is well past the 220 ms of the closing; act lets React apply the state set by the
  // timeout.
  await act(async () => jest.advanceTimersByTime(1000));
  const params = { studentId: 'c1', studentName: 'Lina Idrissi' };
  expect(open.mock.calls).toEqual([[{ pathname: '/parent-garde', params }]]);
  expect(screen.queryByText('Garde')).toBeNull();
});

test('closing it opens nothing', async () => {
  await render(<Menu />);
  await fireEvent.press(screen.getByLabelText('Fermer'));
  await act(async () => jest.advanceTimersByTime(1000));
  expect(screen.queryByText('Garde')).toBeNull();
  expect(open).not.toHaveBeenCalled();
});

test('it leaves a strip of the page in sight', () => {
  // 320 × 0.84 is 268.8, rounded to 269; 500 × 0.84 is 420, held at 340.
  expect([320, 500].map(drawerWidth)).toEqual([269, 340]);
});
