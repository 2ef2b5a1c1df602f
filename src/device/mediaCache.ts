import { Directory, File, Paths } from 'expo-file-system';
import { Image } from 'expo-image';

const FOLDERS = ['ImagePicker', 'ImageManipulator', 'DocumentPicker', 'Print'];

/** What the app itself puts beside the folders of other packages, by its name. */
const OWN = /\.pdf$|norvela_|^qr_retrait_|^(trimmed|frame)-/;

/**
 * Removes the photos, videos and papers that were picked, made or fetched to be shared. Each lies in
 * the app's cache, which the phone empties only when it runs out of room.
 */
export async function removePicked(except: readonly string[]): Promise<void> {
  const kept = new Set(except.map((uri) => new File(uri).name));
  const left = FOLDERS.flatMap((name) => {
    const folder = new Directory(Paths.cache, name);
    return folder.exists ? folder.list() : [];
  });
  const own = new Directory(Paths.cache).list().filter(({ name }) => OWN.test(name));
  for (const file of [...left, ...own]) if (!kept.has(file.name)) file.delete();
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
