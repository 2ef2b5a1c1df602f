/*
 * Checks that pages photographed for a signed contract are still there after another screen has
 * covered the sheet and gone again.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';

import '@/i18n';
import type { Contract } from '@/data/contracts';
import { takePhoto } from '@/device/camera';
import { type Load, screenLayout } from '@/ui';

import type { ChildDetail } from '../childFacts';
import type { ChildInfos } from '../childInfos';

import { InfosSheet } from './InfosSheet';

jest.mock('@/device/camera');

test('the photographed pages of a contract wait while another screen is in front', async () => {
  // The camera is mocked and gives one page at once.
  jest.mocked(takePhoto).mockResolvedValue([{ uri: 'page.jpg' }]);
  const contract = { id: 'c', status: 'envoye' } as Contract;
  const data: ChildInfos = { contract, services: [], authorizations: [] };
  // A real stack with two routes is needed: pushing the second leaves the first mounted
  // underneath, which is the situation under test.
  await renderRouter({
    _layout: () => <Stack screenLayout={screenLayout} />,
    index: () => (
      <InfosSheet
        visible
        child={{ id: 'a', first_name: 'Adam', status: 'actif' } as ChildDetail}
        infos={{ data, error: null } as Load<ChildInfos>}
        onClose={() => {}}
        onOpen={() => {}}
        reload={async () => {}}
      />
    ),
    notifications: () => null,
  });
  // Goes from the upload button to the camera; `findByText` waits for the photographed page to
  // show up.
  await fireEvent.press(screen.getByText('Uploader contrat signé papier'));
  await fireEvent.press(screen.getByText('Caméra'));
  await screen.findByText('Photo');

  // The page must be out of sight behind the other screen and return without a second photograph.
  await act(async () => router.push('/notifications'));
  expect(screen.queryByText('Photo')).toBeNull();
  await act(async () => router.back());
  expect(screen.getByText('Photo')).toBeOnTheScreen();
});
