import { File, Paths, UploadType } from 'expo-file-system';

export type Reply = { status: number; body: string };

/** Sends a local file as the whole body of a request, past the client and its time limits. */
export async function sendFile(
  url: string,
  uri: string,
  headers: Record<string, string>,
): Promise<Reply> {
  const file = new File(uri);
  if (!file.exists) throw new Error('The file does not exist');
  const options = { httpMethod: 'POST', uploadType: UploadType.BINARY_CONTENT, headers } as const;
  return file.upload(url, options).catch(() => {
    // What comes instead of an answer are the words of Java.
    throw new TypeError('Network request failed');
  });
}

/** A local file as base64. */
export const readBase64 = (uri: string): Promise<string> => new File(uri).base64();

/** Keeps base64 as a file of the app's cache and answers its local address. */
export async function writeBase64(base64: string, name: string): Promise<string> {
  const file = new File(Paths.cache, name);
  await file.write(base64, { encoding: 'base64' });
  return file.uri;
}

/** Fetches a file into the app's cache and answers its local address. */
export const download = async (url: string, name: string): Promise<string> =>
  (await File.downloadFileAsync(url, new File(Paths.cache, name))).uri;

/** The same, unless it is there already: under its name stands only a file of which all arrived. */
export async function downloadOnce(url: string, name: string): Promise<string> {
  const file = new File(Paths.cache, name);
  if (!file.exists) {
    const arrived = await File.downloadFileAsync(
      url,
      new File(Paths.cache, `${Date.now()}-${name}`),
    );
    await arrived.move(file, { overwrite: true });
  }
  return file.uri;
}
