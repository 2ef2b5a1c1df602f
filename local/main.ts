/*
 * Starts the local backend from the command line, prints its key, accounts and address, and runs
 * until a signal closes it. With `--memory` the database is made here and handed over, and nothing
 * is kept; otherwise `db` stays undefined. Each mail ends as a text file and as a line on the
 * console.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { parseArgs } from 'node:util';

import type { Env } from '../supabase/functions/_shared/env.ts';
import { startBackend } from './backend.ts';
import { localFolder } from './database.ts';
import { endWith } from './end.ts';
import type { Mail } from './mail.ts';
import { hostedDatabase } from './postgres/index.ts';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: process.env.PORT ?? '54321' },
    fresh: { type: 'boolean', default: false },
    memory: { type: 'boolean', default: false },
  },
});

async function onMail({ to, subject, text }: Mail) {
  const folder = join(localFolder, 'mails');
  await mkdir(folder, { recursive: true });
  // Some file systems refuse colons: `10:15:30.123Z` becomes `10-15-30.123Z`, which still sorts by
  // time.
  const file = join(folder, `${new Date().toISOString().replaceAll(':', '-')}.txt`);
  await writeFile(file, `To: ${to}\nSubject: ${subject}\n\n${text}\n`);
  console.log(`mail to ${to}: ${text}`);
}

const backend = await startBackend({
  port: Number(values.port),
  keep: !values.memory,
  // What nobody keeps is a test, and a test had better meet the rights of a hosted project.
  db: values.memory ? await hostedDatabase() : undefined,
  fresh: values.fresh,
  secrets: process.env as Partial<Env>,
  onMail,
}).catch((error: Error) => {
  // `process.exit` does not return, so everything below can count on a started backend.
  console.error(error.message);
  process.exit(1);
});

const accounts = await backend.db.query<{ email: string }>(
  'select email from auth.users order by created_at, email',
);
console.log(`key ${backend.anonKey}`);
console.log(`accounts ${accounts.rows.map(({ email }) => email).join(' ') || 'none'}`);
console.log(`ready ${backend.url}`);

endWith(backend.close);
