import { supabase } from './client';
import { store, YEAR_S } from './files';
import { mapped, type Result, wrap } from './result';

const SHOWN_FOR_S = 3600;

/** Stores a private file and answers the signed address that rows keep of it. */
export async function uploadSigned(
  bucket: string,
  path: string,
  base64: string,
  type: string,
): Promise<Result<string>> {
  const stored = await store(bucket, path, base64, { type });
  if (stored.error !== null) return stored;
  return mapped(
    wrap(supabase.storage.from(bucket).createSignedUrl(path, YEAR_S)),
    ({ signedUrl }) => signedUrl,
  );
}

/**
 * For showing a private file: the address that its row keeps has no token, or one that stops working
 * after a year, so it is signed anew for whoever may read the file. Another one is answered as it stands.
 */
export async function signedAfresh(stored: string): Promise<string> {
  const [, bucket, path] = /\/object\/sign\/([^/?]+)\/([^?]+)/.exec(stored) ?? [];
  if (!bucket || !path) return stored;
  const { data } = await supabase.storage
    .from(bucket)
    .createSignedUrl(decodeURIComponent(path), SHOWN_FOR_S);
  return data?.signedUrl ?? stored;
}
