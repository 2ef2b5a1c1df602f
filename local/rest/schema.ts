/*
 * Reads the catalog of the database into a graph of relations, with their columns, primary keys
 * and links, and a list of procedures. Views carry no keys of their own, so `readSchema` traces
 * their columns back to the tables and gives them the keys and links whose columns they show.
 * Foreign keys are then linked from both sides. `linkThroughJunctions` comes last, as it builds on
 * the primary keys and direct links already found.
 */
import type { Database } from '../database.ts';
/**
 * `position` is the number the catalog gives the column; numbers of dropped columns are not
 * reused, so there may be gaps.
 */
export type Column = { position: number; name: string; type: string; default: string | null };

export type Relation = {
  name: string;
  /** Quoted, as SQL names it. */
  sql: string;
  columns: Map<string, Column>;
  /**
   * Empty when there is no primary key, or when a view does not show all of its columns.
   */
  primaryKey: string[];
  links: Link[];
};

/** A way from one table or view to another, along a foreign key. */
export type Link = {
  /**
   * Seen from the relation that holds the link: a book with one author has `many-to-one`, the
   * author `one-to-many`.
   */
  kind: 'many-to-one' | 'one-to-many' | 'one-to-one' | 'many-to-many';
  constraint: string;
  to: Relation;
  /**
   * Pairs with `toColumns` by index. In a link with `through`, it pairs with `through.columns`
   * instead, and `through.toColumns` with `toColumns`.
   */
  columns: string[];
  toColumns: string[];
  /** Whether the foreign key stands on this side. */
  holdsKey: boolean;
  through?: { relation: Relation; columns: string[]; toColumns: string[] };
};

export type Procedure = {
  name: string;
  sql: string;
  arguments: { name: string; type: string; required: boolean }[];
  /** The shape of its rows, or null when it gives plain values of `type`. */
  rows: Relation | null;
  type: string;
  many: boolean;
  nothing: boolean;
};

export type Schema = { relations: Map<string, Relation>; procedures: Procedure[] };

/**
 * Doubles the quotes inside, so `a"b` becomes `"a""b"` and cannot end the name early.
 */
export const quoted = (name: string) => `"${name.replaceAll('"', '""')}"`;

/**
 * Takes in more than is exposed: tables of other schemas, because views may draw on them, and
 * composite types, because procedures may return them. A view's definition comes from its
 * `_RETURN` rule and is null for plain tables.
 */
const relationsSql = `
  select c.oid::int, c.relname as name, n.nspname = 'public' and c.relkind <> 'c' as exposed,
         r.ev_action::text as definition,
         (select coalesce(jsonb_agg(jsonb_build_object(
                   'position', a.attnum, 'name', a.attname, 'type', format_type(a.atttypid, -1),
                   'default', case when a.attidentity <> ''
                     then format('nextval(%L)', pg_get_serial_sequence(format('%I.%I', n.nspname, c.relname), a.attname))
                     when a.attgenerated = '' then pg_get_expr(d.adbin, d.adrelid) end) order by a.attnum), '[]')
            from pg_attribute a left join pg_attrdef d on d.adrelid = a.attrelid and d.adnum = a.attnum
           where a.attrelid = c.oid and a.attnum > 0 and not a.attisdropped) as columns
    from pg_class c
    join pg_namespace n on n.oid = c.relnamespace
    left join pg_rewrite r on r.ev_class = c.oid and r.rulename = '_RETURN'
   where c.relkind in ('r', 'p', 'v', 'm', 'f', 'c')
     and n.nspname !~ '^pg_' and n.nspname <> 'information_schema'`;

/**
 * Constraints that partitions take over from their parent are left out by `conparentid = 0`. The
 * order by name keeps the order of links the same from one read to the next.
 */
const constraintsSql = `
  select conname as name, contype::text as kind, conrelid::int as "table", conkey::int[] as columns,
         confrelid::int as "toTable", confkey::int[] as "toColumns"
    from pg_constraint
   where contype in ('p', 'u', 'f') and conrelid <> 0 and conparentid = 0
   order by conname`;

/**
 * `proallargtypes` is null when a function has only input arguments, so `proargtypes` steps in and
 * the missing modes count as `i`.
 */
