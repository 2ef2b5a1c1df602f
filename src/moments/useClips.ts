/*
 * Holds the list of clips for a publication and which of them is selected. Camera, gallery and
 * editor are all opened through `leaveFor`, whose `away` flag keeps a second one from opening on
 * top. New clips enter the list first and get their thumbnails afterwards, matched by key.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import type { MomentSettings } from '@/data/moments';
import { chooseVideos, filmVideo } from '@/device/videoCamera';
import { grabFrame, trimVideo, videoLength } from '@/device/videoTools';
import { withSystemUi } from '@/session/appLock';
import { showToast } from '@/ui';

import { type Clip, clipLimit, isTooLong } from './clips';

/**
 * Outside the hook, so that keys stay distinct across mounts and after `clear`.
 */
let made = 0;

/** The videos of a new publication: filmed, chosen, cut, taken out again. */
export function useClips(settings: MomentSettings) {
  const { t } = useTranslation();
  const [clips, setClips] = useState<readonly Clip[]>([]);
  const [currentKey, setCurrentKey] = useState<string | null>(null);
  /** The phone's camera, gallery or editor is open. */
  const [away, setAway] = useState(false);
  const max = clipLimit(settings);

  // Goes by key on the newest list: a thumbnail that arrives after its clip was taken out changes
  // nothing.
  const change = (key: string, changes: Partial<Clip>) =>
    setClips((now) => now.map((clip) => (clip.key === key ? { ...clip, ...changes } : clip)));

  async function draw({ key, uri }: Pick<Clip, 'key' | 'uri'>) {
    const frame = await grabFrame(uri, { atMs: 0, maxWidth: 200, quality: 60 }).catch(() => null);
    if (frame) change(key, { thumb: frame.uri });
  }

  // The flag is lowered on failure too; left up, it would block `add` and `trim`.
  async function leaveFor<T>(open: () => Promise<T>) {
    setAway(true);
    try {
      return await withSystemUi(open);
    } finally {
      setAway(false);
    }
  }

  async function trim(clip: Clip) {
    setCurrentKey(clip.key);
    if (away) return;
    const texts = {
      header: t('moments.new.trimTitle', { seconds: settings.max_seconds }),
      cancel: t('common.cancel'),
      save: t('moments.new.trimSave'),
      trimming: t('moments.new.trimming'),
    };
    try {
      const cut = await leaveFor(() => trimVideo(clip.uri, settings.max_seconds * 1000, texts));
      if (!cut) return;
      // A measured length of 0 gives way to the editor's figure. If measuring throws, the clip
      // keeps its old file and length.
      const durationMs = (await videoLength(cut.uri)) || cut.durationMs;
      change(clip.key, { uri: cut.uri, durationMs, trimmed: true, thumb: null });
      await draw({ key: clip.key, uri: cut.uri });
    } catch {
      showToast(t('moments.new.trimError'), 'error');
    }
  }

  async function add(source: 'camera' | 'gallery') {
    const free = max - clips.length;
    if (free <= 0 || away) return;
    const picked = await leaveFor(() =>
      source === 'camera' ? filmVideo(settings.max_seconds) : chooseVideos(free),
    ).catch(() => 'unreadable' as const);
    if (picked === 'unreadable') return showToast(t('moments.err.BAD_VIDEO'), 'error');
    if (picked === null) return showToast(t('moments.new.cameraNeeded'), 'error');
    const added: Clip[] = [];
    for (const { durationMs, ...video } of picked.slice(0, free)) {
      // Measured only when the picker gives no length; a failure there counts as 0 and the clip is
      // still added.
      const length = durationMs || (await videoLength(video.uri).catch(() => 0));
      const key = `clip-${++made}`;
      added.push({ ...video, key, durationMs: length, thumb: null, trimmed: false });
    }
    const [first] = added;
    if (!first) return;
    // Cut again because `free` came from the list as it was when `add` began. With a max of 5 and
    // 3 clips, 2 may be added; if another arrived meanwhile, only 1 still fits.
    setClips((now) => [...now, ...added].slice(0, max));
    setCurrentKey(first.key);
    if (clips.length === 0 && added.length === 1 && isTooLong(first, settings)) trim(first);
    for (const clip of added) await draw(clip);
  }

  return {
    clips,
    /** The one that is shown large. */
    current: clips.find(({ key }) => key === currentKey) ?? clips[0],
    max,
    away,
    add,
    trim,
    show: setCurrentKey,
    // `currentKey` is left alone: if it named this clip, `current` falls back to the first one
    // remaining.
    remove: (key: string) => setClips((now) => now.filter((clip) => clip.key !== key)),
    removeFiles: (uris: readonly string[]) =>
      setClips((now) => now.filter(({ uri }) => !uris.includes(uri))),
    clear: () => setClips([]),
  };
}

export type Clips = ReturnType<typeof useClips>;
