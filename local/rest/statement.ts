/*
 * Turns a parsed request for rows into the text of one SQL statement with numbered parameters, and
 * finds the foreign-key link that an embed means. `select` calls itself for embeds, so nested rows
 * become subqueries tied to the outer row by its alias. The parts of one statement share a single
 * `Statement`, with its list of values and its alias counter, so the text must be run with the
 * `values` of the same instance. Names that the schema does not know end as a `Refusal` while the
 * text is still being built.
 */
import {
  embedNamed,
  isEmbed,
  operators,
  type Comparison,
  type Condition,
  type Embed,
  type Field,
  type Order,
  type Rows,
} from './query.ts';
import { Refusal } from './refusal.ts';
import { quoted, type Column, type Link, type Relation } from './schema.ts';

type Source = { relation: Relation; alias: string };
/**
 * `from` takes the place of the table, `join` gets the alias that `select` has just made and
 * returns the condition that ties it to the outer row, and `most` is an upper bound on whatever
 * limit the request sets.
 */
type Limits = { from?: string; join?: (alias: string) => string; most?: number };

/**
 * Starts with a space and is empty without conditions, so callers append it directly to a table's
 * alias.
 */
const all = (conditions: string[]) =>
  conditions.length ? ` where ${conditions.join(' and ')}` : '';

/** Some thousand levels exhaust the embedded database's stack, which ends it. */
function nestsTooDeep(json: string) {
  let depth = 0;
  for (const [bracket] of json.matchAll(/[[\]{}]/g)) {
    depth += bracket === '[' || bracket === '{' ? 1 : -1;
    if (depth > 200) return true;
  }
  return false;
}

const columnOf = (relation: Relation, name: string): Column => {
  const column = relation.columns.get(name);
  if (!column) throw new Refusal(400, '42703', `column ${relation.name}.${name} does not exist`);
  return column;
};

/**
 * One SQL statement. Names stand in it only after they were found in the schema, and quoted; all that
 * a request brings as a value goes along as a parameter.
 */
export class Statement {
  readonly values: string[] = [];
  #aliases = 0;
  readonly #maxRows: number;

  constructor(maxRows: number) {
    this.#maxRows = maxRows;
  }

  value(value: string, type = 'text') {
    // The prefix covers `json`, `jsonb` and arrays of them. The check comes before the push, so a
    // refused value leaves no parameter behind.
    if (type.startsWith('json') && nestsTooDeep(value)) {
      throw new Refusal(400, '54001', 'JSON is nested too deeply');
    }
    // `push` returns the new length, which is just the parameter's number, as these start at 1:
    // the third value, cast to `bigint`, becomes `$3::text::bigint`. The inner cast lets the
    // driver send plain strings whatever the final type. `type` enters the text as it stands, so
    // it must come from the schema or the code, not from a request.
    return `$${this.values.push(value)}::text::${type}`;
  }

  /**
   * Unique within the statement, which keeps a table apart from itself when it is embedded in its
   * own rows.
   */
  alias() {
    return `t${++this.#aliases}`;
  }

