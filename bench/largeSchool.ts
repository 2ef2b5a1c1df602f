/*
 * Fills databases with a school's rows for a given period and keeps the ones that take long to
 * build on disk. A kept folder is named by a hash of the request and of the SQL files, so a change
 * in either leads to a new build. `openLargeSchools` pairs five years read from such a folder with
 * one month that is loaded at each call.
 */
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readFile, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';

import {
  type Database,
  localFolder,
  migratedDatabase,
  migrationFiles,
  openDatabase,
} from '../local/database.ts';

type Period = { first: string; last: string };

const rowsFile = join(import.meta.dirname, 'school.sql');

/**
 * Works once per connection: the temporary table `period` must not exist yet, and has to be there
 * before the rows' SQL runs.
 */
export async function loadSchool(db: Database, { first, last }: Period, places: number) {
  await db.exec(`create temporary table period as
    select date '${first}' as first, date '${last}' as last, ${places} as places`);
  await db.exec(await readFile(rowsFile, 'utf8'));
}

async function largeSchool(period: Period, dataDir?: string) {
  const db = await migratedDatabase({ dataDir });
  await loadSchool(db, period, 300);
  await db.exec('vacuum analyze');
  return db;
}

/** A data folder that is made once, and anew when what is asked for or the tables change. */
export async function keptFolder(
  name: string,
  asked: object,
  make: (draft: string) => Promise<unknown>,
) {
  const hash = createHash('sha256').update(JSON.stringify(asked));
  for (const file of [rowsFile, ...(await migrationFiles())]) {
    hash.update(await readFile(file));
  }

  const folder = join(localFolder, 'bench', name);
  const kept = join(folder, hash.digest('hex').slice(0, 16));
  if (!existsSync(kept)) {
    // Clears builds under older hashes too, and a draft that a broken run left.
    await rm(folder, { recursive: true, force: true });
    await mkdir(folder, { recursive: true });
    const draft = `${kept}.draft`;
    await make(draft);
    // Only a finished build gets the final name, so an interrupted one is never taken for kept.
    await rename(draft, kept);
  }
  return kept;
}

async function largeSchoolOnDisk(period: Period) {
  const kept = await keptFolder('schools', period, async (draft) => {
    console.log('Loading five years of a large school: some minutes, once.');
    // Closed before the folder is renamed.
    await (await largeSchool(period, draft)).close();
  });
  return openDatabase(kept);
}

/** The last weekday of last month, so that the rows of one month end on it. */
export function lastSchoolDay(now = new Date()) {
  // Day 0 is the last day of the month before: in March, index 2, it gives the end of February.
  // Sunday is 0 and Saturday 6, both 0 modulo 6, so a month that ends on a Sunday goes back two
  // days to Friday.
  const day = new Date(Date.UTC(now.getFullYear(), now.getMonth(), 0));
  while (day.getUTCDay() % 6 === 0) day.setUTCDate(day.getUTCDate() - 1);
  return day.toISOString().slice(0, 10);
}

/** The same school after five years and after one month. */
export async function openLargeSchools() {
  const last = lastSchoolDay();
  const [year, month] = last.split('-');
  return {
    last,
    long: await largeSchoolOnDisk({ first: `${Number(year) - 5}-${month}-01`, last }),
    short: await largeSchool({ first: `${year}-${month}-01`, last }),
  };
}
export type LargeSchools = Awaited<ReturnType<typeof openLargeSchools>>;
