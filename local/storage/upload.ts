/*
 * Turns an upload request into one `Upload` and holds it against the rules of its bucket.
 * `received` reads the two ways in which a client sends a file and gives them the same shape.
 * `checkUpload` then looks up the bucket and throws at the first rule broken, in the order bucket,
 * name, size and type. The size is measured on the bytes already read into memory, not on a
 * header.
 */
import type { Database } from '../database.ts';
import { noBucket, Refusal } from './refusal.ts';

export type Place = { bucket: string; name: string };

export type Upload = { bytes: Buffer; type: string; cacheControl: string; metadata: unknown };

/** React Native's type, which stands in for the standard one here, lacks the readers. */
type Form = { values(): Iterable<string | Blob>; get(name: string): string | Blob | null };

/** The file of a request, sent as it stands or in a form. */
export async function received(request: Request): Promise<Upload> {
  const type = request.headers.get('content-type') ?? 'application/octet-stream';
  if (type.startsWith('multipart/form-data')) {
    const form = (await request.formData()) as unknown as Form;
    // The first entry that is not text is taken as the file, whatever its field is called.
    const file = [...form.values()].find((value) => typeof value !== 'string');
    if (!file) throw new Refusal('400', 'InvalidRequest', 'Invalid request', 'No file provided');
    const metadata = form.get('metadata');
    // A form gives the cache time in seconds, so 3600 becomes 'max-age=3600'; a bare body, below,
    // brings the whole header value.
    return {
      bytes: Buffer.from(await file.arrayBuffer()),
      type: file.type || 'application/octet-stream',
      cacheControl: `max-age=${String(form.get('cacheControl') ?? 3600)}`,
      metadata: typeof metadata === 'string' ? JSON.parse(metadata) : null,
    };
  }
  // Headers carry metadata as JSON in base64, where a form has it as plain JSON.
  const metadata = request.headers.get('x-metadata');
  return {
    bytes: Buffer.from(await request.arrayBuffer()),
    type,
    cacheControl: request.headers.get('cache-control') ?? 'no-cache',
    metadata: metadata && JSON.parse(Buffer.from(metadata, 'base64').toString()),
  };
}

/** Refuses what its bucket does not take. */
export async function checkUpload(db: Database, { bucket, name }: Place, upload: Upload) {
  const found = await db.query<{
    file_size_limit: number | null;
    allowed_mime_types: string[] | null;
  }>('select file_size_limit, allowed_mime_types from storage.buckets where id = $1', [bucket]);
  const limits = found.rows[0];
  if (!limits) throw noBucket();
  // `\w` covers only ASCII letters, digits and the underscore here, so 'été.jpg' fails, while
  // spaces and slashes pass. An empty name fails too.
  if (!/^[\w/!\-.*'() &$@=;:+,?]+$/.test(name)) {
    throw new Refusal('400', 'InvalidKey', 'InvalidKey', `Invalid key: ${name}`);
  }
  // Null means no limit, and a file of exactly the limit is accepted.
  if (limits.file_size_limit !== null && upload.bytes.length > limits.file_size_limit) {
    throw new Refusal(
      '413',
      'EntityTooLarge',
      'Payload too large',
      'The object exceeded the maximum allowed size',
    );
  }
  // Parameters and case do not count: 'Image/JPEG; q=1' is compared as 'image/jpeg'.
  const type = upload.type.split(';')[0]!.trim().toLowerCase();
  const fits = (allowed: string) =>
    allowed === type || (allowed.endsWith('/*') && type.startsWith(allowed.slice(0, -1)));
  // Without a list every type is accepted, but an empty list refuses them all.
  if (limits.allowed_mime_types && !limits.allowed_mime_types.some(fits)) {
    throw new Refusal(
      '415',
      'InvalidMimeType',
      'invalid_mime_type',
      `mime type ${type} is not supported`,
    );
  }
}
