import { randomBytes } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import type { Env } from '../supabase/functions/_shared/env.ts';
import {
  type Database,
  fingerprint,
  localFolder,
  openDatabase,
  seededDatabase,
} from './database.ts';
import type { Mail } from './mail.ts';
import { serve } from './server.ts';

type Options = {
  port?: number;
  /** Keeps everything in `.local/`, else nothing outlives the backend. */
  keep?: boolean;
  /** Starts on the demo schools again. */
  fresh?: boolean;
  /** In place of a new embedded one. */
  db?: Database;
  secrets?: Partial<Env>;
  onMail?: (mail: Mail) => void;
};

const keptFolder = join(localFolder, 'backend');
const keptBy = join(localFolder, 'backend.pid');

const isRunning = (pid: number) => {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
};

/** What the last run left, unless that is not wanted or migrations or seed have changed since. */
async function keptState(fresh: boolean) {
  await mkdir(localFolder, { recursive: true });
  // Two processes on one database would ruin it.
  const other = existsSync(keptBy) ? Number(await readFile(keptBy, 'utf8')) : 0;
  if (other && other !== process.pid && isRunning(other)) {
    throw new Error(`The backend already runs as process ${other} (${keptBy})`);
  }
  await writeFile(keptBy, String(process.pid));

  const stampFile = join(keptFolder, 'stamp');
  const stamp = await fingerprint();
  const isCurrent =
    !fresh && existsSync(stampFile) && (await readFile(stampFile, 'utf8')) === stamp;
  const data = join(keptFolder, 'database');
  const files = join(keptFolder, 'files');
  const keyFile = join(keptFolder, 'key');
  if (!isCurrent) {
    await rm(keptFolder, { recursive: true, force: true });
    await mkdir(files, { recursive: true });
    await writeFile(keyFile, randomBytes(32).toString('hex'), { mode: 0o600 });
  }
  const db = isCurrent ? await openDatabase(data) : await seededDatabase(data);
  await writeFile(stampFile, stamp);
  const leave = () => rm(keptBy);
  return { db, files, key: await readFile(keyFile, 'utf8'), leave };
}

async function passingState(db?: Database) {
  const files = await mkdtemp(join(tmpdir(), 'norvela-'));
  const leave = () => rm(files, { recursive: true, force: true });
  return { db: db ?? (await seededDatabase()), files, key: randomBytes(32).toString('hex'), leave };
}

/** The demo's announcements name their pictures by whole addresses, at the port of an earlier start. */
const moveAddresses = (db: Database, url: string) =>
  db.query(
    `update public.announcements
     set cover_photo_url = regexp_replace(cover_photo_url, '^http://127.0.0.1:\\d+', $1),
         attachment_urls = regexp_replace(attachment_urls::text, 'http://127.0.0.1:\\d+', $1, 'g')::text[]
     where cover_photo_url like 'http://127.0.0.1:%' and cover_photo_url not like $1 || '/%'`,
    [url],
  );

/** The whole backend with the demo schools, on an address of its own. */
export async function startBackend(options: Options = {}) {
  const { port = 0, keep = false, fresh = false, db, secrets, onMail } = options;
  const { leave, ...state } = keep ? await keptState(fresh) : await passingState(db);
  const mails: Mail[] = [];
  const deliver = (mail: Mail) => {
    mails.push(mail);
    onMail?.(mail);
  };
  try {
    const server = await serve({ ...state, port, secrets, deliver });
    await moveAddresses(state.db, server.url);
    return {
      ...server,
      /** The mails sent so far. */
      mails,
      async close() {
        await server.close();
        await leave();
      },
    };
  } catch (error) {
    await state.db.close();
    await leave();
    throw error;
  }
}
