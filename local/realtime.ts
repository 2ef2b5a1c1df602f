/*
 * Speaks the realtime protocol over WebSockets and feeds it from database triggers. A trigger
 * writes each change to `realtime.changes` and notifies; the listener then empties that table and
 * offers every row to every joined channel, which gets it if a wish matches and its claims may
 * read the row. The map of sockets and their channels is shared by the protocol side, which fills
 * it, and the delivery side, which reads it. The outbox must exist before listening starts.
 */
import type { Server } from 'node:http';

import { WebSocketServer, type WebSocket } from 'ws';

import { asCaller, type Claims } from './caller.ts';
import type { Database } from './database.ts';
import { now } from './token.ts';

type Wish = { id: number; event: string; schema: string; table?: string; filter?: string };
type Channel = { claims: Claims; wishes: Wish[] };
type Row = Record<string, unknown>;
/**
 * `old_record` holds no more than the `id`, and is null for an insert; `record` is null for a
 * delete.
 */
type Change = {
  schema: string;
  table: string;
  type: 'INSERT' | 'UPDATE' | 'DELETE';
  record: Row | null;
  old_record: Row | null;
  commit_timestamp: string;
};

/** The hosted platform reads the database's log; here triggers note what changes. */
const outbox = `
  create schema if not exists realtime;
  create table if not exists realtime.changes (
    id bigint generated always as identity primary key,
    schema text, "table" text, type text, record jsonb, old_record jsonb,
    commit_timestamp timestamptz default clock_timestamp()
  );
  create or replace function realtime.note() returns trigger
  language plpgsql security definer set search_path = '' as $$
  begin
    insert into realtime.changes (schema, "table", type, record, old_record)
    values (tg_table_schema, tg_table_name, tg_op,
            case when tg_op <> 'DELETE' then to_jsonb(new) end,
            case when tg_op <> 'INSERT' then jsonb_build_object('id', old.id) end);
    notify realtime;
    return null;
  end $$;`;

/**
 * Run again at each join, so that tables published since the last one get their trigger too; those
 * that have it are passed over.
 */
const watchPublished = `
  do $$
  declare place text;
  begin
    for place in select format('%I.%I', schemaname, tablename) from pg_publication_tables
                 where pubname = 'supabase_realtime' loop
      if not exists (select from pg_trigger
                     where tgrelid = place::regclass and tgname = 'zz_realtime') then
        execute 'create trigger zz_realtime after insert or update or delete on ' || place
          || ' for each row execute function realtime.note()';
      end if;
    end loop;
  end $$;`;

const filterPattern = /^(\w+)=eq\.(.*)$/s;

/**
 * With the filter `user_id=eq.7`, a row whose `user_id` is the number 7 matches, as both sides are
 * compared as text. Of a deleted row only `id` is left to compare, so `id=eq.7` can match it but
 * `user_id=eq.7` cannot.
 */
function wants(wish: Wish, change: Change) {
  const [, column = '', value] = filterPattern.exec(wish.filter ?? '') ?? [];
  return (
    (wish.event === '*' || wish.event === change.type) &&
    wish.schema === change.schema &&
    (!wish.table || wish.table === '*' || wish.table === change.table) &&
    (!wish.filter || String((change.record ?? change.old_record)?.[column]) === value)
  );
}

