/*
 * Parses the parameters of an address into a tree of `Rows`, one node for the relation asked and
 * one for each embed. A `Reader` walks over a single text with sticky patterns, and its methods
 * call one another for nested embeds and condition groups. `readQuery` reads `select` first,
 * because the other parameters may be addressed to the embeds it creates. Text that does not fit,
 * or is left over at the end, is refused with its position.
 */
import { Refusal } from './refusal.ts';

/** A column, or a place inside a JSON column: `data->address->>city`. */
export type Field = { column: string; path: { key: string; asText: boolean }[] };

export type Comparison = {
  field: Field;
  not: boolean;
  /**
   * The name used in the address, such as `gte`, which is a key of `operators`, not the SQL sign.
   */
  operator: string;
  quantifier?: 'any' | 'all';
  value: string | string[];
};
export type Group = { join: 'and' | 'or'; not: boolean; conditions: Condition[] };
export type Condition = Comparison | Group;

export type Order = { embed?: string; field: Field; descending: boolean; nulls?: 'first' | 'last' };

/**
 * `key` is the alias if one is given, else the same as `target`. `inner` is set only by the
 * modifier `!inner`.
 */
export type Embed = { key: string; target: string; hint?: string; inner: boolean; rows: Rows };
export type Item = '*' | { key: string; field: Field } | Embed;

/** What is asked of one table, view or set of rows, with everything embedded in it. */
export type Rows = {
  items: Item[];
  conditions: Condition[];
  order: Order[];
  limit?: number;
  offset?: number;
};

export const operators: Record<string, string> = {
  eq: '=',
  neq: '<>',
  gt: '>',
  gte: '>=',
  lt: '<',
  lte: '<=',
  like: 'like',
  ilike: 'ilike',
  match: '~',
  imatch: '~*',
  cs: '@>',
  cd: '<@',
  ov: '&&',
  sl: '<<',
  sr: '>>',
  nxr: '&<',
  nxl: '&>',
  adj: '-|-',
  isdistinct: 'is distinct from',
  in: '= any',
  is: 'is',
};
/**
 * The groups are the `not.` prefix, an operator that takes a quantifier, the quantifier, and an
 * operator without one. The closing dot is part of the match, so `gte.5` is not cut short as `gt`,
 * and the value starts right after it.
 */
const operator = new RegExp(
  `(not\\.)?(?:(eq|gte?|lte?|i?like|i?match)\\((any|all)\\)|(${Object.keys(operators).join('|')}))\\.`,
  'y',
);
/**
 * A hyphen belongs to a plain name unless `>` follows: `first-name` is one name, while
 * `data->city` stops before the arrow. Other signs, such as dots and commas, need the quoted form.
 */
const name = /"((?:[^"\\]|\\.)*)"|((?:[\p{L}\p{N}\p{M}_$ ]|-(?!>))+)/uy;

const unescaped = (text: string) => text.replace(/\\(.)/gs, '$1');

export const isComparison = (text: string) => {
  // A sticky pattern keeps its position between calls, and this one is shared with `Reader`, so it
  // has to start from zero here.
  operator.lastIndex = 0;
  return operator.test(text);
};

/** Some hundred levels exhaust the embedded database's stack, which ends it. */
const deepest = 20;

class Reader {
  #at = 0;
  #depth = 0;
  readonly text: string;
  readonly what: string;

  constructor(text: string, what: string) {
    this.text = text;
    this.what = what;
  }

  /** Takes what stands next if the pattern (always a sticky one) matches it. */
  take(pattern: RegExp) {
    pattern.lastIndex = this.#at;
    // A failed match leaves `#at` where it was, so callers can try one pattern after another.
    const found = pattern.exec(this.text);
    if (found) this.#at = pattern.lastIndex;
    return found;
  }

  need(pattern: RegExp) {
    return this.take(pattern) ?? this.fail();
  }

  get done() {
    return this.#at === this.text.length;
  }

