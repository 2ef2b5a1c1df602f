import { blobOf } from './blobs.web';

const happened = (video: HTMLVideoElement, event: string) =>
  new Promise<void>((resolve, reject) => {
    video.addEventListener(event, () => resolve(), { once: true });
    video.addEventListener('error', () => reject(new Error('Unreadable video')), { once: true });
  });

/** Rejects when the browser cannot play the clip. */
export async function openVideo(uri: string): Promise<HTMLVideoElement> {
  const video = document.createElement('video');
  video.muted = true;
  video.preload = 'auto';
  // The address itself may be that of an earlier page.
  video.src = URL.createObjectURL(await blobOf(uri));
  await happened(video, 'loadeddata');
  // A recorded clip does not know its length before its end was seen.
  if (video.duration === Infinity) await seek(video, Number.MAX_SAFE_INTEGER);
  return video;
}

export async function seek(video: HTMLVideoElement, seconds: number): Promise<void> {
  const arrived = happened(video, 'seeked');
  video.currentTime = seconds;
  await arrived;
}
