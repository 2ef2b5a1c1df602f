import { act, render, screen, userEvent } from '@testing-library/react-native';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import { ok } from '@/data/result';

import { BottomSheet } from './BottomSheet';
import { notePress, PressShield } from './PressShield';
import { useOneAction } from './useOneAction';
import { useOpen } from './useOpen';

jest.mock('expo-router', () => ({ useRouter: () => ({ push: () => {} }) }));
jest.useFakeTimers();

function Payments() {
  const [open, setOpen] = useState(false);
  const openScreen = useOpen();
  // Meanwhile the finger is elsewhere.
  const { run } = useOneAction({ reload: async () => notePress({ pageX: 0, pageY: 0 }) });
  return (
    <>
      <Text onPress={() => setOpen(true)}>a sheet comes up</Text>
      <Text onPress={() => openScreen('/')}>a screen opens</Text>
      <Text onPress={() => run('confirm', async () => ok(null))}>a list is read again</Text>
      <BottomSheet visible={open} onClose={() => {}} />
      <PressShield />
    </>
  );
}

const shieldTops = () =>
  screen.container
    .queryAll(({ props }) => props.tabIndex === -1)
    .map(({ props }) => StyleSheet.flatten(props.style).top);

test.each(['a sheet comes up', 'a screen opens', 'a list is read again'])(
  'for a second no press hits what has taken the place of a button when %s',
  async (change) => {
    await render(<Payments />);
    notePress({ pageX: 200, pageY: 500 });
    await userEvent.setup().press(screen.getByText(change));
    expect(shieldTops()).toContain(470);
    await act(async () => jest.advanceTimersByTime(1000));
    expect(shieldTops()).toEqual([]);
  },
);