/** Tells each subscriber about the changed rows of the published tables that they may read. */
export async function startRealtime(
  db: Database,
  server: Server,
  identify: (token: string) => Claims | 'invalid' | 'expired',
) {
  const sockets = new Map<WebSocket, Map<string, Channel>>();
  const endpoint = new WebSocketServer({ noServer: true });

  server.on('upgrade', (request, socket, head) => {
    // The base address only makes the relative request path parseable; its host is not used.
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://local');
    const apiKey = searchParams.get('apikey') ?? '';
    const isKnown = typeof identify(apiKey) === 'object';
    if (pathname !== '/realtime/v1/websocket' || !isKnown || searchParams.get('vsn') !== '2.0.0') {
      socket.end('HTTP/1.1 403 Forbidden\r\n\r\n');
      return;
    }
    endpoint.handleUpgrade(request, socket, head, (opened) => connect(opened, apiKey));
  });

  function connect(socket: WebSocket, apiKey: string) {
    const channels = new Map<string, Channel>();
    sockets.set(socket, channels);
    socket.on('close', () => sockets.delete(socket));
    socket.on('error', () => socket.terminate());
    // `receive` may throw on malformed JSON or a payload without the expected parts; that ends
    // this one socket and leaves the others alone.
    socket.on('message', (data) => receive(String(data)).catch(() => socket.terminate()));

    async function receive(data: string) {
      const [joinRef, ref, topic, event, payload] = JSON.parse(data);
      const reply = (status: 'ok' | 'error', response: object) =>
        socket.send(JSON.stringify([joinRef, ref, topic, 'phx_reply', { status, response }]));
      const known = channels.get(topic);
      switch (event) {
        case 'heartbeat':
          return reply('ok', {});
        case 'phx_join': {
          // A channel may bring a token of its own; without one it has the rights of the key that
          // opened the socket.
          const claims = identify(payload.access_token ?? apiKey);
          if (typeof claims === 'string') return reply('error', { reason: `Token ${claims}` });
          // Ids are counted from 1 within the channel and go back in the reply. Later changes name
          // them in `ids`, which tells the client which of its callbacks are meant.
          const wishes = payload.config.postgres_changes.map((wish: Wish, index: number) => ({
            ...wish,
            id: index + 1,
          })) as Wish[];
          // Checked at the join, because `wants` would take a filter it cannot parse for one that
          // matches nothing.
          const odd = wishes.find(({ filter }) => filter && !filterPattern.test(filter));
          if (odd) return reply('error', { reason: `Unknown filter ${odd.filter}` });
          // The triggers come before the reply, so a change made after the client hears 'ok' is
          // noted.
          await db.exec(watchPublished);
          channels.set(topic, { claims, wishes });
          return reply('ok', { postgres_changes: wishes });
        }
        case 'access_token': {
          // Replaces the claims of a joined channel, which would otherwise fall silent once the
          // old token expires. A token that does not pass leaves the old claims in place, and no
          // reply is sent.
          const claims = identify(payload.access_token);
          if (known && typeof claims === 'object') known.claims = claims;
          return undefined;
        }
        case 'phx_leave':
          channels.delete(topic);
          return reply('ok', {});
        default:
          return reply('error', { reason: `Unknown event ${event}` });
      }
    }
  }

  /** The changed row as the subscriber may read it, with the columns granted to the role. */
  async function visibleRecord({ schema, table, record }: Change, claims: Claims) {
    const place = `"${schema}"."${table}"`;
    // The values come from the noted change; the table is asked only whether a row with this `id`
    // is visible to the caller. If it is not, or is gone by now, there is no result and nothing is
    // told.
    const found = await asCaller(db, claims, (tx) =>
      tx.query<{ record: Row }>(
        `select (select jsonb_object_agg(key, value) from jsonb_each($2::jsonb)
                 where has_column_privilege($3, key, 'select')) as record
         from ${place} where id = $1`,
        [record?.id, record, place],
      ),
    ).catch((error: { code?: string }) => {
      // PostgreSQL's code for a missing privilege: this role may not read the table, which counts
      // as an invisible row and not as a failure.
      if (error.code === '42501') return undefined;
      throw error;
    });
    return found?.rows[0]?.record;
  }

  // One message covers all matching wishes of a channel: if wishes 1 and 3 match, `ids` is [1, 3].
  // Claims without `exp` do not expire.
  async function tell(change: Change, socket: WebSocket, topic: string, channel: Channel) {
    const ids = channel.wishes.filter((wish) => wants(wish, change)).map(({ id }) => id);
    if (ids.length === 0 || (channel.claims.exp ?? Infinity) < now()) return;
    // Of a deleted row only the key is told, so nobody's rights are asked.
    const record = change.record && (await visibleRecord(change, channel.claims));
    // Undefined means not visible, while the null of a deleted row goes on to be sent.
    if (record === undefined) return;
    const data = { ...change, record, columns: [], errors: null };
    socket.send(JSON.stringify([null, null, topic, 'postgres_changes', { ids, data }]));
  }

  // Takes whatever the outbox holds, not one row per notification: PostgreSQL folds equal
  // notifications of a transaction into one. A call that finds the table empty does nothing.
  async function deliver() {
    const { rows } = await db.query<Change & { id: number }>(
      'delete from realtime.changes returning *',
    );
    // `returning` promises no order, so the identity column restores the order in which the
    // changes were noted.
    for (const { id: _, ...change } of rows.sort((a, b) => a.id - b.id)) {
      for (const [socket, channels] of sockets) {
        for (const [topic, channel] of channels) await tell(change, socket, topic, channel);
      }
    }
  }

  await db.exec(outbox);
  // Deliveries run one after another, or a later batch could overtake an earlier one. A failed one
  // is logged and the chain goes on.
  let work = Promise.resolve();
  const stop = await db.listen('realtime', () => {
    work = work.then(deliver).catch((error) => console.error('realtime', error));
  });

  return async () => {
    // First no new notifications, then the deliveries under way, and last the sockets they write
    // to.
    await stop();
    await work;
    for (const socket of sockets.keys()) socket.terminate();
  };
}
