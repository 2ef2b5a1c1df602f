import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';

import { startBackend } from '../../local/testing.ts';
import { child, id, refusal, school, user } from './demo.ts';

let backend: Awaited<ReturnType<typeof startBackend>>;
let direction: Awaited<ReturnType<typeof backend.signIn>>;
let teacher: typeof direction;

before(async () => {
  backend = await startBackend();
  direction = await backend.signIn('directrice@ecole.test');
  teacher = await backend.signIn('enseignante@ecole.test');
});
after(() => backend.close());

const count = async (query: string, ...values: unknown[]) =>
  Number((await backend.db.query<{ count: string }>(query, values)).rows[0]!.count);

test('a row that arrives twice is taken once, and its family told once', async () => {
  const arrival = (values: object = {}) => ({
    id: id(9, 1),
    school_id: school,
    student_id: child(1),
    recorded_by: user(4),
    record_type: 'incident',
    date: '2100-01-04',
    observation: 'Genou',
    notify_parent: true,
    ...values,
  });
  const send = (client: typeof direction, values?: object) =>
    client.from('pe_daily_records').insert(arrival(values)).select('id');

  // Both at once: the second waits for the first.
  const both = await Promise.all([send(teacher).throwOnError(), send(teacher).throwOnError()]);
  assert.deepEqual(both.map(({ data }) => data.length).sort(), [0, 1]);
  assert.equal(
    await count('select count(*) from public.notifications where entity_id = $1', id(9, 1)),
    1,
  );

  assert.equal(refusal(await send(teacher, { observation: 'Coude' })), 'ALREADY_SENT');
  assert.equal(refusal(await send(direction, { recorded_by: user(1) })), 'ALREADY_SENT');
});
