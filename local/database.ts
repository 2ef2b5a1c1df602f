import { createHash, randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { extname, join } from 'node:path';

import { PGlite, type PGliteOptions } from '@electric-sql/pglite';
import { pgcrypto } from '@electric-sql/pglite/contrib/pgcrypto';

import { config, supabaseFolder } from './config.ts';

/** What this platform asks of a database: the embedded one, or in the database tests a real PostgreSQL. */
type Connection = {
  query<Row>(sql: string, values?: unknown[]): Promise<{ rows: Row[]; affectedRows?: number }>;
  exec(sql: string): Promise<unknown>;
};
export type Transaction = Connection & { rollback(): Promise<void> };
export type Database = Connection & {
  transaction<T>(work: (tx: Transaction) => Promise<T>): Promise<T>;
  listen(channel: string, told: () => void): Promise<() => Promise<void>>;
  close(): Promise<void>;
};

/** Everything that this platform keeps on the disk; ignored by git. */
export const localFolder = join(import.meta.dirname, '../.local');

export const platformFile = join(import.meta.dirname, 'platform.sql');
/** What the hosted platform has besides. */
export const hostedFile = join(import.meta.dirname, 'postgres/hosted.sql');

const seedTypes: Record<string, string> = {
  '.jpg': 'image/jpeg',
  '.png': 'image/png',
  '.webp': 'image/webp',
  '.pdf': 'application/pdf',
  '.mp4': 'video/mp4',
};

async function sqlFiles(folder: string) {
  if (!existsSync(folder)) return [];
  const names = (await readdir(folder)).filter((name) => name.endsWith('.sql')).sort();
  return names.map((name) => join(folder, name));
}

export const migrationFiles = () => sqlFiles(join(supabaseFolder, 'migrations'));

const seedFiles = async () => [
  join(supabaseFolder, 'seed.sql'),
  ...(await sqlFiles(join(supabaseFolder, 'seeds'))),
];

type SqlError = Error & { position?: string; detail?: string; where?: string };

export async function run(db: Database, files: string[], prepared = (text: string) => text) {
  for (const file of files) {
    const text = prepared(await readFile(file, 'utf8'));
    try {
      await db.exec(text);
      // The platform's tool runs each file in a session of its own settings.
      await db.exec('reset all');
    } catch (error) {
      // The error itself would print the whole file.
      const { message, position, detail, where } = error as SqlError;
      const line = position ? `:${text.slice(0, Number(position)).split('\n').length}` : '';
      const place = file.slice(supabaseFolder.length + 1) + line;
      throw new Error([`${place}: ${message}`, detail, where].filter(Boolean).join('\n'));
    }
  }
}

export const openDatabase = (dataDir?: string, loadDataDir?: Blob) =>
  PGlite.create({ dataDir, loadDataDir, extensions: { pgcrypto } });

/** An empty database as a hosted project gives it, with the migrations applied as they stand. */
export async function migratedDatabase(options: PGliteOptions = {}): Promise<PGlite> {
  const db = await PGlite.create({ ...options, extensions: { pgcrypto } });
  await run(db, [platformFile, ...(await migrationFiles())]);
  return db;
}

/**
 * This machine's clock, as today's difference to UTC: databases and phones from before Morocco's change of 2026 would
 * read the hours of a zone with a name each in their own way.
 */
function machineClock() {
  const ahead = -new Date().getTimezoneOffset() / 60;
  // Only whole hours have a zone that needs no name.
  if (!Number.isInteger(ahead)) return new Intl.DateTimeFormat().resolvedOptions().timeZone;
  return `Etc/GMT${ahead < 0 ? '+' : '-'}${Math.abs(ahead)}`;
}

/** The demo schools, dated relative to today in this machine's clock, and the files of their buckets. */
export async function seed(db: Database) {
  const clock = machineClock();
  await run(db, await seedFiles(), (text) => text.replaceAll('Africa/Casablanca', clock));
  for (const { bucket, folder } of config.bucketFiles) {
    if (!existsSync(folder)) continue;
    for (const entry of await readdir(folder, { recursive: true, withFileTypes: true })) {
      if (!entry.isFile() || entry.name.startsWith('.')) continue;
      const file = join(entry.parentPath, entry.name);
      const { size, mtime } = await stat(file);
      const mimetype = seedTypes[extname(file)] ?? 'application/octet-stream';
      await db.query(
        `insert into storage.objects (bucket_id, name, version, metadata) values ($1, $2, 'seed', $3)`,
        [
          bucket,
          file.slice(folder.length + 1),
          { size, mimetype, cacheControl: 'max-age=3600', lastModified: mtime.toISOString() },
        ],
      );
    }
  }
}

/** Changes with every file that the database is made from. */
export async function fingerprint() {
  const hash = createHash('sha256');
  const own = [platformFile, hostedFile];
  for (const file of [...own, ...(await migrationFiles()), ...(await seedFiles())]) {
    hash.update(file).update(await readFile(file));
  }
  for (const { folder } of config.bucketFiles) {
    if (existsSync(folder)) hash.update((await readdir(folder, { recursive: true })).join());
  }
  return hash.digest('hex').slice(0, 16);
}

/** The day's copy of the demo schools, made by whoever needs it first. */
export async function snapshot(kind: string, make: (draft: string) => Promise<void>) {
  const folder = join(localFolder, 'snapshots');
  const present = `${await fingerprint()}-${new Date().toISOString().slice(0, 10)}`;
  const clock = `${new Date().toLocaleDateString('sv')}-${machineClock().replaceAll('/', '-')}`;
  const file = join(folder, `${present}-${clock}.${kind}`);
  if (existsSync(file)) return file;
  await mkdir(folder, { recursive: true });
  // Others may be reading a copy of today's, in a clock or of a kind of their own.
  const older = (await readdir(folder)).filter((name) => !name.startsWith(present));
  // Made aside and renamed: several test files may start at once.
  const draft = `${file}.${randomUUID()}`;
  await make(draft);
  await rename(draft, file).catch(() => rm(draft, { recursive: true }));
  for (const name of older) {
    const other = join(folder, name);
    const age = Date.now() - ((await stat(other).catch(() => null))?.mtimeMs ?? Date.now());
    if (age > 600_000) await rm(other, { recursive: true, force: true });
  }
  return file;
}

/** The migrated and seeded database. */
export async function seededDatabase(dataDir?: string): Promise<PGlite> {
  const file = await snapshot('tar', async (draft) => {
    const db = await migratedDatabase();
    await seed(db);
    const dump = await db.dumpDataDir('none');
    await db.close();
    await writeFile(draft, Buffer.from(await dump.arrayBuffer()));
  });
  return openDatabase(dataDir, new Blob([await readFile(file)]));
}
