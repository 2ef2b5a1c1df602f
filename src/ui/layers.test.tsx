/*
 * Checks which layers show when several want to at once, first in a plain render and then under a
 * navigator. `App` can ask for each layer that comes up by itself and for one opened sheet; the
 * tests change what is due and compare the names that `shown` finds.
 */
import { act, render, screen } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { useBioLockStore } from '@/session/appLock';

import { ByItself, screenLayout, useOpened } from './layers';

/**
 * Inside `ByItself` this sheet belongs to that layer and does not queue as an opened one; on its
 * own it does.
 */
const Sheet = ({ name, visible = true }: { name: string; visible?: boolean }) =>
  useOpened(visible) && <Text>{name}</Text>;

type Due = { [Layer in 'advice' | 'password' | 'announcement' | 'contract' | 'invoices']?: true };

/**
 * The least pressing layers are drawn first, so the drawing order cannot be what makes the most
 * pressing one win.
 */
const App = ({ due, sheet = false }: { due: Due; sheet?: boolean }) => (
  <>
    {(['invoices', 'contract', 'announcement', 'password', 'advice'] as const).map((layer) => (
      <ByItself key={layer} layer={layer} due={!!due[layer]}>
        {(visible) => visible && <Sheet name={layer} />}
      </ByItself>
    ))}
    <Sheet name="sheet" visible={sheet} />
  </>
);
const shown = () =>
  screen
    // Layers lie over all screens, also those of a covered one.
    .queryAllByText(/./, { includeHiddenElements: true })
    .map((text) => text.props.children);

// The store outlives a test, and the first one leaves it locked.
beforeEach(() => useBioLockStore.setState({ locked: false }));

test('one layer at a time, the most pressing first', async () => {
  const everything: Due = {
    ...{ advice: true, password: true, announcement: true, contract: true, invoices: true },
  };
  const { rerender } = await render(<App due={everything} sheet />);
  expect(shown()).toEqual(['advice']);
  await rerender(<App due={{ ...everything, advice: undefined }} sheet />);
  expect(shown()).toEqual(['password']);
  // An opened sheet has place 2 and the announcement 3, so the announcement waits until the sheet
  // closes.
  await rerender(<App due={{ announcement: true, contract: true, invoices: true }} sheet />);
  expect(shown()).toEqual(['sheet']);
  await rerender(<App due={{ announcement: true, contract: true, invoices: true }} />);
  expect(shown()).toEqual(['announcement']);
  // Both have place 4 and neither is lower, so they show together, in the order in which `App`
  // draws them.
  await rerender(<App due={{ contract: true, invoices: true }} />);
  expect(shown()).toEqual(['invoices', 'contract']);
  await act(async () => useBioLockStore.setState({ locked: true }));
  await rerender(<App due={{ contract: true, invoices: true }} sheet />);
  expect(shown()).toEqual([]);
});

test('a screen that opens above hides what lies over the one below, until it closes', async () => {
  await renderRouter({
    _layout: () => <Stack screenLayout={screenLayout} />,
    index: () => <App due={{ announcement: true }} sheet />,
    login: () => <Sheet name="its own sheet" />,
  });
  expect(shown()).toEqual(['sheet']);
  // The first screen stays mounted but loses the focus, so its layers withdraw and the new sheet
  // need not wait. Going back makes them wanted again.
  await act(async () => router.push('/login'));
  expect(shown()).toEqual(['its own sheet']);
  await act(async () => router.back());
  expect(shown()).toEqual(['sheet']);
});