  fail(): never {
    const next = this.done ? 'end of input' : JSON.stringify(this.text.charAt(this.#at));
    throw new Refusal(
      400,
      'PGRST100',
      `"failed to parse ${this.what} (${this.text})" (line 1, column ${this.#at + 1})`,
      `unexpected ${next}`,
    );
  }

  /**
   * Without this check `limit=10abc` would pass as 10.
   */
  end<T>(result: T) {
    return this.done ? result : this.fail();
  }

  name() {
    const [, quoted, plain = ''] = this.need(name);
    return quoted === undefined ? plain : unescaped(quoted);
  }

  bracketed<T>(inside: () => T) {
    this.need(/\(/y);
    // Counts the brackets open at the same moment, so twenty nested levels pass and the next is
    // refused. Groups and embeds both come through here, which bounds the recursion of each.
    if (++this.#depth > deepest) this.fail();
    const result = inside();
    this.#depth--;
    this.need(/\)/y);
    return result;
  }

  list<T>(part: () => T) {
    const parts = [part()];
    while (this.take(/,/y)) parts.push(part());
    return parts;
  }

  /**
   * Reads the column itself unless the caller has already taken it. `data->address->>city` gives
   * the column `data` and the keys `address` (JSON) and `city` (text).
   */
  field(column = this.name()): Field {
    const path: Field['path'] = [];
    for (let arrow; (arrow = this.take(/->(>?)/y));) {
      path.push({ asText: arrow[1] === '>', key: this.name() });
    }
    return { column, path };
  }

  items(): Item[] {
    // The lookahead leaves the closing bracket for `bracketed` to take. An embed may therefore
    // list nothing, as in `author()`.
    return this.done || this.take(/(?=\))/y) ? [] : this.list(() => this.item());
  }

  item(): Item {
    if (this.take(/\*/y)) return '*';
    let target = this.name();
    let alias: string | undefined;
    // In `writer:author(name)` the key is `writer` and the target `author`. A double colon is left
    // unread, so a cast such as `id::text` ends in a refusal.
    if (this.take(/:(?!:)/y)) {
      alias = target;
      target = this.name();
    }
    // This has to come before the embeds, since `count()` would otherwise read as an embed without
    // items.
    if (this.take(target === 'count' ? /\(\)/y : /\.(count|sum|avg|min|max)\(\)/y)) {
      throw new Refusal(400, 'PGRST123', 'Use of aggregate functions is not allowed');
    }
    const modifiers: string[] = [];
    while (this.take(/!/y)) modifiers.push(this.name());
    // A modifier makes the item an embed, so brackets must follow it: `author!inner` alone is
    // refused.
    if (modifiers.length || this.take(/(?=\()/y)) {
      const items = this.bracketed(() => this.items());
      // Whatever is neither `inner` nor `left` is a hint, and only one is accepted.
      const hints = modifiers.filter((modifier) => modifier !== 'inner' && modifier !== 'left');
      if (hints.length > 1) this.fail();
      return {
        key: alias ?? target,
        target,
        hint: hints[0],
        inner: modifiers.includes('inner'),
        rows: { items, conditions: [], order: [] },
      };
    }
    const field = this.field(target);
    // Numeric keys are positions in an array and make poor names: `data->tags->0` is returned as
    // `tags`, and `data->0` falls back to `data`.
    const lastKey = field.path.findLast(({ key }) => !/^-?\d+$/.test(key))?.key;
    return { key: alias ?? lastKey ?? target, field };
  }

  order(): Order {
    const column = this.name();
    let embed: string | undefined;
    let field: Field;
    // `author(name).desc` orders by a field of the embed `author`; without brackets the name just
    // read is the column.
    if (this.take(/\(/y)) {
      embed = column;
      field = this.field();
      this.need(/\)/y);
    } else {
      field = this.field(column);
    }
    // The direction has to stand before the nulls, as in `desc.nullslast`. With neither, the order
    // is ascending and `nulls` stays undefined.
    const direction = this.take(/\.(asc|desc)/y)?.[1];
    const nulls = this.take(/\.nulls(first|last)/y)?.[1] as Order['nulls'];
    return { embed, field, descending: direction === 'desc', nulls };
  }

  /** `inGroup`: the value ends at a comma or bracket that is not quoted, else with the text. */
  comparison(field: Field, inGroup: boolean): Comparison {
    const [, not, quantified, quantifier, plain] = this.need(operator);
    const comparison = {
      field,
      not: not !== undefined,
      operator: quantified ?? plain ?? this.fail(),
      quantifier: quantifier as Comparison['quantifier'],
    };
    if (comparison.operator === 'in') {
      this.need(/\(/y);
      // Needed before the list, which would read `in.()` as one empty string instead of no values.
      if (this.take(/\)/y)) return { ...comparison, value: [] };
      const value = this.list(() => {
        // Quotes count only when a comma or bracket follows the closing one: `in.("a,b",c)` holds
        // `a,b` and `c`, while `"a"b` is kept with its quotes.
        const [, quoted, raw = ''] = this.need(/"((?:[^"\\]|\\.)*)"(?=[,)])|([^,)]*)/y);
        return quoted === undefined ? raw : unescaped(quoted);
      });
      this.need(/\)/y);
      return { ...comparison, value };
    }
    // Outside a group nothing follows the value, so commas, brackets and quotes are all part of
    // it.
    if (!inGroup) return { ...comparison, value: this.need(/.*/sy)[0] };
    const quoted = this.take(/"((?:[^"\\]|\\.)*)"(?=[,)])/y)?.[1];
    if (quoted !== undefined) return { ...comparison, value: unescaped(quoted) };
    // Braces are taken as a whole, since their commas do not end the value: in
    // `or=(tags.cs.{a,b},id.eq.1)` the first value is `{a,b}`.
    return { ...comparison, value: this.need(/\{(?:"(?:[^"\\]|\\.)*"|[^"{}])*\}|[^,)]*/y)[0] };
  }

  condition(): Condition {
    // The bracket must follow at once, so a column such as `order` is not mistaken for `or`.
    const group = this.take(/(not\.)?(and|or)(?=\()/y);
    if (group) return this.group(group[2] as Group['join'], group[1] !== undefined);
    const field = this.field();
    this.need(/\./y);
    return this.comparison(field, true);
  }

  group(join: Group['join'], not: boolean): Group {
    return { join, not, conditions: this.bracketed(() => this.list(() => this.condition())) };
  }
}