const proceduresSql = `
  select p.proname as name, p.proretset as many, p.prorettype = 'void'::regtype as nothing,
         t.typrelid::int as "rowType", format_type(t.oid, -1) as type, p.pronargdefaults as defaults,
         (select coalesce(jsonb_agg(jsonb_build_object(
                   'name', coalesce(p.proargnames[a.i], ''), 'type', format_type(a.type, -1),
                   'mode', coalesce(p.proargmodes[a.i]::text, 'i')) order by a.i), '[]')
            from unnest(coalesce(p.proallargtypes, p.proargtypes::oid[])) with ordinality as a (type, i)) as arguments
    from pg_proc p
    join pg_type t on t.oid = p.prorettype
   where p.pronamespace = 'public'::regnamespace and p.prokind = 'f'
     and p.prorettype <> all ('{trigger,event_trigger}'::regtype[])
   order by p.proname`;

type RelationRow = {
  oid: number;
  name: string;
  exposed: boolean;
  definition: string | null;
  columns: Column[];
};
type ConstraintRow = {
  name: string;
  kind: 'p' | 'u' | 'f';
  table: number;
  columns: number[];
  toTable: number;
  toColumns: number[];
};
type ProcedureRow = {
  name: string;
  many: boolean;
  nothing: boolean;
  rowType: number;
  type: string;
  defaults: number;
  arguments: { name: string; type: string; mode: 'i' | 'o' | 'b' | 'v' | 't' }[];
};

/** For each column of a view, by position, the column that it hands on unchanged. */
function originsOf(definition: string) {
  // The stored query is a tree in braces; a column of the view itself stands at the second level.
  let level = 0;
  let entries = '';
  // Escaped characters are matched first, so a brace inside a name does not change the level.
  for (const [token] of definition.matchAll(/\\.|[{}]|[^\\{}]+/gs)) {
    if (token === '{') level++;
    else if (token === '}') level--;
    else if (level === 2) entries += token;
  }
  const origins = new Map<number, { table: number; column: number }>();
  for (const [, position, table, column] of entries.matchAll(
    /:resno (\d+) .*?:resorigtbl (\d+) :resorigcol (\d+)/g,
  )) {
    // Table 0 marks a computed column, which has no origin to record.
    if (table !== '0')
      origins.set(Number(position), { table: Number(table), column: Number(column) });
  }
  return origins;
}

