/*
 * Does the phone's video work with a video element and a canvas, as far as a browser can.
 * Compressing only checks that the clip plays, and trimming always rejects.
 */
import { openVideo, seek } from './videoElement.web';
import type * as phone from './videoTools';

/** Hands the clip on unchanged, when it can be played at all. */
export const compressVideo: typeof phone.compressVideo = async (uri, _to, onProgress) => {
  await openVideo(uri);
  onProgress(1);
  return uri;
};

/**
 * Seconds become whole milliseconds; a clip that cannot be opened answers 0 and does not reject.
 */
export const videoLength: typeof phone.videoLength = (uri) =>
  openVideo(uri).then(
    ({ duration }) => Math.round(duration * 1000),
    () => 0,
  );

export const grabFrame: typeof phone.grabFrame = async (uri, { atMs, maxWidth, quality }) => {
  const video = await openVideo(uri);
  await seek(video, atMs / 1000);
  // Never enlarges. A clip of 1280 × 720 with a maxWidth of 200 gets the factor 0.15625 and
  // becomes 200 × 113.
  const scale = Math.min(1, maxWidth / video.videoWidth);
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(video.videoWidth * scale);
  canvas.height = Math.round(video.videoHeight * scale);
  canvas.getContext('2d')!.drawImage(video, 0, 0, canvas.width, canvas.height);
  // toBlob wants a quality from 0 to 1, so 60 becomes 0.6.
  const picture = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', quality / 100),
  );
  if (!picture) throw new Error('No picture');
  return { uri: URL.createObjectURL(picture), width: canvas.width, height: canvas.height };
};

export const trimVideo: typeof phone.trimVideo = async () => {
  throw new Error('A browser has no editor for videos');
};
