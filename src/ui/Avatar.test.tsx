import { act, render, screen } from '@testing-library/react-native';

import { signGalleryUrl } from '@/data/gallery';

import { Avatar } from './Avatar';

jest.mock('@/data/gallery', () => ({
  cachedGalleryUrl: () => null,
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
  const sign: Record<string, (address: string) => Promise<void>> = {};
  jest.mocked(signGalleryUrl).mockImplementation(
    (path) =>
      new Promise((resolve) => {
        sign[path!] = (address) => act(async () => resolve(address));
      }),
  );

  await render(<Avatar uri="ada.jpg" initials="A" />);
  await screen.rerender(<Avatar uri="bela.jpg" initials="B" />);
  await sign['ada.jpg']!('signed ada');
  expect(screen.queryByText('signed ada')).toBeNull();
  screen.getByText('B', { includeHiddenElements: true });

  await sign['bela.jpg']!('signed bela');
  screen.getByText('signed bela');
  await screen.rerender(<Avatar uri="cleo.jpg" initials="C" />);
  expect(screen.queryByText('signed bela')).toBeNull();
  screen.getByText('C', { includeHiddenElements: true });
});
