/*
 * Checks what outlives a sheet that is taken down: the text typed into it, and a message told
 * while it was in front. The first test drives the lock through its store, the second opens two
 * nested sheets and closes them from the inside out.
 */
import { act, render, screen, userEvent, within } from '@testing-library/react-native';
import { useState } from 'react';
import { TextInput, View } from 'react-native';

import '@/i18n';
import { useBioLockStore } from '@/session/appLock';

import { BottomSheet } from './BottomSheet';
import { showToast, Toasts } from './Toast';

function NoteSheet() {
  const [open, setOpen] = useState(true);
  // Lives beside the sheet and not in its children, which are taken down by the lock.
  const [note, setNote] = useState('');
  return (
    <BottomSheet visible={open} onClose={() => setOpen(false)} title="Note">
      <TextInput accessibilityLabel="note" value={note} onChangeText={setNote} />
    </BottomSheet>
  );
}

const lock = (locked: boolean) => act(async () => useBioLockStore.setState({ locked }));

test('a sheet hides while the app is locked and comes back with what was typed', async () => {
  await render(<NoteSheet />);
  await userEvent.type(screen.getByLabelText('note'), 'slept badly');

  await lock(true);
  expect(screen.queryByText('Note')).toBeNull();
  await lock(false);
  expect(screen.getByDisplayValue('slept badly')).toBeTruthy();

  // Two buttons bear this name: the dimmed area behind the sheet comes first, the one in the
  // header second.
  const [, closeButton] = screen.getAllByRole('button', { name: 'Fermer' });
  await userEvent.press(closeButton!);
  // Unlocking brings back a sheet that was open, and must not reopen one the person has closed.
  await lock(true);
  await lock(false);
  expect(screen.queryByText('Note')).toBeNull();
});

test('news is told in the layer in front, and stays when that closes', async () => {
  const App = ({ sheets }: { sheets: 0 | 1 | 2 }) => (
    <>
      <View testID="page">
        <Toasts />
      </View>
      <BottomSheet visible={sheets > 0} onClose={() => {}} title="first">
        <BottomSheet visible={sheets > 1} onClose={() => {}} title="second" />
      </BottomSheet>
    </>
  );
  const { rerender } = await render(<App sheets={2} />);
  await act(async () => showToast('signed'));
  const told = () => screen.getAllByText('signed');
  // The page and both sheets could each tell the message, but it may stand on screen just once.
  expect(told()).toHaveLength(1);
  expect(within(screen.getByLabelText('second')).getByText('signed')).toBeTruthy();
  await rerender(<App sheets={1} />);
  expect(within(screen.getByLabelText('first')).getByText('signed')).toBeTruthy();
  await rerender(<App sheets={0} />);
  expect(within(screen.getByTestId('page')).getByText('signed')).toBeTruthy();
});
