import { sendFile } from '@/device/fileTransfer';

import { renewing, supabase, supabaseAnonKey, supabaseUrl } from './client';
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
  const send = renewing(async (address, options) => {
    const headers = Object.fromEntries(new Headers(options?.headers));
    const { status, body } = await sendFile(String(address), uri, headers);
    return new Response(body, { status });
  });
  const answer = await send(`${supabaseUrl}/storage/v1/object/${bucket}/${encodeURI(path)}`, {
    headers: {
      apikey: supabaseAnonKey,
      Authorization: `Bearer ${data.session.access_token}`,
      'Content-Type': contentType,
      'x-upsert': 'true',
    },
  });
  return answer.ok ? ok(path) : failed(`Upload failed (${answer.status}): ${await answer.text()}`);
}
