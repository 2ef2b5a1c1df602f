/*
 * Runs selects and lets the database build the JSON, so that a page comes back as one row of text
 * and counts. `readRelation` parses the parameters, `readRows` builds the page and, if asked, the
 * count on one `Statement`, and `runPage` runs both as a single query. The checks on the number of
 * rows and the offset follow, as they need the result.
 */
import { readQuery, type Rows } from './query.ts';
import { Refusal } from './refusal.ts';
import { checkSingle, type Answer, type Ask } from './request.ts';
import { quoted, type Relation } from './schema.ts';
import { Statement } from './statement.ts';

type Page = { body: string | null; rows: number; total: number | null };

/**
 * Turns a select into one row with its JSON text and number of rows. `counted`, the same select
 * without its limits, is only run when the page does not tell the total by itself.
 */
export async function runPage(
  { tx, method, withoutNulls }: Pick<Ask, 'tx' | 'method' | 'withoutNulls'>,
  statement: Statement,
  parts: { before?: string; page: string; counted?: string; column?: string; first?: boolean },
  limits: { limit: number; offset: number } = { limit: Infinity, offset: 0 },
): Promise<Page> {
  const { before = '', page, counted, column, first = false } = parts;
  const value = column ? `r.${quoted(column)}` : 'r.*';
  // `json_agg` gives null when there are no rows; the fallback turns that into an empty list, or
  // into JSON `null` where one object is wanted.
  const list = first
    ? `coalesce(json_agg(${value}) -> 0, 'null')`
    : `coalesce(json_agg(${value}), '[]')`;
  const json = withoutNulls ? `json_strip_nulls(${list})` : list;
  let total = 'null';
  if (counted) {
    const offset = statement.value(String(limits.offset), 'bigint');
    // A page shorter than its limit has reached the end: 4 rows at offset 20 with limit 10 make 24
    // in total, without a count. A full page, or an empty one beyond offset 0, does not tell, so
    // the count runs. `Infinity` is no bigint, hence the plain `true`.
    const short =
      limits.limit < Infinity
        ? `rows < ${statement.value(String(limits.limit), 'bigint')}`
        : 'true';
    total =
      `case when ${short} and (rows > 0 or ${offset} = 0) then rows + ${offset} ` +
      `else (select count(*) from (${counted}) r) end`;
  }
  const sql =
    `${before}select body, rows, ${total} as total from (select ` +
    `${method === 'HEAD' ? 'null' : `${json}::text`} as body, count(*) as rows from (${page}) r) page`;
  const { rows } = await tx.query<Page>(sql, statement.values);
  return rows[0] as Page;
}

export async function readRows(
  ask: Ask,
  query: Rows,
  relation: Relation,
  source: {
    statement?: Statement;
    before?: string;
    from?: string;
    column?: string;
    one?: boolean;
  } = {},
): Promise<Answer> {
  const { statement = new Statement(ask.maxRows), from, one = false, ...parts } = source;
  const { limit = Infinity, offset = 0 } = query;
  const page = statement.select(query, relation, { from, most: ask.maxRows });
  // The total covers all matching rows, so order, limit and offset are dropped, as is the cap of
  // `maxRows`.
  const counted = ask.prefer.count
    ? statement.select({ ...query, order: [], limit: undefined, offset: 0 }, relation, { from })
    : undefined;
  const { body, rows, total } = await runPage(
    ask,
    statement,
    { ...parts, page, counted, first: ask.single || one },
    { limit: Math.min(limit, ask.maxRows), offset },
  );
  checkSingle(ask, rows);
  // An offset equal to the total still gives an empty page. Without a count the total is null and
  // no offset is refused.
  if (total !== null && offset > total) {
    throw new Refusal(
      416,
      'PGRST103',
      'Requested range not satisfiable',
      `An offset of ${offset} was requested, but there are only ${total} rows.`,
    );
  }
  return { status: total !== null && rows < total ? 206 : 200, body, rows, offset, total };
}

export const readRelation = (ask: Ask, relation: Relation) =>
  readRows(ask, readQuery(ask.parameters), relation);