function wholeNumber(text: string, what: string) {
  const reader = new Reader(text, what);
  // Fifteen digits still fit a number exactly. A sign or a fraction is refused.
  return Number(reader.end(reader.need(/\d{1,15}/y)[0]));
}

export function namesIn(text: string, what: string) {
  const reader = new Reader(text, what);
  return reader.end(reader.list(() => reader.name()));
}

export const isEmbed = (item: Item): item is Embed => typeof item === 'object' && 'rows' in item;

/**
 * An alias goes before a target, so a name given in the request wins over another embed that has
 * it as its target.
 */
export const embedNamed = (rows: Rows, wanted: string) => {
  const embeds = rows.items.filter(isEmbed);
  return embeds.find(({ key }) => key === wanted) ?? embeds.find(({ target }) => target === wanted);
};

/** Reads what a request's address asks for. */
export function readQuery(parameters: [key: string, value: string][]): Rows {
  const select = new Reader(
    parameters.findLast(([key]) => key === 'select')?.[1] ?? '*',
    'select parameter',
  );
  const query: Rows = { items: select.end(select.items()), conditions: [], order: [] };

  for (const [key, value] of parameters) {
    if (key === 'select') continue;
    const reader = new Reader(key, 'filter');
    // `author.name` gives two fields: the last is what the value applies to, those before it are
    // the embeds that lead there.
    const fields = [reader.field()];
    while (reader.take(/\./y)) fields.push(reader.field());
    const last = reader.end(fields.pop()) ?? reader.fail();
    // In `author.not.or` the `not` belongs to the group, so it is removed before the rest is
    // looked up as embeds.
    const joins = (last.column === 'and' || last.column === 'or') && !last.path.length;
    const not = joins && fields.at(-1)?.column === 'not';
    if (not) fields.pop();

    let rows = query;
    for (const { column } of fields) {
      const embed = embedNamed(rows, column);
      if (!embed) {
        throw new Refusal(
          400,
          'PGRST108',
          `'${column}' is not an embedded resource in this request`,
          null,
          `Verify that '${column}' is included in the 'select' query parameter.`,
        );
      }
      rows = embed.rows;
    }

    // Groups and filters add up over the parameters, while a repeated `order`, `limit` or `offset`
    // replaces the one before.
    if (joins) {
      const tree = new Reader(value, 'logic tree');
      rows.conditions.push(tree.end(tree.group(last.column as Group['join'], not)));
    } else if (last.column === 'order' && !last.path.length) {
      const order = new Reader(value, 'order');
      rows.order = order.end(order.list(() => order.order()));
    } else if ((last.column === 'limit' || last.column === 'offset') && !last.path.length) {
      rows[last.column] = wholeNumber(value, last.column);
    } else {
      const filter = new Reader(value, 'filter');
      rows.conditions.push(filter.end(filter.comparison(last, false)));
    }
  }
  return query;
}
