/*
 * Generates the TypeScript types of the public schema from a freshly migrated database. The
 * structure and the column rights are read first, then reshaped so that the view `users` passes
 * for a table. The generator runs twice, once for insert rights and once for update rights, and
 * the two results are merged. The outcome is written to the types file, or with `--check` only
 * compared with it.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

import { generateTypescript, sortGeneratorMetadata } from '@supabase/postgrest-typegen/generation';
import { introspect } from '@supabase/postgrest-typegen/introspection';

import { migratedDatabase } from './database.ts';

const file = join(import.meta.dirname, '../src/data/database.types.ts');

/** What `users` shows of everybody; its other columns are blank for most readers. */
const alwaysShown = ['id', 'school_id', 'role_id', 'status', 'created_at'];

const db = await migratedDatabase();
const found = await introspect(db as never, { includedSchemas: ['public', 'private'] });
/**
 * Asks what the role `authenticated` may write in each column of the tables ('r') and views ('v'),
 * under names such as 'users.status'. Positive numbers leave out the system columns.
 */
const { rows: columns } = await db.query<{ name: string; insert: boolean; update: boolean }>(
  `select relname || '.' || attname as name,
          has_column_privilege('authenticated', c.oid, attnum, 'insert') as insert,
          has_column_privilege('authenticated', c.oid, attnum, 'update') as update
   from pg_class c join pg_attribute on attrelid = c.oid and attnum > 0
   where relnamespace = 'public'::regnamespace and relkind in ('r', 'v')`,
);
await db.close();

// The app meets the view `users` as a table: it links to others, and its first columns are never null.
const [users] = found.views;
// The views are emptied below, so a second one would vanish from the types without this stop.
if (found.views.length !== 1 || users?.name !== 'users') throw new Error('Unexpected views');
const isPublic = ({ schema }: { schema: string }) => schema === 'public';
/**
 * The first table lends `users` the fields that only tables have; the view's own values then
 * overwrite the shared ones, its name among them.
 */
const metadata = {
  ...found,
  schemas: found.schemas.filter(({ name }) => name === 'public'),
  tables: [...found.tables.filter(isPublic), { ...found.tables[0]!, ...users }],
  views: [],
  columns: found.columns
    .filter(isPublic)
    .map((column) =>
      column.table === 'users' && alwaysShown.includes(column.name)
        ? { ...column, is_nullable: false }
        : column,
    ),
  functions: found.functions.filter(isPublic),
  relationships: found.relationships.filter(isPublic),
};

/** What signed-in people may not write is `never`, so that a form that sends it does not compile. */
const typesFor = (right: 'insert' | 'update') => {
  const granted = new Set(columns.filter((column) => column[right]).map(({ name }) => name));
  // The generator types a column that is always generated as `never`, so a column without the
  // right is passed off as one.
  const written = metadata.columns.map((column) =>
    granted.has(`${column.table}.${column.name}`)
      ? column
      : { ...column, identity_generation: 'ALWAYS' as const },
  );
  return generateTypescript(sortGeneratorMetadata({ ...metadata, columns: written }), {
    postgrestVersion: '13',
    detectOneToOneRelationships: true,
  });
};
/**
 * Matches one `Update` block up to its first closing brace, so the block may hold no inner braces.
 */
const update = /^ +Update: \{[^}]*\}/gm;
const updates = (await typesFor('update')).matchAll(update);
/**
 * The blocks are paired by position: the first `Update` of one text takes the place of the first
 * in the other. That works because both texts list the same tables in the same order.
 */
const types = (await typesFor('insert')).replace(update, () => updates.next().value![0]);

if (!process.argv.includes('--check')) {
  await writeFile(file, types);
} else if ((await readFile(file, 'utf8')) !== types) {
  console.error('The types of the database are not current: run `npm run types` and commit them.');
  // Sets the code without ending the process, so the check fails once the script is done.
  process.exitCode = 1;
}
