import { newId } from '@/device/newId';

import { supabase } from './client';
import type { Database, Tables, TablesInsert } from './database.types';
import { isDenied, isOffline } from './errors';
import { changed, failed, ok, type Result, wrap } from './result';

type TableName = keyof Database['public']['Tables'];

/** Only where people may name their row. */
type Table = {
  [Name in TableName]: string extends TablesInsert<Name>['id'] ? Name : never;
}[TableName];

/**
 * Stores a new row. One that arrived before under the same id, its answer having got lost, is not
 * stored again: the second try is answered like the first.
 */
export async function insertOnce<Name extends Table>(
  table: Name,
  row: TablesInsert<Name>,
): Promise<Result<Tables<Name>>> {
  const id = row.id ?? newId();
  // The client cannot tell the types of a table that is still open: one stands for all.
  const rows = supabase.from(table as 'albums');
  const stored = await wrap(rows.insert({ ...(row as TablesInsert<'albums'>), id }).select());
  if (stored.error !== null) return stored;
  const [first] = stored.data;
  const answer = first ? ok(first) : await wrap(rows.select().eq('id', id).single());
  return answer as Result<unknown> as Result<Tables<Name>>;
}

/** When its answer got lost, what was sent may stand all the same: then `find` answers in its place. */
export async function orStored<T>(
  sent: Promise<Result<T>>,
  find: () => Promise<Result<T | null>>,
): Promise<Result<T>> {
  const answer = await sent;
  if (answer.error === null || !isOffline(answer.error)) return answer;
  const { data } = await find();
  return data === null ? answer : ok(data);
}

/** The row, if this is its state. */
export const standing = (table: TableName, id: string, status: string) =>
  supabase
    .from(table as 'payments')
    .select('id')
    .eq('id', id)
    .eq('status', status);

/**
 * What was to change may stand as it was wanted although that failed: its answer got lost, or somebody was faster.
 * `wanted` looks for it only then.
 */
export async function orStands<T, Row>(
  change: Promise<Result<T>>,
  wanted: PromiseLike<{ data: Row[] | null }>,
): Promise<Result<T | Row>> {
  const answer = await change;
  if (answer.error === null) return answer;
  const row = (await wanted).data?.[0];
  return row === undefined ? answer : ok(row);
}

/** The same for what was to go. Whoever can no longer read the own school finds nothing `left`, whatever stands. */
export async function orGone(
  taken: Promise<Result<unknown>>,
  left: PromiseLike<{ data: unknown[] | null }>,
): Promise<Result<null>> {
  const { error } = await taken;
  if (error === null) return ok(null);
  const isGone =
    !isDenied(error) &&
    (await left).data?.length === 0 &&
    (await supabase.from('schools').select('id')).data?.length === 1;
  return isGone ? ok(null) : failed(error);
}

export function deleteOnce(table: TableName, id: string) {
  const rows = () => supabase.from(table as 'albums');
  return orGone(
    changed(rows().delete().eq('id', id).select('id')),
    rows().select('id').eq('id', id),
  );
}
