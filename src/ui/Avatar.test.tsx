/*
 * Checks that an avatar goes by the picture it is asked for now, however late an address arrives.
 * The gallery module is replaced by functions whose answers each test decides, and the image by a
 * text of its source, so a picture on screen can be found by its address.
 */
import { act, render, screen } from '@testing-library/react-native';

import { cachedGalleryUrl, signGalleryUrl } from '@/data/gallery';

import { Avatar } from './Avatar';

jest.mock('@/data/gallery', () => ({
  cachedGalleryUrl: jest.fn(() => null),
  galleryPicture: (address: string) => address,
  signGalleryUrl: jest.fn(),
}));
jest.mock('expo-image', () => ({
  Image: ({ source }: { source: string }) => {
    const { Text } = jest.requireActual('react-native');
    return <Text>{source}</Text>;
  },
}));

test('the picture of an earlier person never stands beside a later one', async () => {
  // Holds the answer of each request under its path, so that the test can let them come in any
  // order.
  const sign: Record<string, (address: string) => Promise<void>> = {};
  jest.mocked(signGalleryUrl).mockImplementation(
    (path) =>
      new Promise((resolve) => {
        sign[path!] = (address) => act(async () => resolve(address));
      }),
  );

  await render(<Avatar uri="ada.jpg" initials="A" />);
  await screen.rerender(<Avatar uri="bela.jpg" initials="B" />);
  // By now the avatar asks for "bela.jpg", so this late answer has to be dropped.
  await sign['ada.jpg']!('signed ada');
  expect(screen.queryByText('signed ada')).toBeNull();
  // The initials are hidden from screen readers, and a plain query would pass over them.
  screen.getByText('B', { includeHiddenElements: true });

  await sign['bela.jpg']!('signed bela');
  screen.getByText('signed bela');
  await screen.rerender(<Avatar uri="cleo.jpg" initials="C" />);
  expect(screen.queryByText('signed bela')).toBeNull();
  screen.getByText('C', { includeHiddenElements: true });
});

test('a picture whose address becomes known while it is drawn is shown', async () => {
  jest.mocked(signGalleryUrl).mockResolvedValue('signed dina');
  jest.mocked(cachedGalleryUrl).mockReturnValueOnce(null).mockReturnValue('signed dina');
  await render(<Avatar uri="dina.jpg" initials="D" />);
  await screen.findByText('signed dina');
});
