import { act, userEvent } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { useState } from 'react';
import { Text } from 'react-native';

import { failed, ok, type Result } from '@/data/result';

import { LoadScroll } from './LoadStates';
import { Toasts } from './Toast';
import { useLoad } from './useLoad';

type Request = { classId: string; answer: (result: Result<string[]>) => Promise<void> };

/** Every request waits here until the test answers it. */
let requests: Request[];
const request = (index: number) => requests[index]!;

const fetchChildren = (classId: string) =>
  new Promise<Result<string[]>>((resolve) => {
    requests.push({ classId, answer: (result) => act(async () => resolve(result)) });
  });

function Children() {
  const [classId, openClass] = useState('bees');
  const children = useLoad(() => fetchChildren(classId), [classId]);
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
    </>
  );
}

const press = (text: string) => userEvent.press(screen.getByText(text));
const pull = () => screen.getByTestId('list').props.refreshControl.props;
const skeleton = () => screen.queryByText('skeleton', { includeHiddenElements: true });

beforeEach(async () => {
  requests = [];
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
  screen.getByText('Hors connexion');
  expect(screen.queryByText('nobody')).toBeNull();

  await press('Réessayer');
  expect(skeleton()).toBeTruthy();
  await request(1).answer(ok([]));
  screen.getByText('nobody');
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
  expect(requests).toHaveLength(1);
  await act(async () => router.back());
  await request(1).answer(ok(['Ada', 'Bela']));
  screen.getByText('bees: Ada, Bela');
});

test('only the newest request counts, whatever order the answers come in', async () => {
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

  await request(1).answer(ok(['a late bee']));
  expect(skeleton()).toBeTruthy();
  await request(2).answer(ok(['Anton']));
  screen.getByText('ants: Anton');
});

test('an answer that was asked for before a change does not undo it', async () => {
  await request(0).answer(ok(['Ada']));
  await press('reload');
  await press('add Bela');
  await request(1).answer(ok(['Ada']));
  screen.getByText('bees: Ada, Bela');
});