export async function readSchema(db: Database): Promise<Schema> {
  const [tables, constraints, functions] = await db.transaction(async (tx) => [
    (await tx.query<RelationRow>(relationsSql)).rows,
    (await tx.query<ConstraintRow>(constraintsSql)).rows,
    (await tx.query<ProcedureRow>(proceduresSql)).rows,
  ]);

  const relationOf = ({ name, columns }: Pick<RelationRow, 'name' | 'columns'>): Relation => ({
    name,
    sql: `public.${quoted(name)}`,
    columns: new Map(columns.map((column) => [column.name, column])),
    primaryKey: [],
    links: [],
  });
  // Only relations with a definition get an entry, so having one tells a view from a table.
  const origins = new Map(
    tables.flatMap(({ oid, definition }) =>
      definition ? [[oid, originsOf(definition)] as const] : [],
    ),
  );
  const relations = new Map<number, Relation>();
  /** By table: the exposed relations that show its columns, under which names. */
  const faces = new Map<number, { relation: Relation; names: Map<number, string> }[]>();
  for (const row of tables) {
    const relation = relationOf(row);
    relations.set(row.oid, relation);
    if (!row.exposed) continue;
    // By source table, then by the column's number there: the name under which this relation shows
    // it.
    const shown = new Map<number, Map<number, string>>();
    for (const { name, position } of row.columns) {
      let source = { table: row.oid, column: position };
      // Views may stand on other views, so each turn goes one level down until a table is reached.
      // A computed column stops at the view that computes it, where no foreign key can match.
      while (origins.has(source.table)) {
        const origin = origins.get(source.table)?.get(source.column);
        if (!origin) break;
        source = origin;
      }
      const names = shown.get(source.table) ?? new Map<number, string>();
      // A view that shows the same column twice is known by the first name.
      if (!names.has(source.column)) names.set(source.column, name);
      shown.set(source.table, names);
    }
    for (const [table, names] of shown) {
      faces.set(table, [...(faces.get(table) ?? []), { relation, names }]);
    }
  }
  /** Every exposed relation that shows all these columns of a table. */
  const facesWith = (table: number, columns: number[]) =>
    (faces.get(table) ?? []).flatMap(({ relation, names }) => {
      // A column that is not shown drops out, which the comparison of lengths detects. The order
      // of `columns` is kept, so both sides of a foreign key still pair by index.
      const shown = columns.flatMap((column) => names.get(column) ?? []);
      return shown.length === columns.length ? [{ relation, columns: shown }] : [];
    });

  // Sorting makes the order of columns irrelevant: a foreign key on columns 2 and 1 matches a
  // unique key on 1 and 2.
  const keyOf = (table: number, columns: number[]) => `${table}:${columns.toSorted().join()}`;
  const uniqueKeys = new Set(
    constraints
      .filter(({ kind }) => kind !== 'f')
      .map(({ table, columns }) => keyOf(table, columns)),
  );
  for (const { name: constraint, kind, table, columns, toTable, toColumns } of constraints) {
    if (kind === 'p') {
      for (const face of facesWith(table, columns)) face.relation.primaryKey = face.columns;
    }
    if (kind !== 'f') continue;
    // If the foreign key's own columns are unique, at most one row can point to each target, which
    // makes the link one-to-one.
    const unique = uniqueKeys.has(keyOf(table, columns));
    // Links every pair of faces: if each of the two tables also has one view showing the key, that
    // makes four pairs and eight links.
    for (const near of facesWith(table, columns)) {
      for (const far of facesWith(toTable, toColumns)) {
        near.relation.links.push({
          constraint,
          holdsKey: true,
          kind: unique ? 'one-to-one' : 'many-to-one',
          to: far.relation,
          columns: near.columns,
          toColumns: far.columns,
        });
        far.relation.links.push({
          constraint,
          holdsKey: false,
          kind: unique ? 'one-to-one' : 'one-to-many',
          to: near.relation,
          columns: far.columns,
          toColumns: near.columns,
        });
      }
    }
  }
  // Must wait for the loop to finish, since a junction's primary key and foreign keys may come
  // from constraints anywhere in the list.
  linkThroughJunctions([...relations.values()]);

  return {
    relations: new Map(
      tables.flatMap(({ oid, name, exposed }) => {
        // Names are unique only within one schema, so relations that are not exposed must stay out
        // of this map.
        const relation = relations.get(oid);
        return exposed && relation ? [[name, relation] as const] : [];
      }),
    ),
    procedures: functions.map((row) => {
      // Defaults belong to the last input arguments: with three given and one default, the first
      // two are required. An argument of mode `b` is both given and returned, so it appears in
      // both lists.
      const given = row.arguments.filter(({ mode }) => 'ibv'.includes(mode));
      const columns = row.arguments.filter(({ mode }) => 'obt'.includes(mode));
      // `rows` takes the columns of a known row type first, then those of the output arguments.
      // With neither, the procedure gives plain values and it is null.
      return {
        name: row.name,
        sql: `public.${quoted(row.name)}`,
        arguments: given.map(({ name, type }, i) => ({
          name,
          type,
          required: i < given.length - row.defaults,
        })),
        rows:
          relations.get(row.rowType) ??
          (columns.length
            ? relationOf({
                name: row.name,
                columns: columns.map((column, i) => ({
                  ...column,
                  position: i + 1,
                  default: null,
                })),
              })
            : null),
        type: row.type,
        many: row.many,
        nothing: row.nothing,
      };
    }),
  };
}

/** A table whose primary key holds two foreign keys joins the tables that they point to. */
function linkThroughJunctions(relations: Relation[]) {
  for (const relation of relations) {
    // For `post_tag` with the primary key `post_id, tag_id`, both foreign keys qualify. A foreign
    // key with a column outside the primary key does not make a junction.
    const keys = relation.links.filter(
      ({ holdsKey, columns }) =>
        holdsKey && columns.every((column) => relation.primaryKey.includes(column)),
    );
    for (const near of keys) {
      for (const far of keys) {
        // Skips a key paired with itself, and also with another view of the same target. Two
        // different keys meet twice, once in each order, so both ends get their link.
        if (near.constraint === far.constraint) continue;
        // Pushing here does not disturb the loops, which run over the filtered copy, and
        // `holdsKey: false` keeps the new links from being taken for foreign keys later on.
        near.to.links.push({
          kind: 'many-to-many',
          constraint: near.constraint,
          to: far.to,
          columns: near.toColumns,
          toColumns: far.toColumns,
          holdsKey: false,
          through: { relation, columns: near.columns, toColumns: far.columns },
        });
      }
    }
  }
}
