import { type ComponentProps, useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';

import type * as phone from './VideoClip';

type Props = ComponentProps<typeof phone.VideoClip>;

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
  const view = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const video = view.current!;
    // A browser refuses sound before the first press, and interrupts a start that comes too early.
    if (playing) video.play().catch(() => {});
    else video.pause();
  }, [playing]);

  const report = useEffectEvent(() => {
    // The last tick can come when the clip has left the page.
    const { currentTime = 0, duration = 0 } = view.current ?? {};
    if (duration > 0) onProgress?.(currentTime, duration);
  });
  useEffect(() => {
    if (!playing) return;
    // Browsers tell the time four times a second only.
    const timer = setInterval(report, 50);
    return () => clearInterval(timer);
  }, [playing]);

  useImperativeHandle(ref, () => ({
    position: () => view.current!.currentTime,
    restart() {
      view.current!.currentTime = 0;
    },
    enterFullScreen: () => view.current!.requestFullscreen().catch(() => {}),
  }));

  return (
    <video
      ref={view}
      src={uri}
      muted={muted}
      loop={loop}
      playsInline
      onCanPlay={onReady}
      onError={onFail}
      onEnded={({ currentTarget: { currentTime, duration } }) => onEnd?.(currentTime, duration)}
      style={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        objectFit: whole ? 'contain' : 'cover',
      }}
    />
  );
}
