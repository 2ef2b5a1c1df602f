import { supabase } from './client';
import { failed, ok, type Result } from './result';

/** Calls a server function; its refusals carry their sentence in the answer's `error`. */
export async function invoke<T>(
  name: string,
  body: Record<string, unknown>,
  otherwise: string,
): Promise<Result<T>> {
  try {
    const { data, error } = await supabase.functions.invoke<T & { error?: string }>(name, { body });
    if (error) {
      // An answer that refuses, or why there was none.
      const context = error.context as (Partial<Response> & { message?: string }) | undefined;
      const answer = await context?.json?.().catch(() => null);
      return failed(answer?.error || context?.message || error.message || otherwise);
    }
    return data?.error ? failed(data.error) : ok(data as T);
  } catch (error) {
    return failed((error as Error).message || 'Network error');
  }
}
