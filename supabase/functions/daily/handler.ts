import { mustBeJob, serviceClient } from '../_shared/caller.ts';
import { endpoint } from '../_shared/endpoint.ts';

type Removal = { bucket: string; paths: string[] };

/** Storage takes no more. */
const REMOVED_AT_ONCE = 1000;

/** Called every hour, or whenever a timer likes: the procedure does each day's work once. */
export const handler = endpoint(async (_body, request, env) => {
  mustBeJob(request, env);
  const service = serviceClient(env);
  const schools = await service.from('schools').select('id').order('created_at').throwOnError();
  const removals: Removal[] = [];
  let failure: Error | null = null;
  for (const { id } of schools.data) {
    const { data, error } = await service.rpc('run_daily_jobs', { p_school_id: id });
    if (error) console.error(`school ${id}: ${error.message}`);
    failure ??= error;
    removals.push(...((data as { files: Removal[] } | null)?.files ?? []));
  }
  let removed = 0;
  // SQL may not delete stored files. Those that stay stand in the next day's list again.
  for (const { bucket, paths } of removals) {
    for (let start = 0; start < paths.length; start += REMOVED_AT_ONCE) {
      const part = paths.slice(start, start + REMOVED_AT_ONCE);
      const files = await service.storage.from(bucket).remove(part);
      if (files.error) console.error(files.error.message);
      else removed += files.data.length;
    }
  }
  if (failure) throw failure;
  return { removed };
});
