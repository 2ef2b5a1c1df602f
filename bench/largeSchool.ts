import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';

import { supabaseFolder } from '../local/config.ts';
import { localFolder, migratedDatabase, openDatabase } from '../local/database.ts';

type Period = { first: string; last: string };

const rowsFile = join(import.meta.dirname, 'school.sql');

async function largeSchool(period: Period, dataDir?: string) {
  const db = await migratedDatabase({ dataDir });
  await db.exec('create temporary table period (first date, last date)');
  await db.query('insert into period values ($1, $2)', [period.first, period.last]);
  await db.exec(await readFile(rowsFile, 'utf8'));
  await db.exec('vacuum analyze');
  return db;
}

/** Loaded once, and anew when the period or the tables change. */
async function largeSchoolOnDisk(period: Period) {
  const migrations = join(supabaseFolder, 'migrations');
  const files = (await readdir(migrations)).sort().map((name) => join(migrations, name));
  const hash = createHash('sha256').update(JSON.stringify(period));
  for (const file of [rowsFile, ...files]) hash.update(await readFile(file));

  const folder = join(localFolder, 'bench', 'schools');
  const kept = join(folder, hash.digest('hex').slice(0, 16));
  if (!existsSync(kept)) {
    await rm(folder, { recursive: true, force: true });
    await mkdir(folder, { recursive: true });
    console.log('Loading five years of a large school: some minutes, once.');
    const draft = `${kept}.draft`;
    await (await largeSchool(period, draft)).close();
    await rename(draft, kept);
  }
  return openDatabase(kept);
}

/** The last weekday of last month, so that the rows of one month end on it. */
function lastSchoolDay(now = new Date()) {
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
