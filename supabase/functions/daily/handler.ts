import { mustBeJob, serviceClient } from '../_shared/caller.ts';
import { endpoint } from '../_shared/endpoint.ts';

type Removal = { bucket: string; paths: string[] };

/** Storage takes no more. */
const REMOVED_AT_ONCE = 1000;

/** Called every hour, or whenever a timer likes: the procedure does each day's work once. */
export const handler = endpoint(async (_body, request, env) => {
  mustBeJob(request, env);
  const service = serviceClient(env);
  const { data, error } = await service.rpc('run_daily_jobs');
  if (error) throw error;
  let removed = 0;
  // SQL may not delete stored files. Those that stay stand in the next day's list again.
  for (const { bucket, paths } of (data as { files: Removal[] }).files) {
    for (let start = 0; start < paths.length; start += REMOVED_AT_ONCE) {
      const part = paths.slice(start, start + REMOVED_AT_ONCE);
      const files = await service.storage.from(bucket).remove(part);
      if (files.error) console.error(files.error.message);
      else removed += files.data.length;
    }
  }
  return { removed };
});
