import { blobOf, dropBlob, dropBlobs, keepBlob } from './blobs.web';
import type * as phone from './workFiles';

/** A copy: the tools of a browser hand on the picked file itself. */
export const keepFile: typeof phone.keepFile = async (uri, path) =>
  keepBlob(await blobOf(uri), path);

export const fileSize: typeof phone.fileSize = (uri) =>
  blobOf(uri).then(
    ({ size }) => size,
    () => null,
  );

export const removeFile: typeof phone.removeFile = dropBlob;

export const removeFolder: typeof phone.removeFolder = (path) =>
  dropBlobs(`${path}/`, `${path}/\uffff`);
