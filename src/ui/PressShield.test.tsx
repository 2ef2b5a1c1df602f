import { act, render, screen, userEvent } from '@testing-library/react-native';
import { useState } from 'react';
import { type GestureResponderEvent, Text } from 'react-native';

import { ok } from '@/data/result';

import { BottomSheet } from './BottomSheet';
import { notePress, rootPresses, shieldFinger } from './PressShield';
import { useOneAction } from './useOneAction';
import { useOpen } from './useOpen';

jest.mock('expo-router', () => ({ useRouter: () => ({ push: () => {} }) }));
jest.useFakeTimers();

function Payments() {
  const [open, setOpen] = useState(false);
  const openScreen = useOpen();
  const { run } = useOneAction({ reload: async () => {} });
  return (
    <>
      <Text onPress={() => setOpen(true)}>a sheet comes up</Text>
      <Text onPress={() => openScreen('/')}>a screen opens</Text>
      <Text onPress={() => run('confirm', async () => ok(null))}>a list is read again</Text>
      <BottomSheet visible={open} onClose={() => {}} />
    </>
  );
}

const root = rootPresses;
const isRefused = (pageX: number, pageY: number) =>
  root.onStartShouldSetResponderCapture({ nativeEvent: { pageX, pageY } } as GestureResponderEvent);

const after = (time: number) => act(async () => jest.advanceTimersByTime(time));

test.each(['a sheet comes up', 'a screen opens', 'a list is read again'])(
  'for a second, or two, no press hits what has taken the place of a button when %s',
  async (change) => {
    await render(<Payments />);
    notePress({ pageX: 200, pageY: 500 });
    await userEvent.setup().press(screen.getByText(change));
    expect([isRefused(210, 490), isRefused(210, 440)]).toEqual([true, false]);
    await after(900);
    root.onResponderRelease();
    await after(900);
    expect(isRefused(200, 500)).toBe(true);
    // Whoever goes on means what lies there now.
    root.onResponderRelease();
    await after(100);
    expect(isRefused(200, 500)).toBe(false);
  },
);

test('what is there at once may be pressed sooner, also after an impatient press', async () => {
  notePress({ pageX: 200, pageY: 500 });
  shieldFinger(undefined, 0, 600);
  await after(500);
  root.onResponderRelease();
  await after(500);
  expect(isRefused(200, 500)).toBe(true);
  await after(100);
  expect(isRefused(200, 500)).toBe(false);
});
