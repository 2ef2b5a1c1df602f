import { mustBeJob, serviceClient } from '../_shared/caller.ts';
import { endpoint } from '../_shared/endpoint.ts';

type Removal = { bucket: string; paths: string[] };

/** Schools whose files are removed together. The backend cuts a longer list than 1000 without a word. */
const PAGE = 100;
/** One after the other, a thousand schools would take longer than the platform lets a function run. */
const SIDE_BY_SIDE = 3;
/** Storage takes no more. */
const REMOVED_AT_ONCE = 1000;

/** Called every hour, or whenever a timer likes: the procedure does each day's work once. */
export const handler = endpoint(async (_body, request, env) => {
  mustBeJob(request, env);
  const service = serviceClient(env);
  let failure: Error | null = null;
  let removed = 0;

  for (let from = 0, isLast = false; !isLast; from += PAGE) {
    const { data: schools } = await service
      .from('schools')
      .select('id')
      .order('created_at')
      .order('id')
      .range(from, from + PAGE - 1)
      .throwOnError();
    isLast = schools.length < PAGE;

    const files = new Map<string, string[]>();
    const waiting = schools.values();
    const serve = async () => {
      for (const { id } of waiting) {
        const { data, error } = await service.rpc('run_daily_jobs', { p_school_id: id });
        if (error) console.error(`school ${id}: ${error.message}`);
        failure ??= error;
        for (const { bucket, paths } of (data as { files: Removal[] } | null)?.files ?? []) {
          files.set(bucket, [...(files.get(bucket) ?? []), ...paths]);
        }
      }
    };
    await Promise.all(Array.from({ length: SIDE_BY_SIDE }, serve));

    // SQL may not delete stored files. Those that stay stand in the next day's list again.
    for (const [bucket, paths] of files) {
      for (let start = 0; start < paths.length; start += REMOVED_AT_ONCE) {
        const part = paths.slice(start, start + REMOVED_AT_ONCE);
        const answer = await service.storage.from(bucket).remove(part);
        if (answer.error) console.error(answer.error.message);
        else removed += answer.data.length;
      }
    }
  }
  if (failure) throw failure;
  return { removed };
});
