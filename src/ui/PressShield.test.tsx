/*
 * Checks where and for how long presses are refused after something has changed under the finger.
 * Each test notes a press by hand, causes the change, moves the faked time on and asks the root's
 * handler about single points. The shield is state of its module, shared by the tests, so each one
 * goes on until its own press has been noted and judged afresh.
 */
import { act, render, screen, userEvent } from '@testing-library/react-native';
import { useState } from 'react';
import { type GestureResponderEvent, Text } from 'react-native';

import { ok } from '@/data/result';

import { BottomSheet } from './BottomSheet';
import { notePress, rootPresses, shieldFinger } from './PressShield';
import { useOneAction } from './useOneAction';
import { useOpen } from './useOpen';

// Opening a screen leads nowhere here, so `Payments` stays mounted.
jest.mock('expo-router', () => ({ useRouter: () => ({ push: () => {} }) }));
jest.useFakeTimers();

/**
 * Three ways in which something else comes to lie where the button was.
 */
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
/**
 * Stands for the start of a touch; `onResponderRelease` stands for its end.
 */
const isRefused = (pageX: number, pageY: number) =>
  root.onStartShouldSetResponderCapture({ nativeEvent: { pageX, pageY } } as GestureResponderEvent);

const after = (time: number) => act(async () => jest.advanceTimersByTime(time));

test.each(['a sheet comes up', 'a screen opens', 'a list is read again'])(
  'for a second, or two, no press hits what has taken the place of a button when %s',
  async (change) => {
    await render(<Payments />);
    notePress({ pageX: 200, pageY: 500 });
    await userEvent.setup().press(screen.getByText(change));
    // The covered square is 60 wide around (200, 500), so it begins at 470: 490 lies in it, 440
    // above.
    expect([isRefused(210, 490), isRefused(210, 440)]).toEqual([true, false]);
    await after(900);
    // Starts the second anew at 900, so it ends at 1900 and a press at 1800 is still refused.
    root.onResponderRelease();
    await after(900);
    expect(isRefused(200, 500)).toBe(true);
    // Whoever goes on means what lies there now.
    root.onResponderRelease();
    // The release at 1800 has prolonged nothing: 1900 is the end set by the first one.
    await after(100);
    expect(isRefused(200, 500)).toBe(false);
  },
);

test('what is there at once may be pressed sooner, also after an impatient press', async () => {
  notePress({ pageX: 200, pageY: 500 });
  // `undefined` lets the default stand, the place just noted; null would lift the shield. The
  // release at 500 moves the end to 500 + 600 = 1100.
  shieldFinger(undefined, 0, 600);
  await after(500);
  root.onResponderRelease();
  await after(500);
  expect(isRefused(200, 500)).toBe(true);
  await after(100);
  expect(isRefused(200, 500)).toBe(false);
});

type RowProps = { reload: () => Promise<void> };

function Row({ reload }: RowProps) {
  // The reload takes away the very row whose action is running.
  const { run } = useOneAction({ reload, rowsLeave: true });
  const answer = (time: number) => async () => {
    await new Promise((resolve) => setTimeout(resolve, time));
    return ok(null);
  };
  return (
    <>
      <Text onPress={() => run('confirm', answer(0))}>answered at once</Text>
      <Text onPress={() => run('confirm', answer(2000))}>answered after 2 s</Text>
    </>
  );
}

/** With one row, which leaves once it is answered. */
function List({ sheet = false }) {
  const [rows, setRows] = useState(1);
  return (
    <>
      {rows > 0 && <Row reload={async () => setRows(0)} />}
      <BottomSheet visible={sheet} onClose={() => {}} />
    </>
  );
}

async function answerRow(answered: string) {
  // Must come first: without a place `shieldList` covers nothing, and its wait is counted from
  // this time.
  notePress({ pageX: 200, pageY: 500 });
  await userEvent.setup().press(screen.getByText(answered));
}

// The last number is the wait, the larger of 450 and what is left of 850 since the press: all 850
// at once, but 450 after 2 s, when nothing is left.
test.each([
  ['answered at once', 0, 850],
  ['answered after 2 s', 2000, 450],
])(
  'below its header, a list that a row has left takes no press until that was seen: %s',
  async (answered, wait, time) => {
    await render(<List />);
    await answerRow(answered);
    await after(wait);
    expect(screen.queryByText(answered)).toBeNull();
    // The middle point is far from the finger, yet covered with the whole list. The last one is in
    // the header, above the top of min(100, 470) = 100.
    expect([isRefused(200, 500), isRefused(20, 700), isRefused(20, 60)]).toEqual([
      true,
      true,
      false,
    ]);
    await after(time - 50);
    // Unlike under a finger's shield, this release gains no time: 50 ms later the list is free.
    root.onResponderRelease();
    expect(isRefused(200, 500)).toBe(true);
    await after(50);
    expect(isRefused(200, 500)).toBe(false);
  },
);

// `sheets` holds the states one after the other: whether a sheet is open, or null once the list is
// gone.
test.each([
  { when: 'the list was left', sheets: [false, null], refused: false },
  { when: 'a sheet lies over the list', sheets: [false, true], refused: false },
  { when: 'that sheet was closed again', sheets: [false, true, false], refused: true },
  {
    when: 'the next sheet has followed the answered one',
    sheets: [true, false, true],
    refused: false,
  },
])('after a late answer presses are refused: $refused, when $when', async ({ sheets, refused }) => {
  const shown = (sheet?: boolean | null) => (sheet === null ? <></> : <List sheet={sheet} />);
  const [first, ...others] = sheets;
  const { rerender } = await render(shown(first));
  await answerRow('answered after 2 s');
  await after(500);
  // All changes fall at 500, before the answer at 2000. A sheet that came up after the press keeps
  // `shieldList` from covering anything; closing it sets that time back to 0, and the list is
  // covered again.
  for (const next of others) await rerender(shown(next));
  await after(1500);
  expect(isRefused(200, 500)).toBe(refused);
});
