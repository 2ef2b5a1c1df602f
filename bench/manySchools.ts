/*
 * Opens two PostgreSQL databases that hold the same small school, one of them with the rows of
 * `neighbours.sql` added. Both come from `keptFolder`, and the neighbours' SQL is part of what is
 * hashed, so editing it rebuilds the hundred schools.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';

import { makeData, openData } from '../local/postgres/index.ts';
import { keptFolder, lastSchoolDay, loadSchool } from './largeSchool.ts';

const CHILDREN = 60;
const MONTHS = 3;
const PICTURES = 10;

/** A small school alone and among a hundred, on PostgreSQL's own settings: `random_page_cost` is 4. */
export async function openManySchools() {
  const last = lastSchoolDay();
  const start = new Date(last);
  // The day is set to 1 in the same call: three months before the 31st of May would otherwise
  // overflow from February into March. The period is three whole months and the last one.
  start.setUTCMonth(start.getUTCMonth() - MONTHS, 1);
  const period = { first: start.toISOString().slice(0, 10), last };

  const open = async (name: string, neighbours = '') => {
    const data = await keptFolder(name, [period, neighbours], (draft) =>
      makeData(draft, async (db) => {
        if (neighbours) console.log('Loading a hundred schools: a minute or two, once.');
        await db.exec('reset role');
        await loadSchool(db, period, CHILDREN);
        await db.exec(neighbours);
        await db.exec('vacuum analyze');
      }),
    );
    return openData(data);
  };
  const one = await open('one-school');
  const many = await open(
    'hundred-schools',
    await readFile(join(import.meta.dirname, 'neighbours.sql'), 'utf8'),
  );

  const { rows } = await one.query<{ day: string }>(
    `select distinct date::text as day from public.pe_daily_records order by day desc limit ${PICTURES}`,
  );
  // Newest first, and fewer than ten if fewer days have records.
  return { one, many, days: rows.map(({ day }) => day) };
}
export type ManySchools = Awaited<ReturnType<typeof openManySchools>>;
