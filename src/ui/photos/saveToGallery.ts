/*
 * Adds a photo to the phone's library, asking for permission before any download, so that a
 * refusal costs no transfer; local files go in as they are.
 */
import { download } from '@/device/fileTransfer';
import { addToGallery, mayAddToGallery } from '@/device/mediaLibrary';
import { withSystemUi } from '@/session/appLock';

/**
 * The `!` holds because `split` gives at least one piece.
 */
const extensionOf = (address: string) =>
  /\.(jpe?g|png|webp|heic)$/i.exec(address.split('?')[0]!)?.[1]?.toLowerCase() ?? 'jpg';

/** Keeps a photo on the phone. Never rejects. */
export async function saveToGallery(uri: string): Promise<'ok' | 'denied' | 'error'> {
  try {
    if (!(await withSystemUi(mayAddToGallery))) return 'denied';
    const remote = /^https?:\/\//.test(uri);
    await addToGallery(
      remote ? await download(uri, `norvela_${Date.now()}.${extensionOf(uri)}`) : uri,
    );
    return 'ok';
  } catch {
    return 'error';
  }
}
