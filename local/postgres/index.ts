import pg from 'pg';

import {
  type Database,
  hostedFile,
  migrationFiles,
  platformFile,
  run,
  seed,
  seededDatabase,
  snapshot,
  type Transaction,
} from '../database.ts';
import { isInstalled, startServer } from './server.ts';

const { INT8 } = pg.types.builtins;
pg.types.setTypeParser(INT8, Number);

/** A pool of connections that answers as the embedded database does. */
async function connect(place: pg.ClientConfig): Promise<Database> {
  // Each new one first has to learn the tables.
  const pool = new pg.Pool({ ...place, max: 6, idleTimeoutMillis: 0 });
  // A server that ends tells even connections that are on their way out; a query that fails rejects.
  pool.on('error', () => {});
  const over = (client: pg.Pool | pg.ClientBase) => ({
    query: async <Row>(sql: string, values?: unknown[]) => {
      const { rows, rowCount } = await client.query(sql, values);
      return { rows: rows as Row[], affectedRows: rowCount ?? 0 };
    },
    exec: (sql: string) => client.query(sql),
  });
  // What a script sets lasts for its next part, and only one connection listens.
  const own = await pool.connect();
  let last: Promise<unknown> = Promise.resolve();
  const inTurn = (sql: string) => (last = last.catch(() => {}).then(() => own.query(sql)));
  const told = new Map<string, () => void>();
  own.on('notification', ({ channel }) => told.get(channel)?.());

  return {
    query: over(pool).query,
    exec: inTurn,
    async transaction<T>(work: (tx: Transaction) => Promise<T>) {
      const client = await pool.connect();
      try {
        await client.query('begin');
        const rollback = async () => void (await client.query('rollback'));
        const result = await work({ ...over(client), rollback });
        // After a rollback this does nothing.
        await client.query('commit');
        return result;
      } catch (error) {
        await client.query('rollback');
        throw error;
      } finally {
        client.release();
      }
    },
    async listen(channel, tell) {
      told.set(channel, tell);
      await inTurn(`listen ${channel}`);
      return async () => void (await inTurn(`unlisten ${channel}`));
    },
    async close() {
      own.release();
      await pool.end();
    },
  };
}

/** On the platform an extension lets migrations, which own nothing in `storage`, make its policies all the same. */
const withPolicies = (text: string) =>
  text.replace(
    /^create policy "[^"]*" on storage\.objects[^;]*;/gm,
    (policy) => `reset role; ${policy} set role postgres;`,
  );

/** A data folder with the roles, owners and rights that a hosted project gives, and the rows that `fill` brings. */
export async function makeData(folder: string, fill: (db: Database) => Promise<unknown>) {
  const server = await startServer();
  const db = await connect(server.place);
  await run(db, [platformFile, hostedFile]);
  await db.exec('set role postgres');
  await run(db, await migrationFiles(), withPolicies);
  await fill(db);
  await db.close();
  await server.stop(folder);
}

/** The demo schools in a PostgreSQL of their own. */
export async function hostedDatabase(): Promise<Database> {
  if (!isInstalled()) {
    console.warn('No PostgreSQL for this system: missing grants and races stay unseen here');
    return seededDatabase();
  }
  return openData(await snapshot('data', (draft) => makeData(draft, seed)));
}

/** A PostgreSQL on a copy of this data folder. */
export async function openData(data: string): Promise<Database> {
  const server = await startServer(data);
  const db = await connect(server.place);
  return {
    ...db,
    async close() {
      await db.close();
      await server.stop();
    },
  };
}
