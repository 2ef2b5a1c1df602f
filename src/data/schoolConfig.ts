/*
 * Reads and writes chosen columns of a school's row in `school_config`, typed by the columns that
 * are asked for. `configGroup` binds one list of columns to a reader and a writer, which goes
 * through `updateConfig`.
 */
import { supabase } from './client';
import type { Tables, TablesUpdate } from './database.types';
import { changed, mapped, type Result, wrap } from './result';

type Config = Tables<'school_config'>;

/**
 * The client cannot derive a row type from names joined at run time, so callers name it at
 * `single` or `maybeSingle`.
 */
const columnsOf = (schoolId: string, columns: readonly string[]) =>
  supabase.from('school_config').select(columns.join(', ')).eq('school_id', schoolId);

/** Some of the school's settings; null for a school that cannot be read. */
export const readConfig = <K extends keyof Config & string>(
  schoolId: string,
  columns: readonly K[],
): Promise<Result<Pick<Config, K> | null>> =>
  wrap(columnsOf(schoolId, columns).maybeSingle<Pick<Config, K>>());

/**
 * The `id` is asked back only to prove that a row was changed; without one the answer is an error,
 * not `true`.
 */
export const updateConfig = (
  schoolId: string,
  values: TablesUpdate<'school_config'>,
): Promise<Result<true>> =>
  mapped(
    changed(supabase.from('school_config').update(values).eq('school_id', schoolId).select('id')),
    () => true as const,
  );

/** The reader and the writer of settings that belong together. */
export const configGroup = <K extends keyof Config & string>(...columns: K[]) =>
  [
    (schoolId: string): Promise<Result<Pick<Config, K>>> =>
      wrap(columnsOf(schoolId, columns).single<Pick<Config, K>>()),
    (schoolId: string, values: Partial<Pick<Config, K>>): Promise<Result<null>> =>
      mapped(updateConfig(schoolId, values), () => null),
  ] as const;
