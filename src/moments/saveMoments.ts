import { downloadOnce } from '@/device/fileTransfer';
import { addToGallery, mayAddToGallery } from '@/device/mediaLibrary';
import { withSystemUi } from '@/session/appLock';

import { fetchMomentLinks, setMomentsSaved } from '@/data/moments';

/** The video as a file of this phone; null when it cannot be had. */
export async function localCopy(id: string): Promise<string | null> {
  const { data } = await fetchMomentLinks([id], 'video');
  const address = data?.[id]?.videoUrl;
  if (!address) return null;
  return downloadOnce(address, `norvela_moment_${id}.mp4`).catch(() => null);
}

async function keep(id: string): Promise<boolean> {
  const file = await localCopy(id);
  if (!file) return false;
  return addToGallery(file).then(
    () => true,
    () => false,
  );
}

/**
 * Puts videos into the phone's gallery and answers those that arrived there. Null when the app may
 * not; never rejects.
 */
export async function saveMoments(
  ids: readonly string[],
  onProgress: (done: number) => void = () => {},
): Promise<string[] | null> {
  const allowed = await withSystemUi(mayAddToGallery).catch(() => false);
  if (!allowed) return null;
  // All addresses in one request.
  await fetchMomentLinks(ids, 'video');
  const saved: string[] = [];
  for (const [index, id] of ids.entries()) {
    if (await keep(id)) saved.push(id);
    onProgress(index + 1);
  }
  if (saved.length > 0) await setMomentsSaved(saved, true);
  return saved;
}