  /** The rows asked for, of a table or of what `from` gives in its shape. */
  select(rows: Rows, relation: Relation, { from = relation.sql, join, most }: Limits = {}): string {
    const source = { relation, alias: this.alias() };
    const items = this.#items(rows, source).join(', ');
    const where = all([...(join ? [join(source.alias)] : []), ...this.#where(rows, source)]);
    const order = rows.order.map((each) => this.#order(each, rows, source));
    // With a limit of 50 and `most` of 1 this is 1; with neither it stays infinite and no clause
    // is written. A limit of 0 is kept, while an offset of 0 is left out as it changes nothing.
    const limit = Math.min(rows.limit ?? Infinity, most ?? Infinity);
    return (
      `select ${items} from ${from} as ${source.alias}${where}` +
      (order.length ? ` order by ${order.join(', ')}` : '') +
      (limit < Infinity ? ` limit ${this.value(String(limit), 'bigint')}` : '') +
      (rows.offset ? ` offset ${this.value(String(rows.offset), 'bigint')}` : '')
    );
  }

  /** Conditions on the rows themselves, without those that come with inner embeds. */
  conditions(conditions: Condition[], rows: Rows, source: Source): string[] {
    return conditions.map((condition) => this.#condition(condition, rows, source));
  }

  #where(rows: Rows, source: Source) {
    // An inner embed also filters its parent: the outer row stays only if a related row exists.
    const inner = rows.items.filter(isEmbed).filter((embed) => embed.inner);
    return [
      ...this.conditions(rows.conditions, rows, source),
      ...inner.map((embed) => this.#exists(embed, source)),
    ];
  }

  #items(rows: Rows, source: Source): string[] {
    // `flatMap` lets an embed with empty brackets add nothing to the list.
    return rows.items.flatMap((item) => {
      if (item === '*') return `${source.alias}.*`;
      if (isEmbed(item)) {
        if (item.rows.items.length) return `${this.#embedded(item, source)} as ${quoted(item.key)}`;
        // Empty brackets only serve filters, but must lead somewhere all the same.
        findLink(source.relation, item.target, item.hint);
        return [];
      }
      // Written like a column, `count` is the number of rows.
      const counts = item.field.column === 'count' && !source.relation.columns.has('count');
      const value = counts ? `count(${source.alias}.*)` : this.#field(item.field, source).sql;
      return `${value} as ${quoted(item.key)}`;
    });
  }

  /**
   * A link to one row gives an object, or null when nothing matches; a link to many gives an
   * array. `json_agg` over no rows is null, hence the `coalesce` to an empty list.
   */
  #embedded({ target, hint, rows }: Embed, source: Source) {
    const link = findLink(source.relation, target, hint);
    // The outer alias is known here, the inner one only once `select` has made it, so the
    // condition is passed as a function.
    const join = (alias: string) => joined(link, source.alias, alias);
    if (link.kind === 'many-to-one' || link.kind === 'one-to-one') {
      return `(select row_to_json(r.*) from (${this.select(rows, link.to, { join, most: 1 })}) r)`;
    }
    const many = this.select(rows, link.to, { join, most: this.#maxRows });
    return `(select coalesce(json_agg(r.*), '[]') from (${many}) r)`;
  }

  /**
   * Goes back through `#where`, so the embed's filters and its own inner embeds count too. Its
   * order and limit play no part.
   */
  #exists({ target, hint, rows }: Embed, source: Source) {
    const link = findLink(source.relation, target, hint);
    const other = { relation: link.to, alias: this.alias() };
    const where = all([joined(link, source.alias, other.alias), ...this.#where(rows, other)]);
    return `exists (select from ${link.to.sql} as ${other.alias}${where})`;
  }

  #order({ embed: name, field, descending, nulls }: Order, rows: Rows, source: Source) {
    const direction = `${descending ? ' desc' : ''}${nulls ? ` nulls ${nulls}` : ''}`;
    if (name === undefined) return this.#field(field, source).sql + direction;
    const embed = embedNamed(rows, name);
    if (!embed) {
      throw new Refusal(
        400,
        'PGRST108',
        `'${name}' is not an embedded resource in this request`,
        null,
        `Verify that '${name}' is included in the 'select' query parameter.`,
      );
    }
    const link = findLink(source.relation, embed.target, embed.hint);
    // A link to many rows offers no single value to sort the outer row by.
    if (link.kind !== 'many-to-one' && link.kind !== 'one-to-one') {
      throw new Refusal(
        400,
        'PGRST118',
        `A related order on '${name}' is not possible`,
        `'${source.relation.name}' and '${name}' do not form a many-to-one or one-to-one relationship`,
      );
    }
    const other = { relation: link.to, alias: this.alias() };
    const where = all([joined(link, source.alias, other.alias)]);
    const value = this.#field(field, other).sql;
    return `(select ${value} from ${link.to.sql} as ${other.alias}${where} limit 1)${direction}`;
  }

  /**
   * Gives the expression together with the type that a value compared with it is cast to.
   */
  #field({ column: name, path }: Field, { relation, alias }: Source) {
    const column = columnOf(relation, name);
    const sql = `${alias}.${quoted(name)}`;
    const last = path.at(-1);
    if (!last) return { sql, type: column.type };
    const steps = path.map(({ key, asText }) => {
      // Postgres takes an integer after an arrow as an array position, negative ones counting from
      // the end, and text as an object key. The path `a`, then `0` as text, on column `data` gives
      // `(t1."data" -> $1::text::text ->> $2::text::int)`.
      const type = /^-?\d+$/.test(key) ? 'int' : 'text';
      return `${asText ? '->>' : '->'} ${this.value(key, type)}`;
    });
    // The arrows work on JSON only, so a column of another type is converted first.
    const start = column.type === 'jsonb' || column.type === 'json' ? sql : `to_jsonb(${sql})`;
    return { sql: `(${start} ${steps.join(' ')})`, type: last.asText ? 'text' : 'jsonb' };
  }

  #condition(condition: Condition, rows: Rows, source: Source): string {
    if ('conditions' in condition) {
      const parts = this.conditions(condition.conditions, rows, source);
      return `${condition.not ? 'not ' : ''}(${parts.join(` ${condition.join} `)})`;
    }
    const { field, not, operator, value } = condition;
    // A real column wins over an embed of the same name.
    const embed = source.relation.columns.has(field.column)
      ? undefined
      : embedNamed(rows, field.column);
    // `is.null` on an embed asks for rows without related ones, so it becomes `not exists`, and
    // its negation `exists`.
    if (embed && operator === 'is' && value === 'null') {
      return `${not ? '' : 'not '}${this.#exists(embed, source)}`;
    }
    return `${not ? 'not ' : ''}${this.#comparison(condition, source)}`;
  }

  #comparison({ field, operator, quantifier, value }: Comparison, source: Source) {
    const { sql, type } = this.#field(field, source);
    if (Array.isArray(value)) {
      // The whole list travels as one array literal: `a` and `b"c` become `{"a","b\"c"}`. The
      // quotes keep commas inside an element and the word null as text. An empty list gives `{}`,
      // which matches no row.
      const list = `{${value.map((each) => `"${each.replace(/["\\]/g, '\\$&')}"`).join()}}`;
      return `(${sql} = any (${this.value(list, `${type}[]`)}))`;
    }
    if (operator === 'is') {
      // What follows `is` is a keyword and cannot be a parameter, so it goes into the text only
      // after being found in this list; `not_null` becomes `not null`.
      const kind = value.toLowerCase().replace('_', ' ');
      if (!['null', 'not null', 'true', 'false', 'unknown'].includes(kind)) {
        throw new Refusal(
          400,
          'PGRST100',
          `"failed to parse filter (is.${value})" (line 1, column 4)`,
          'expecting null, not_null, true, false or unknown',
        );
      }
      return `(${sql} is ${kind})`;
    }
    const pattern = operator === 'like' || operator === 'ilike';
    // `*` stands for `%` in patterns, so `*ana*` is matched as `%ana%`.
    const given = pattern ? value.replaceAll('*', '%') : value;
    const compared = pattern || operator.endsWith('match') ? 'text' : type;
    // With a quantifier the value is itself an array literal, hence the array type.
    const other = quantifier
      ? `${quantifier} (${this.value(given, `${compared}[]`)})`
      : this.value(given, compared);
    return `(${sql} ${operators[operator]} ${other})`;
  }
}

