/*
 * Checks live changes from end to end: three clients follow the notices of one parent, rows are
 * inserted, and only that parent may hear of them. One backend and its three clients serve the
 * whole run, and the channels are removed before the backend closes.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';

import { startBackend } from './testing.ts';

const backend = await startBackend();
const parent = await backend.signIn('parent@ecole.test');
const stranger = await backend.signIn('parent@autre.test');
const nobody = backend.client();
after(async () => {
  for (const client of [parent, stranger, nobody]) await client.removeAllChannels();
  await backend.close();
});

const parentId = '40000000-0000-4000-8000-000000000101';

/** The titles of the parent's notices that a client is told of. */
async function follow(client: typeof parent) {
  const titles: string[] = [];
  const channel = client.channel(`notifications:${parentId}`);
  channel.on(
    'postgres_changes',
    { event: 'INSERT', schema: 'public', table: 'notifications', filter: `user_id=eq.${parentId}` },
    (change) => titles.push((change.new as { title: string }).title),
  );
  await new Promise<void>((done, failed) => {
    channel.subscribe((status, error) => (status === 'SUBSCRIBED' ? done() : failed(error)));
  });
  return titles;
}

test('a new row reaches who asked for it and may read it, and nobody else', async () => {
  // This has to precede `follow`: joining a channel sets triggers on the tables published by then.
  await backend.db.exec('alter publication supabase_realtime add table public.notifications');
  const overheard = [await follow(nobody), await follow(stranger)];
  const received = await follow(parent);
  // Descending titles give the order two, three, one. The first two belong to account 101, the
  // followed parent; 'one' goes to account 102, so the filter must hold it back.
  await backend.db.query(
    `insert into public.notifications (school_id, user_id, title, body, module)
     select a.school_id, a.id, t.title, '', 'annonce'
     from private.accounts a, (values ('one', 102), ('two', 101), ('three', 101)) t (title, number)
     where a.id = ('40000000-0000-4000-8000-000000000' || t.number)::uuid order by t.title desc`,
  );
  // Delivery is asynchronous, so the test looks every 20 ms and gives up after a minute.
  const deadline = Date.now() + 60_000;
  while (received.length < 2 && Date.now() < deadline) {
    await new Promise((done) => setTimeout(done, 20));
  }
  assert.deepEqual(received, ['two', 'three']);
  assert.deepEqual(overheard, [[], []]);
});
