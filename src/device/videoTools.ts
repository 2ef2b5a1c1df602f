import { File, Paths } from 'expo-file-system';
import { Image } from 'react-native';

import { forgetPlace } from './videoPlace';

// Late, so that a phone on which they fail still opens the app.
/* eslint-disable @typescript-eslint/no-require-imports */
const compressor = () =>
  require('react-native-compressor') as typeof import('react-native-compressor');
const editor = () => require('react-native-video-trim') as typeof import('react-native-video-trim');
/* eslint-enable */

type Compression = { shortSide: number; bitsPerSecond: number };

/** Answers a new file in the cache; reports the part that is done. */
export async function compressVideo(
  uri: string,
  { shortSide, bitsPerSecond }: Compression,
  onProgress: (part: number) => void,
): Promise<string> {
  const { Video, getVideoMetaData } = compressor();
  const { width, height } = await getVideoMetaData(uri);
  const scale = Math.min(1, shortSide / Math.min(width, height));
  const video = await Video.compress(
    uri,
    {
      compressionMethod: 'manual',
      bitrate: bitsPerSecond,
      maxSize: Math.round(Math.max(width, height) * scale),
    },
    onProgress,
  );
  forgetPlace(video);
  return video;
}

/** 0 when the file cannot be read. */
export async function videoLength(uri: string): Promise<number> {
  const { isValidFile } = editor();
  const { duration } = await isValidFile(uri);
  return Math.max(0, duration);
}

export type Frame = { uri: string; width: number; height: number };
type FrameOptions = { atMs: number; maxWidth: number; quality: number };

let lastFrame: Promise<unknown> = Promise.resolve();

/** A picture of the clip as a new JPEG in the cache. The quality goes to 100. */
export function grabFrame(uri: string, options: FrameOptions): Promise<Frame> {
  // The tool calls its pictures after the second: two made in the same one would be one file.
  const frame = lastFrame.then(() => takeFrame(uri, options));
  lastFrame = frame.catch(() => {});
  return frame;
}

let frames = 0;

async function takeFrame(uri: string, { atMs, maxWidth, quality }: FrameOptions): Promise<Frame> {
  const { getFrameAt } = editor();
  const { outputPath } = await getFrameAt(uri, { time: atMs, format: 'jpeg', quality, maxWidth });
  const picture = new File(`file://${outputPath}`);
  await picture.move(new File(Paths.cache, `frame-${Date.now()}-${++frames}.jpg`));
  return { uri: picture.uri, ...(await Image.getSize(picture.uri)) };
}

type Subscription = { remove(): void };
type Trimmed = { outputPath: string; startTime: number; endTime: number; duration: number };
/** The package's own types name a part of React Native that is no longer public. */
type EditorEvents = {
  onFinishTrimming(listener: (trimmed: Trimmed) => void): Subscription;
  onHide(listener: () => void): Subscription;
  onError(listener: (error: { message: string }) => void): Subscription;
  closeEditor(): void;
};

type TrimTexts = { header: string; cancel: string; save: string; trimming: string };
type TrimmedVideo = { uri: string; durationMs: number };

/** Lets the person choose a part of the clip: a new file in the cache, or null when they did not. */
export async function trimVideo(
  uri: string,
  maxMs: number,
  texts: TrimTexts,
): Promise<TrimmedVideo | null> {
  const { default: tool, showEditor } = editor();
  const events = tool as unknown as EditorEvents;
  const listening: Subscription[] = [];
  try {
    const result = await new Promise<{ path: string; durationMs: number } | null>(
      (resolve, reject) => {
        let trimmed: { path: string; durationMs: number } | null = null;
        listening.push(
          events.onFinishTrimming(({ outputPath, startTime, endTime, duration }) => {
            const chosen = Math.round(endTime - startTime);
            trimmed = { path: outputPath, durationMs: chosen > 0 ? chosen : duration };
          }),
          events.onHide(() => resolve(trimmed)),
          events.onError(({ message }) => {
            events.closeEditor();
            reject(new Error(message));
          }),
        );
        showEditor(uri, {
          type: 'video',
          outputExt: 'mp4',
          maxDuration: maxMs,
          minDuration: 1000,
          saveToPhoto: false,
          enablePreciseTrimming: true,
          enableEditTools: false,
          closeWhenFinish: true,
          autoplay: true,
          enableHapticFeedback: true,
          headerText: texts.header,
          cancelButtonText: texts.cancel,
          saveButtonText: texts.save,
          trimmingText: texts.trimming,
          enableCancelDialog: false,
          enableSaveDialog: false,
          // These two would speak English.
          enableCancelTrimming: false,
          alertOnFailToLoad: false,
        });
      },
    );
    if (!result) return null;
    // Where the tool leaves it, nobody would ever remove a clip that is not sent after all.
    const clip = new File(`file://${result.path}`);
    await clip.move(new File(Paths.cache, `trimmed-${Date.now()}.mp4`));
    return { uri: clip.uri, durationMs: result.durationMs };
  } finally {
    for (const subscription of listening) subscription.remove();
  }
}