/**
 * `columns` belong to the `from` side and `toColumns` to the `to` side, paired by position. A link
 * through a third table needs a row `j` there that matches both sides; the fixed name does not
 * clash, as it is used only inside its own `exists`.
 */
function joined({ columns, toColumns, through }: Link, from: string, to: string) {
  const equal = (left: string, leftColumns: string[], right: string, rightColumns: string[]) =>
    leftColumns
      .map((column, i) => `${left}.${quoted(column)} = ${right}.${quoted(rightColumns[i] ?? '')}`)
      .join(' and ');
  if (!through) return equal(to, toColumns, from, columns);
  return (
    `exists (select from ${through.relation.sql} as j where ` +
    `${equal('j', through.columns, from, columns)} and ${equal('j', through.toColumns, to, toColumns)})`
  );
}

/** The one link that a request can mean by this name and hint. */
export function findLink(from: Relation, target: string, hint?: string): Link {
  // A key of several columns cannot be meant by one column's name.
  const single = (columns: string[], name: string) => columns.length === 1 && columns[0] === name;
  const found = from.links.filter((link) => {
    const { constraint, to, holdsKey, columns, toColumns, through } = link;
    // With a hint, the target must be the table's name, and the hint picks among its links by
    // constraint, by the table between, or by a key column on either side.
    if (hint !== undefined) {
      return (
        to.name === target &&
        (constraint === hint ||
          through?.relation.name === hint ||
          single(columns, hint) ||
          single(toColumns, hint))
      );
    }
    // Within one table, its name means the rows that point here; the key's column, the row pointed to.
    if (to.name === target) return to !== from || !holdsKey;
    return constraint === target || (holdsKey && single(columns, target));
  });
  const [link] = found;
  if (link && found.length === 1) return link;
  if (!link) {
    const hinted = hint === undefined ? '' : ` using the hint '${hint}'`;
    throw new Refusal(
      400,
      'PGRST200',
      `Could not find a relationship between '${from.name}' and '${target}' in the schema cache`,
      `Searched for a foreign key relationship between '${from.name}' and '${target}'${hinted} in the schema 'public', but no matches were found.`,
    );
  }
  // Each proposal is a target with a hint that can tell the links apart, such as
  // `'teachers!class_teachers'`.
  const ways = found.map(
    ({ through, constraint, to }) => `'${to.name}!${through?.relation.name ?? constraint}'`,
  );
  throw new Refusal(
    300,
    'PGRST201',
    `Could not embed because more than one relationship was found for '${from.name}' and '${target}'`,
    found.map(({ kind, constraint, to, columns, toColumns, through }) => ({
      cardinality: kind,
      embedding: `${from.name} with ${to.name}`,
      relationship: through
        ? `${through.relation.name} using ${through.relation.name}(${through.columns.join(', ')}) and ${through.relation.name}(${through.toColumns.join(', ')})`
        : `${constraint} using ${from.name}(${columns.join(', ')}) and ${to.name}(${toColumns.join(', ')})`,
    })),
    `Try changing '${target}' to one of the following: ${ways.join(', ')}. Find the desired relationship in the 'details' key.`,
  );
}
