import { File, UploadType } from 'expo-file-system';

/** Sends a local file to an address that takes it; answers the status, 0 when there was none. */
export async function putFile(
  url: string,
  uri: string,
  contentType: string,
  onProgress: (bytesSent: number) => void,
): Promise<number> {
  try {
    const { status } = await new File(uri).upload(url, {
      httpMethod: 'PUT',
      uploadType: UploadType.BINARY_CONTENT,
      headers: { 'Content-Type': contentType },
      onProgress: ({ bytesSent }) => onProgress(bytesSent),
    });
    return status;
  } catch {
    return 0;
  }
}
