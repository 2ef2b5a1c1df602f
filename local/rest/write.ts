/*
 * Inserts, updates and deletes rows of one table and draws the answer from what was written. Each
 * exported function checks the body and the parameters, builds its SQL on one `Statement` and
 * hands both to `write`, which either wraps it in a `with` query to give rows back or runs it
 * plainly for the count. The alias taken first names the table being written, in the conditions as
 * well as in the `returning` list. The checks on the number of rows come after the statement has
 * run, so by then the change has been made within `ask.tx`.
 */
import { namesIn, readQuery, type Rows } from './query.ts';
import { runPage } from './read.ts';
import { Refusal } from './refusal.ts';
import { checkSingle, invalidJson, isObject, parseJson, type Answer, type Ask } from './request.ts';
import { quoted, type Column, type Relation } from './schema.ts';
import { findLink, Statement } from './statement.ts';

/** The columns named for writing; the rows themselves name them when the request does not. */
function columnsToWrite({ parameters }: Ask, relation: Relation, rows: object[]): Column[] {
  const given = parameters.find(([key]) => key === 'columns')?.[1];
  // When the request names the columns, the keys of the rows are not compared: `json_to_record`
  // ignores keys beyond them and gives null for missing ones.
  const names =
    given === undefined ? Object.keys(rows[0] ?? {}) : namesIn(given, 'columns parameter');
  // Equal count and every name present mean the same set, in whatever order: `{a, b}` agrees with
  // `{b, a}` but not with `{a}`.
  const same = (row: object) =>
    Object.keys(row).length === names.length && names.every((name) => Object.hasOwn(row, name));
  if (given === undefined && !rows.every(same)) {
    throw new Refusal(400, 'PGRST102', 'All object keys must match');
  }
  // A column named twice is written once, as Postgres refuses a repeated one.
  return [...new Set(names)].map((name) => {
    const column = relation.columns.get(name);
    if (column) return column;
    throw new Refusal(
      400,
      'PGRST204',
      `Could not find the '${name}' column of '${relation.name}' in the schema cache`,
    );
  });
}

/**
 * `json_to_record` has no result type of its own and needs this list, for example `"id" uuid,
 * "name" text`.
 */
const recordType = (columns: Column[]) =>
  columns.map(({ name, type }) => `${quoted(name)} ${type}`).join(', ');

function queryOf({ parameters }: Ask): Rows {
  // These two steer the write itself and are read where it is built, so they are kept from the
  // query.
  const own = ['columns', 'on_conflict'];
  const query = readQuery(parameters.filter(([key]) => !own.includes(key)));
  if (query.limit !== undefined || query.offset !== undefined) {
    throw new Refusal(400, 'PGRST100', 'limit and offset cannot be applied to rows being written');
  }
  return query;
}

/** What the written rows must give back so that the answer can be drawn from them. */
function returning(rows: Rows, relation: Relation, alias: string) {
  // An embed needs the columns its link joins on. An order by an embed's column adds nothing here,
  // since that embed must itself be among the items.
  const needed = [...rows.items, ...rows.order].flatMap((part) => {
    if (part === '*') return part;
    if ('rows' in part) return findLink(relation, part.target, part.hint).columns;
    return 'embed' in part && part.embed !== undefined ? [] : part.field.column;
  });
  // `*`, a `count` of rows or an unknown name leads to the whole row; `select` then sorts out what
  // the name means.
  if (!needed.every((name) => relation.columns.has(name))) return `${alias}.*`;
  // `returning` needs at least one expression, so a null stands in when no column is needed.
  return [...new Set(needed)].map((name) => `${alias}.${quoted(name)}`).join(', ') || 'null as "?"';
}

async function write(
  ask: Ask,
  relation: Relation,
  query: Rows,
  { statement, alias, sql }: { statement: Statement; alias: string; sql: string },
): Promise<Answer> {
  const representation = ask.prefer.return === 'representation';
  const inserts = ask.method === 'POST';
  let answer: Answer;
  if (representation) {
    // The filters have already chosen the rows and must not run again on the new values: after
    // setting `state` to `done` where it was `open`, they would find nothing. The relation stays
    // the real table so that columns and links can still be looked up.
    const page = statement.select({ ...query, conditions: [] }, relation, { from: 'written' });
    const before = `with written as (${sql} returning ${returning(query, relation, alias)}) `;
    const { body, rows } = await runPage(ask, statement, { before, page, first: ask.single });
    answer = { status: inserts ? 201 : 200, body, rows };
  } else {
    // Only an insert that asks for headers alone needs the key, for the `location` below.
    const key = inserts && ask.prefer.return === 'headers-only' ? relation.primaryKey : [];
    const keys = key.length
      ? ` returning ${key.map((name) => `${alias}.${quoted(name)}::text`).join(', ')}`
      : '';
    const result = await ask.tx.query<Record<string, string>>(sql + keys, statement.values);
    const [first] = result.rows;
    answer = { status: inserts ? 201 : 204, body: null, rows: result.affectedRows ?? 0 };
    // An address can stand for one row only, for example `/classes?id=eq.7`; several inserted rows
    // get none.
    if (first && result.rows.length === 1) {
      const conditions = key.map((name) => [name, `eq.${first[name]}`]);
      answer.location = `/${relation.name}?${new URLSearchParams(conditions)}`;
    }
  }
  checkSingle(ask, answer.rows);
  const { maxAffected = Infinity } = ask.prefer;
  if (answer.rows > maxAffected) {
    throw new Refusal(
      400,
      'PGRST124',
      'Query result exceeds max-affected preference constraint',
      `The query affects ${answer.rows} rows`,
    );
  }
  return { ...answer, total: ask.prefer.count ? answer.rows : null };
}

