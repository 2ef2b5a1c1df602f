/*
 * Reads and sends files through `fetch`, which takes a local `blob:` or `data:` address as well as
 * a remote one. `blobOf` ignores the reply's status, while `sendFile` hands status and text to its
 * caller, so an HTTP error does not throw.
 */
import type { Reply } from './fileTransfer';

const blobOf = async (uri: string) => (await fetch(uri)).blob();

export async function sendFile(
  url: string,
  uri: string,
  headers: Record<string, string>,
): Promise<Reply> {
  const reply = await fetch(url, { method: 'POST', headers, body: await blobOf(uri) });
  return { status: reply.status, body: await reply.text() };
}

export async function readBase64(uri: string): Promise<string> {
  const reader = new FileReader();
  const read = new Promise<string>((resolve, reject) => {
    // Keeps what follows the comma: "data:text/plain;base64,SGk=" gives "SGk=".
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '');
    reader.onerror = () => reject(reader.error);
  });
  reader.readAsDataURL(await blobOf(uri));
  return read;
}

/** The address ends in the name, under which a browser saves the file. */
export async function writeBase64(base64: string, name: string): Promise<string> {
  const file = await blobOf(`data:application/octet-stream;base64,${base64}`);
  return `${URL.createObjectURL(file)}#/${name}`;
}

/** A browser needs no copy. */
export const download = async (url: string): Promise<string> => url;
export const downloadOnce = download;
