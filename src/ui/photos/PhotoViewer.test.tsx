/*
 * Draws the viewer at the second of three photos, then swaps the list twice to see that the
 * counter and the index given to `onRemove` follow the same photo.
 */
import { render, screen, userEvent } from '@testing-library/react-native';

import '@/i18n';

import PhotoViewer from './PhotoViewer';

// Its gestures need the phone.
jest.mock('react-native-gesture-handler', () => ({}));
// Neither empty mock is drawn, because the viewer is rendered here without `zoomable`.
jest.mock('./ZoomableImage', () => ({}));

test('the photo in sight stays there when others come or go before it', async () => {
  const remove = jest.fn();
  const viewer = (...photos: string[]) => (
    <PhotoViewer visible photos={photos} initialIndex={1} onClose={() => {}} onRemove={remove} />
  );
  const { rerender } = await render(viewer('kite', 'slide', 'bubbles'));
  screen.getByText('2 / 3');
  await rerender(viewer('slide', 'bubbles'));
  screen.getByText('1 / 2');
  await rerender(viewer('new', 'newer', 'slide', 'bubbles'));
  screen.getByText('3 / 4');
  await userEvent.press(screen.getByLabelText('Supprimer'));
  expect(remove).toHaveBeenCalledWith(2);
});