const nothingWritten = (ask: Ask): Answer => {
  // Even without SQL, a request for a single row has to learn that there were none.
  checkSingle(ask, 0);
  const representation = ask.prefer.return === 'representation';
  const status = ask.method === 'POST' ? 201 : representation ? 200 : 204;
  return { status, body: representation ? '[]' : null, rows: 0 };
};

export async function insertRows(ask: Ask, relation: Relation): Promise<Answer> {
  const body = parseJson(ask.body);
  const rows = Array.isArray(body) ? body : [body];
  if (!rows.every(isObject)) throw invalidJson();
  // Columns and filters are checked before the empty list is let through, so a faulty request is
  // refused whether or not it brings rows.
  const columns = columnsToWrite(ask, relation, rows);
  const query = queryOf(ask);
  if (query.conditions.length) {
    throw new Refusal(400, 'PGRST100', 'Filters cannot be applied to rows being inserted');
  }
  if (!rows.length) return nothingWritten(ask);

  const statement = new Statement(ask.maxRows);
  const alias = statement.alias();
  const names = columns.map(({ name }) => quoted(name));
  // `->` gives SQL null only for a key that is absent. A null written out in the JSON is a JSON
  // value, so it is stored as null and not replaced by the default.
  const values = columns.map((column, i) =>
    ask.prefer.missing === 'default' && column.default !== null
      ? `case when item.value -> ${statement.value(column.name)} is null then ${column.default} else given.${names[i]} end`
      : `given.${names[i]}`,
  );
  // The body goes on as it came: parsed and written again, long numbers would lose digits.
  const json = statement.value(Array.isArray(body) ? ask.body : `[${ask.body}]`, 'json');
  // Without columns both lists are empty, and every element of the body inserts a row made of
  // defaults.
  const sql =
    `insert into ${relation.sql} as ${alias}${names.length ? ` (${names.join(', ')})` : ''} ` +
    `select ${values.join(', ')} from json_array_elements(${json}) as item(value)` +
    (names.length ? `, json_to_record(item.value) as given(${recordType(columns)})` : '');
  return write(ask, relation, query, {
    statement,
    alias,
    sql: sql + onConflict(ask, relation, names),
  });
}

function onConflict({ parameters, prefer }: Ask, relation: Relation, names: string[]) {
  const given = parameters.find(([key]) => key === 'on_conflict')?.[1];
  // Without this preference a duplicate key stays an error of the database.
  if (!prefer.resolution) return '';
  const key = given === undefined ? relation.primaryKey : namesIn(given, 'on_conflict parameter');
  const unknown = key.find((name) => !relation.columns.has(name));
  if (unknown !== undefined) throw new Refusal(400, '42703', `column "${unknown}" does not exist`);
  if (!key.length) return '';
  // `excluded` is the row that could not be inserted. With no columns there is nothing to set, so
  // merging falls back to leaving the existing row alone. `names` are quoted already, `key` is
  // not.
  const action =
    prefer.resolution === 'merge-duplicates' && names.length
      ? `update set ${names.map((name) => `${name} = excluded.${name}`).join(', ')}`
      : 'nothing';
  return ` on conflict (${key.map(quoted).join(', ')}) do ${action}`;
}

export async function updateRows(ask: Ask, relation: Relation): Promise<Answer> {
  const body = parseJson(ask.body);
  if (!isObject(body)) throw invalidJson();
  const columns = columnsToWrite(ask, relation, [body]);
  const query = queryOf(ask);
  // An empty object changes nothing, and `set` without assignments would be no valid SQL.
  if (!columns.length) return nothingWritten(ask);

  const statement = new Statement(ask.maxRows);
  const alias = statement.alias();
  const json = statement.value(ask.body, 'json');
  const values = columns.map(({ name }) => `${quoted(name)} = given.${quoted(name)}`).join(', ');
  const sql =
    `update ${relation.sql} as ${alias} set ${values} ` +
    `from json_to_record(${json}) as given(${recordType(columns)})` +
    restriction('UPDATE', statement, query, { relation, alias });
  return write(ask, relation, query, { statement, alias, sql });
}

export async function deleteRows(ask: Ask, relation: Relation): Promise<Answer> {
  const query = queryOf(ask);
  const statement = new Statement(ask.maxRows);
  const alias = statement.alias();
  const sql =
    `delete from ${relation.sql} as ${alias}` +
    restriction('DELETE', statement, query, { relation, alias });
  return write(ask, relation, query, { statement, alias, sql });
}

/** Hosted projects refuse to change a whole table at once. */
function restriction(
  verb: string,
  statement: Statement,
  query: Rows,
  source: { relation: Relation; alias: string },
) {
  // Only filters on the rows themselves count. Inner embeds narrow what `write` gives back, not
  // what is changed.
  const conditions = statement.conditions(query.conditions, query, source);
  if (!conditions.length) throw new Refusal(400, '21000', `${verb} requires a WHERE clause`);
  return ` where ${conditions.join(' and ')}`;
}
