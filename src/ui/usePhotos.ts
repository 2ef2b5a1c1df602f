import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { failed, ok, type Result } from '@/data/result';
import { readBase64 } from '@/device/fileTransfer';
import { compressImage } from '@/device/photos';

import { openPhotos, type PhotoSource } from './pickPhoto';

export type PendingPhoto = {
  uri: string;
  /** Where it is stored, once it is. */
  path?: string;
};

type Send = (base64: string, position: number, uri: string) => Promise<Result<string>>;

/**
 * Photos taken or chosen, small enough to send, that wait to be published. Where there is room for
 * one only, the next one takes its place.
 */
export function usePhotos(
  max: number,
  onProblem: (text: string | null) => void,
  stored: readonly PendingPhoto[] = [],
) {
  const { t } = useTranslation();
  const [list, setList] = useState(stored);
  // What was just picked can be sent before it is drawn.
  const latest = useRef(stored);
  const [read, setRead] = useState<{ current: number; total: number } | null>(null);
  const [progress, setProgress] = useState<{ done: number; total: number } | null>(null);
  const open = useRef(false);

  function change(next: (now: readonly PendingPhoto[]) => readonly PendingPhoto[]) {
    latest.current = next(latest.current);
    setList(latest.current);
  }

  async function pickFrom(source: PhotoSource, square: boolean) {
    const free = max === 1 ? 1 : max - list.length;
    const picked = await openPhotos(source, free, square);
    if (picked.error !== null) return onProblem(picked.error);
    if (picked.data.length === 0) return;

    onProblem(null);
    const chosen = picked.data.slice(0, free);
    let unreadable = 0;
    // One after the other, and none kept: ten photos at once do not fit into a small phone's memory.
    for (const [index, { uri, base64 }] of chosen.entries()) {
      setRead({ current: index + 1, total: chosen.length });
      const photo = await compressImage(uri, base64);
      if (photo.base64) change((now) => [...now, { uri: photo.uri }].slice(-max));
      else unreadable += 1;
    }
    if (unreadable > 0) onProblem(t('journal.photosIllisibles', { count: unreadable }));
  }

  /** Answers whether there are new ones. */
  async function pick(source: PhotoSource, square = false) {
    if (open.current || (max > 1 && list.length >= max)) return false;
    open.current = true;
    const before = latest.current;
    try {
      await pickFrom(source, square);
    } catch {
      onProblem(t('common.error'));
    } finally {
      open.current = false;
      setRead(null);
    }
    return latest.current !== before;
  }

  /** Sends what is not stored yet and answers all paths in order. A second try sends only the rest. */
  async function upload(send: Send): Promise<Result<string[]>> {
    const sendFile = async (uri: string, position: number) => {
      const base64 = await readBase64(uri).catch(() => '');
      return base64
        ? send(base64, position, uri)
        : failed(t('journal.photosIllisibles', { count: 1 }));
    };
    const paths: string[] = [];
    const photos = latest.current;
    const total = photos.length;
    setProgress({ done: 0, total });
    try {
      for (const [index, photo] of photos.entries()) {
        const sent = photo.path ? ok(photo.path) : await sendFile(photo.uri, index + 1);
        if (sent.error !== null) return sent;
        paths.push(sent.data);
        change((now) => now.map((one) => (one === photo ? { ...one, path: sent.data } : one)));
        setProgress({ done: index + 1, total });
      }
      return ok(paths);
    } finally {
      setProgress(null);
    }
  }

  return {
    list,
    max,
    /** Picked photos are still being made smaller. */
    reading: read !== null,
    /** How many of them are read. */
    read,
    progress,
    pick,
    upload,
    remove: (index: number) => change((now) => now.filter((_, other) => other !== index)),
    /** Keeps those alone that are not stored yet. */
    removeStored: () => change((now) => now.filter(({ path }) => !path)),
    /** The first photo is the cover; the others keep their order. */
    makeCover: (index: number) =>
      change((now) => [now[index]!, ...now.filter((_, other) => other !== index)]),
  };
}

export type Photos = ReturnType<typeof usePhotos>;
