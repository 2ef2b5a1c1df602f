/*
 * Mounts the hook in a real tab route and drives it with contractId parameters, as a tapped notice
 * would, closing the popup after each.
 */
import { act, fireEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';

import { type ContractOfChild, markContractPopupShown } from '@/data/contracts';
import { ok } from '@/data/result';

import { useContractPopup } from './useContractPopup';

jest.mock('@/data/contracts', () => ({
  ...jest.requireActual('@/data/contracts'),
  markContractPopupShown: jest.fn(),
}));

/**
 * Both were shown just now, so neither comes up by itself and the screen starts at 'none'.
 */
const contracts = ['lina', 'adam'].map(
  (id) => ({ id, status: 'envoye', last_popup_shown_at: new Date().toISOString() }) as never,
) as ContractOfChild[];

function Home() {
  const { shown, visible, hide } = useContractPopup(contracts);
  return <Text onPress={hide}>{visible ? shown!.id : 'none'}</Text>;
}

test('a contract that was put off today comes up at each tap on its notice', async () => {
  jest.mocked(markContractPopupShown).mockResolvedValue(ok(null));
  const Layout = () => (
    <Tabs>
      <Tabs.Screen name="index" />
    </Tabs>
  );
  await renderRouter({ '(tabs)/_layout': Layout, '(tabs)/index': Home });
  screen.getByText('none');
  // The repeated 'adam' matters: the second push is only a change because the hook clears the
  // parameter after showing a named contract.
  for (const id of ['adam', 'adam', 'lina']) {
    await act(async () => router.push({ pathname: '/(tabs)', params: { contractId: id } }));
    await fireEvent.press(screen.getByText(id));
    screen.getByText('none');
  }
});
