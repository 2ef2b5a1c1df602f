/*
 * Tests `useLoad` through a small screen in a real router, together with the scroll view, sheet
 * and toasts it works with. Each load leaves a request in `requests`, in the order of asking, and
 * stays open until the test answers it by its index. So a test decides when and in which order
 * answers arrive, and the length of the list shows whether the screen asked again.
 */
import { act, userEvent } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { useState } from 'react';
import { AppState, type AppStateStatus, Text } from 'react-native';

import { failed, ok, type Result } from '@/data/result';

import { BottomSheet } from './BottomSheet';
import { LoadScroll } from './LoadStates';
import { showToast, Toasts } from './Toast';
import { useLoad } from './useLoad';
import { useOneAction } from './useOneAction';

type Request = { classId: string; answer: (result: Result<string[]>) => Promise<void> };

/** Every request waits here until the test answers it. */
let requests: Request[];
const request = (index: number) => requests[index]!;

const fetchChildren = (classId: string) =>
  new Promise<Result<string[]>>((resolve) => {
    // Resolving inside `act` lets React draw the outcome before the awaited `answer` returns, so
    // the tests can look at the screen straight after it.
    requests.push({ classId, answer: (result) => act(async () => resolve(result)) });
  });

/**
 * Offers each way to set off or change a load as a text to press. The save in the sheet always
 * fails with NO_ANSWER, the case in which nobody knows whether it was carried out.
 */
function Children() {
  const [classId, openClass] = useState('bees');
  const children = useLoad(() => fetchChildren(classId), [classId]);
  const [open, setOpen] = useState(false);
  const { run } = useOneAction();
  return (
    <>
      <LoadScroll
        testID="list"
        load={children}
        skeleton={<Text>skeleton</Text>}
        empty={<Text>nobody</Text>}
      >
        {(names) => <Text>{`${classId}: ${names.join(', ')}`}</Text>}
      </LoadScroll>
      <Text onPress={() => openClass('ants')}>open the ants</Text>
      <Text onPress={children.reload}>reload</Text>
      <Text onPress={() => children.update((names) => [...names, 'Bela'])}>add Bela</Text>
      <Text onPress={() => setOpen(true)}>open a sheet</Text>
      <BottomSheet visible={open} onClose={() => setOpen(false)}>
        <Text onPress={() => run('save', async () => failed('NO_ANSWER'))}>save</Text>
      </BottomSheet>
    </>
  );
}

const press = (text: string) => userEvent.press(screen.getByText(text));
/**
 * Reads the props anew at each call, as `refreshing` changes from one drawing to the next.
 */
const pull = () => screen.getByTestId('list').props.refreshControl.props;
/**
 * The option finds the skeleton even when it is hidden from screen readers.
 */
const skeleton = () => screen.queryByText('skeleton', { includeHiddenElements: true });

/**
 * Filled by the replaced `addEventListener` below. It is not emptied between tests: a listener
 * leaves only through its own `remove`.
 */
const listeners = new Set<(state: AppStateStatus) => void>();
/** The phone sleeps, and is taken up again. */
const sleepAndWake = () =>
  act(async () => {
    for (const state of ['background', 'active'] as const) {
      for (const changed of listeners) changed(state);
    }
  });

beforeEach(async () => {
  requests = [];
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, changed) => {
    listeners.add(changed);
    return { remove: () => listeners.delete(changed) } as never;
  });
  // The toasts stand beside the stack and not in a screen, and the second route exists to cover
  // the first one.
  await renderRouter({
    _layout: () => (
      <>
        <Stack />
        <Toasts />
      </>
    ),
    index: Children,
    login: () => <Text>another screen</Text>,
  });
});

test('a failed first load shows the error, and its retry loads again', async () => {
  expect(skeleton()).toBeTruthy();
  await request(0).answer(failed('Failed to fetch'));
  // `getByText` throws when it finds nothing, so a call on its own line is already a check.
  screen.getByText('Hors connexion');
  // A failure must not pass for an empty list.
  expect(screen.queryByText('nobody')).toBeNull();

  await press('Réessayer');
  expect(skeleton()).toBeTruthy();
  await request(1).answer(ok([]));
  screen.getByText('nobody');
});

