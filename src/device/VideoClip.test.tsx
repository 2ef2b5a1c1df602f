/*
 * Checks the order in which a clip leaves full screen, reports its end and settles its promise.
 * The mocked player keeps the listeners and the mocked view logs its calls, so the test can fire
 * events by hand and compare one shared log.
 */
import { render } from '@testing-library/react-native';
import type { ComponentProps, Ref } from 'react';
import type { VideoView } from 'expo-video';

import { type ClipControls, VideoClip } from './VideoClip';

const mockDone: string[] = [];
const mockHeard = new Map<string, () => void>();
let mockView: ComponentProps<typeof VideoView>;

jest.mock('expo-video', () => {
  const player = {
    play() {},
    pause() {},
    addListener(event: string, listener: () => void) {
      mockHeard.set(event, listener);
      return { remove() {} };
    },
  };
  // Required in here because `jest.mock` is hoisted above the imports.
  const { useImperativeHandle } = jest.requireActual<typeof import('react')>('react');
  return {
    useVideoPlayer: () => player,
    VideoView({ ref, ...props }: typeof mockView & { ref: Ref<unknown> }) {
      mockView = props;
      useImperativeHandle(ref, () => ({
        enterFullscreen: async () => void mockDone.push('enter'),
        exitFullscreen: async () => void mockDone.push('exit'),
      }));
      return null;
    },
  };
});

test('a clip that ends leaves full screen before the next one plays', async () => {
  const ref: { current: ClipControls | null } = { current: null };
  const clip = await render(
    <VideoClip ref={ref} uri="a" playing muted onEnd={() => mockDone.push('end')} />,
  );
  const end = () => mockHeard.get('playToEnd')!();
  const open = () => void ref.current!.enterFullScreen().then(() => mockDone.push('left'));
  // Waits for pending promise callbacks, then empties the log, so each check sees only what is
  // new.
  const done = async () => {
    await new Promise(process.nextTick);
    return mockDone.splice(0);
  };

  end();
  expect(await done()).toEqual(['end']);
  open();
  end();
  // No 'left' yet: the promise waits for the view's own exit event, fired next.
  expect(await done()).toEqual(['enter', 'exit', 'end']);
  mockView.onFullscreenExit!();
  expect(await done()).toEqual(['left']);
  open();
  await clip.unmount();
  // Unmounting settles the promise without calling `exitFullscreen`.
  expect(await done()).toEqual(['enter', 'left']);
});
