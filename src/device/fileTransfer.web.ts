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
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '');
    reader.onerror = () => reject(reader.error);
  });
  reader.readAsDataURL(await blobOf(uri));
  return read;
}

/** A browser needs no copy. */
export const download = async (url: string): Promise<string> => url;
