import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, refusal, school, startDemo, user } from './demo.ts';

const { backend, direction, teacher } = await startDemo();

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
