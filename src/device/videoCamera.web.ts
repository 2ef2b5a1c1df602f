/*
 * Gets videos in a browser, either from the file picker or from a recorder drawn over the page.
 * Both ways hand their blobs to one function, which stores them, opens each to measure it and
 * answers the same shape as on the phone. As on the phone, null means no camera and an empty list
 * means that nothing was taken.
 */
import { launchImageLibraryAsync } from 'expo-image-picker';

import { t } from '@/i18n';

import { blobOf, dropBlobs, keepBlob } from './blobs.web';
import type * as phone from './videoCamera';
import { openVideo } from './videoElement.web';

const DAY_MS = 86_400_000;
const folderOf = (time: number) => `picked/${time}`;

/** Like the phone's picker, it leaves a copy that outlives the page: for a day. */
async function picked(blobs: readonly Blob[]): Promise<phone.PickedVideo[]> {
  // One time serves the whole batch, as its name and as the point from which a day is counted
  // back.
  const now = Date.now();
  await dropBlobs(folderOf(0), folderOf(now - DAY_MS));
  return Promise.all(
    blobs.map(async (blob, index) => {
      // The index keeps clips of one batch apart, as in picked/1700000000000-0.mp4 and
      // picked/1700000000000-1.mp4.
      const uri = await keepBlob(blob, `${folderOf(now)}-${index}.mp4`);
      // A clip that cannot be opened is still answered, with 0 for its length and both sides.
      const video = await openVideo(uri).catch(() => null);
      return {
        uri,
        durationMs: Math.round((video?.duration ?? 0) * 1000),
        width: video?.videoWidth ?? 0,
        height: video?.videoHeight ?? 0,
      };
    }),
  );
}

export const chooseVideos: typeof phone.chooseVideos = async (limit) => {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['videos'],
    allowsMultipleSelection: limit > 1,
  });
  // The picker is told only whether several may be chosen, not how many, so the surplus is cut off
  // here.
  return picked(await Promise.all((assets ?? []).slice(0, limit).map(({ uri }) => blobOf(uri))));
};

export const filmVideo: typeof phone.filmVideo = async (maxSeconds) => {
  const camera = await navigator.mediaDevices
    .getUserMedia({ video: { facingMode: 'environment' }, audio: true })
    .catch(() => null);
  if (!camera) return null;
  try {
    const clip = await record(camera, maxSeconds);
    // A closed recorder gives an empty list, because null already means that there was no camera.
    return clip ? await picked([clip]) : [];
  } finally {
    // Runs after a failure too; otherwise the browser would keep the camera and microphone on.
    for (const track of camera.getTracks()) track.stop();
  }
};

const element = <Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  style: string,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
) => {
  // Set as properties, not attributes: a stream can be given to srcObject in no other way.
  const made = Object.assign(document.createElement(tag), properties);
  made.style.cssText = style;
  return made;
};

const BUTTON = 'padding:14px 24px;border:0;border-radius:26px;font:600 17px sans-serif;';

/** A browser has no camera app to open: this stands in for it. Nothing when it was closed. */
async function record(camera: MediaStream, maxSeconds: number): Promise<Blob | null> {
  // The first supported type wins. With neither, type is undefined and the browser picks its own
  // format.
  const type = ['video/mp4', 'video/webm'].find((known) => MediaRecorder.isTypeSupported(known));
  const recorder = new MediaRecorder(camera, { mimeType: type });
  const parts: Blob[] = [];
  // The last data arrives before the stop event, so parts is complete when onstop builds the blob.
  recorder.ondataavailable = ({ data }) => parts.push(data);

  const layer = element(
    'div',
    'position:fixed;inset:0;z-index:9999;display:flex;flex-direction:column;background:#000',
    {},
  );
  // Muted, or the microphone would pick up its own sound from the speaker.
  const view = element('video', 'flex:1;min-height:0;object-fit:contain', {
    srcObject: camera,
    autoplay: true,
    muted: true,
  });
  const bar = element('div', 'display:flex;gap:12px;justify-content:center;padding:24px', {});
  const close = element('button', `${BUTTON}background:#333;color:#fff`, {
    textContent: t('common.cancel'),
  });
  const start = element('button', `${BUTTON}background:#FF2D55;color:#fff`, {
    textContent: t('moments.new.film'),
  });
  bar.append(close, start);
  layer.append(view, bar);
  document.body.append(layer);

  try {
    // Closing during a recording settles this with null. When filmVideo then stops the tracks, the
    // recorder stops as well: onstop clears the timer, and its resolve no longer has an effect.
    return await new Promise<Blob | null>((resolve) => {
      close.onclick = () => resolve(null);
      start.onclick = () => {
        recorder.start();
        const timer = setTimeout(() => recorder.stop(), maxSeconds * 1000);
        start.textContent = t('moments.new.finish');
        // The same button now ends the clip; it and the timer both lead to onstop.
        start.onclick = () => recorder.stop();
        recorder.onstop = () => {
          clearTimeout(timer);
          resolve(new Blob(parts, { type }));
        };
      };
    });
  } finally {
    layer.remove();
  }
}
