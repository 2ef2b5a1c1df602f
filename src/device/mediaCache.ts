import { Directory, File, Paths } from 'expo-file-system';
import { Image } from 'expo-image';

/**
 * Removes the photos and videos that were picked or filmed, and the photos made smaller. Each was
 * copied into the app's cache, which the phone empties only when it runs out of room.
 */
export async function removePicked(except: readonly string[]): Promise<void> {
  const kept = new Set(except.map((uri) => new File(uri).name));
  for (const name of ['ImagePicker', 'ImageManipulator']) {
    const folder = new Directory(Paths.cache, name);
    const files = folder.exists ? folder.list() : [];
    for (const file of files) if (!kept.has(file.name)) file.delete();
  }
}

/** Removes what is kept of the photos and videos that were looked at. */
export async function removeWatched(): Promise<void> {
  const { clearVideoCacheAsync } = await import('expo-video');
  await Promise.allSettled([
    Image.clearMemoryCache(),
    Image.clearDiskCache(),
    clearVideoCacheAsync(),
  ]);
}
