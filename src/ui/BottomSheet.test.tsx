import { act, render, screen, userEvent } from '@testing-library/react-native';
import { useState } from 'react';
import { TextInput } from 'react-native';

import '@/i18n';
import { useBioLockStore } from '@/session/appLock';

import { BottomSheet } from './BottomSheet';

function NoteSheet() {
  const [open, setOpen] = useState(true);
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

  const [, closeButton] = screen.getAllByRole('button', { name: 'Fermer' });
  await userEvent.press(closeButton!);
  await lock(true);
  await lock(false);
  expect(screen.queryByText('Note')).toBeNull();
});