test('a load without an answer in time speaks of no saving', async () => {
  const told = "La réponse n'est pas arrivée. Réessayez.";
  await request(0).answer(failed('Error: NO_ANSWER'));
  screen.getByText(told);
  await press('Réessayer');
  await request(1).answer(ok(['Ada']));
  // Makes sure the text is gone, so that finding it again below can only come from the failed
  // pull.
  expect(screen.queryByText(told)).toBeNull();
  await act(async () => pull().onRefresh());
  await request(2).answer(failed('Error: NO_ANSWER'));
  screen.getByText(told);
});

test('a pull asks again; when that fails, the list stays and a toast says so', async () => {
  await request(0).answer(ok(['Ada']));
  await act(async () => pull().onRefresh());
  expect(pull().refreshing).toBe(true);

  await request(1).answer(failed('Failed to fetch'));
  expect(pull().refreshing).toBe(false);
  screen.getByText('bees: Ada');
  screen.getByText('Hors connexion');
});

test('the screen loads anew each time it comes back into sight', async () => {
  await request(0).answer(ok(['Ada']));
  await act(async () => router.push('/login'));
  // Being covered asks for nothing; only the return does.
  expect(requests).toHaveLength(1);
  await act(async () => router.back());
  await request(1).answer(ok(['Ada', 'Bela']));
  screen.getByText('bees: Ada, Bela');
});

test('the screen in sight loads anew when the phone wakes up, others when they are seen', async () => {
  await request(0).answer(ok(['Ada']));
  await sleepAndWake();
  await request(1).answer(ok(['Bela']));
  screen.getByText('bees: Bela');
  await act(async () => router.push('/login'));
  await sleepAndWake();
  // The two are the first load and the first waking. The second waking found the screen covered
  // and added none.
  expect(requests).toHaveLength(2);
});

test('after a save without an answer the screen loads anew when the sheet closes, until it is answered', async () => {
  const close = () => userEvent.press(screen.getByLabelText('Fermer'));
  await request(0).answer(ok(['Ada']));
  await press('open a sheet');
  await close();
  // Closing a sheet in which nothing was saved does not load.
  expect(requests).toHaveLength(1);

  await press('open a sheet');
  await press('save');
  expect(requests).toHaveLength(1);
  await close();
  // This reload fails, so the doubt about the save remains and the next closing asks again. After
  // request 2 is answered, a further closing asks for nothing, which leaves three requests.
  await request(1).answer(failed('Failed to fetch'));
  await press('open a sheet');
  await close();
  await request(2).answer(ok(['Bela']));
  screen.getByText('bees: Bela');
  await press('open a sheet');
  await close();
  expect(requests).toHaveLength(3);
});

test('a reload that nobody asked for does not cover what an action has just told', async () => {
  await request(0).answer(ok(['Ada']));
  await act(async () => showToast('2 of 6 photos'));
  await sleepAndWake();
  await request(1).answer(failed('Failed to fetch'));
  screen.getByText('2 of 6 photos');
  // A pull is the user's own wish, so its failure may replace the toast that the failure after
  // waking had to leave alone.
  await act(async () => pull().onRefresh());
  await request(2).answer(failed('Failed to fetch'));
  screen.getByText('Hors connexion');
});

test('only the newest request counts, whatever order the answers come in', async () => {
  // Pressed while request 0 is still open, so two requests are under way and the newer one is
  // answered first.
  await press('reload');
  await request(1).answer(ok(['new']));
  await request(0).answer(ok(['old']));
  screen.getByText('bees: new');
});

test("a class never shows an earlier one's children", async () => {
  await request(0).answer(ok(['Ada']));
  await press('reload');
  await press('open the ants');
  expect(skeleton()).toBeTruthy();
  expect(requests.map(({ classId }) => classId)).toEqual(['bees', 'bees', 'ants']);

  // Answers the reload of the bees after the change of class: it must neither show its names nor
  // end the skeleton.
  await request(1).answer(ok(['a late bee']));
  expect(skeleton()).toBeTruthy();
  await request(2).answer(ok(['Anton']));
  screen.getByText('ants: Anton');
});

test('an answer that was asked for before a change does not undo it', async () => {
  await request(0).answer(ok(['Ada']));
  await press('reload');
  await press('add Bela');
  // This answer lacks Bela, because it was asked for before she was added. Taking it over would
  // remove her from the list.
  await request(1).answer(ok(['Ada']));
  screen.getByText('bees: Ada, Bela');
});
