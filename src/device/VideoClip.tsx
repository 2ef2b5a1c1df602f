import { useEventListener } from 'expo';
import { type VideoPlayer, useVideoPlayer, VideoView } from 'expo-video';
import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { StyleSheet } from 'react-native';

export type ClipControls = {
  /** In seconds. */
  position(): number;
  restart(): void;
  /** Resolves once full screen is left, or the clip is gone. */
  enterFullScreen(): Promise<void>;
};

type Props = {
  ref?: Ref<ClipControls>;
  /** Another clip needs another `key`. */
  uri: string;
  playing: boolean;
  muted: boolean;
  loop?: boolean;
  /** Shows the whole picture; else it fills its place. */
  whole?: boolean;
  onReady?: () => void;
  onFail?: () => void;
  /** In seconds, some twenty times a second while it plays. */
  onProgress?: (position: number, duration: number) => void;
  onEnd?: (position: number, duration: number) => void;
};

const PROGRESS_EVERY_S = 0.05;

const apply = (player: VideoPlayer, { playing, muted }: { playing: boolean; muted: boolean }) => {
  player.muted = muted;
  if (playing) player.play();
  else player.pause();
};

/** A video without controls, over the whole of its place. */
export function VideoClip({
  ref,
  uri,
  playing,
  muted,
  loop = false,
  whole = false,
  onReady,
  onFail,
  onProgress,
  onEnd,
}: Props) {
  const source = { uri, useCaching: uri.startsWith('http') };
  const player = useVideoPlayer(source, (created) => {
    created.loop = loop;
    created.timeUpdateEventInterval = onProgress ? PROGRESS_EVERY_S : 0;
  });
  const view = useRef<VideoView>(null);
  /** Set while full screen is open. */
  const left = useRef<(() => void) | null>(null);
  const leave = () => {
    left.current?.();
    left.current = null;
  };
  useEffect(() => leave, []);
  useEffect(() => apply(player, { playing, muted }), [player, playing, muted]);

  useEventListener(player, 'statusChange', ({ status }) => {
    if (status === 'readyToPlay') onReady?.();
    if (status === 'error') onFail?.();
  });
  useEventListener(player, 'timeUpdate', ({ currentTime }) => {
    if (player.duration > 0) onProgress?.(currentTime, player.duration);
  });
  useEventListener(player, 'playToEnd', () => {
    // Its window would keep this player, and hide what comes next. Later the phone does not listen.
    if (left.current) view.current?.exitFullscreen().catch(leave);
    onEnd?.(player.currentTime, player.duration);
  });
  useImperativeHandle(ref, () => ({
    position: () => player.currentTime,
    restart: () => player.replay(),
    enterFullScreen() {
      leave();
      return new Promise((resolve) => {
        left.current = resolve;
        view.current?.enterFullscreen().catch(leave);
      });
    },
  }));

  return (
    <VideoView
      ref={view}
      player={player}
      nativeControls={false}
      contentFit={whole ? 'contain' : 'cover'}
      // Follows the screen that is dragged away, which the default one does not.
      surfaceType="textureView"
      fullscreenOptions={{ enable: true, orientation: 'landscape', autoExitOnRotate: true }}
      onFullscreenExit={leave}
      style={StyleSheet.absoluteFill}
    />
  );
}
