import { sendFile } from '@/device/fileTransfer';

import { supabase, supabaseAnonKey, supabaseUrl } from './client';
import { failed, ok, type Result } from './result';

/**
 * For files too large to be held in memory, or to be sent within the client's time limits. Answers
 * the path; rejects when the file cannot be read or sent.
 */
export async function uploadFromUri(
  bucket: string,
  path: string,
  uri: string,
  contentType: string,
): Promise<Result<string>> {
  const { data } = await supabase.auth.getSession();
  if (!data.session) return failed('Not authenticated');
  const { status, body } = await sendFile(
    `${supabaseUrl}/storage/v1/object/${bucket}/${encodeURI(path)}`,
    uri,
    {
      apikey: supabaseAnonKey,
      Authorization: `Bearer ${data.session.access_token}`,
      'Content-Type': contentType,
      'x-upsert': 'true',
    },
  );
  return status >= 200 && status < 300 ? ok(path) : failed(`Upload failed (${status}): ${body}`);
}
