import { Directory, File, Paths } from 'expo-file-system';

/** Moves a file out of the cache, which the phone may empty at any time; answers its new address. */
export async function keepFile(uri: string, path: string): Promise<string> {
  const file = new File(Paths.document, path);
  file.parentDirectory.create({ intermediates: true, idempotent: true });
  await new File(uri).move(file, { overwrite: true });
  return file.uri;
}

/** In bytes; null when there is no such file. */
export async function fileSize(uri: string): Promise<number | null> {
  try {
    const { exists, size } = new File(uri).info();
    return exists && typeof size === 'number' ? size : null;
  } catch {
    return null;
  }
}

export async function removeFile(uri: string): Promise<void> {
  const file = new File(uri);
  if (file.exists) file.delete();
}

/** Removes the kept files of a folder, and the folder. */
export async function removeFolder(path: string): Promise<void> {
  const folder = new Directory(Paths.document, path);
  if (folder.exists) folder.delete();
}
