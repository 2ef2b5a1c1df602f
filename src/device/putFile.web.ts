/*
 * Uploads a kept or fetched blob by PUT and answers the status.
 */
import { blobOf } from './blobs.web';
import type * as phone from './putFile';

/** By the older interface: `fetch` tells nothing of its progress. */
export const putFile: typeof phone.putFile = async (url, uri, contentType, onProgress) => {
  const file = await blobOf(uri).catch(() => null);
  if (!file) return 0;
  const request = new XMLHttpRequest();
  request.open('PUT', url);
  request.setRequestHeader('Content-Type', contentType);
  request.upload.onprogress = ({ loaded }) => onProgress(loaded);
  return new Promise((resolve) => {
    // Comes after success, error and abort alike; without a response the status is 0, so the
    // promise never hangs or rejects.
    request.onloadend = () => resolve(request.status);
    request.send(file);
  });
};
