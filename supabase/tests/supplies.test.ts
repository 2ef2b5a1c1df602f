/*
 * Follows supply requests from the moment staff create them until they are resolved or cancelled,
 * as seen by a teacher, three families and the direction. Small helpers create a request, move it
 * on through database functions and read back its status, the family marks and the notifications
 * it caused. The demo data is shared and changed along the way: Selma's move to class 3 in one
 * test is what the following test builds on. Direct database queries set up states that would
 * otherwise need many signed-in families.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, refusal, school, startDemo, user } from './demo.ts';

const { backend, direction, teacher, parent, otherParent } = await startDemo();
/** Another family of class 3. */
const classmate = await backend.signIn('famille14@ecole.test');

/**
 * `more` is spread last, so a caller can add a child or a class, or try to force a column such as
 * `status`. Errors are left in the result, which lets the refusal test read their codes.
 */
const ask = (client: typeof direction, author: number, more: object) =>
  client
    .from('supply_requests')
    .insert({
      school_id: school,
      reported_by: user(author),
      item_label_snapshot: 'Couches',
      item_icon_snapshot: 'cube-outline',
      ...more,
    })
    .select()
    .single();
const asked = async (more: object) => (await ask(teacher, 4, more).throwOnError()).data;

/**
 * Gives one list per client, in the order teacher, parent, classmate, other parent. A request the
 * client cannot see gives an empty list. Otherwise the list holds the status followed by the marks
 * visible to that client, so `acknowledged,resolved` is an open class request that this family has
 * already answered.
 */
const statuses = async (request: string) =>
  Promise.all(
    [teacher, parent, classmate, otherParent].map(async (client) => {
      const { data } = await client
        .from('supply_requests')
        .select('status, marks:supply_request_marks(status)')
        .eq('id', request)
        .throwOnError();
      return data.map(({ status, marks }) => [status, ...marks.map((mark) => mark.status)].join());
    }),
  );
const acknowledge = (client: typeof direction, request: string) =>
  client.rpc('rpc_acknowledge_supply', { p_request_id: request });
const resolve = (client: typeof direction, request: string) =>
  client.rpc('rpc_resolve_supply', { p_request_id: request });
const cancel = (client: typeof direction, request: string) =>
  client.rpc('rpc_cancel_supply', { p_request_id: request });

test('a request for one child is its family’s to answer', async () => {
  const { id: request } = await asked({
    student_id: child(1),
    qty_label: '2',
    due_date: '2027-03-09',
  });
  // Teacher and parent see the request. The classmate's family gets nothing although it belongs to
  // the same class, because the request names one child.
  assert.deepEqual(await statuses(request), [['pending'], ['pending'], [], []]);
  const { data: notice } = await parent
    .from('notifications')
    .select('details, module')
    .eq('entity_id', request)
    .single()
    .throwOnError();
  assert.deepEqual(notice, {
    details: { name: 'Lina', item: 'Couches', quantity: '2', due: '2027-03-09' },
    module: 'fournitures',
  });

  assert.equal(refusal(await acknowledge(classmate, request)), 'ACCESS_DENIED');
  const { data: seen } = await acknowledge(parent, request).throwOnError();
  // Acknowledging twice must not fail, so a client may repeat the call.
  await acknowledge(parent, request).throwOnError();
  assert.ok(seen!.acknowledged_at);
  assert.equal(refusal(await cancel(parent, request)), 'ACCESS_DENIED');
  // Resolving is also repeatable, by the family and then by staff. Acknowledging and cancelling
  // are refused once the request is resolved, even for the teacher who made it.
  for (const client of [parent, parent, teacher]) await resolve(client, request).throwOnError();
  assert.deepEqual(await statuses(request), [['resolved'], ['resolved'], [], []]);
  for (const move of [acknowledge, cancel]) {
    assert.equal(refusal(await move(teacher, request)), 'REQUEST_CLOSED');
  }
});

test('a class has seen a request once a family has, and brought it once all have', async () => {
  const { id: request } = await asked({ class_id: id(3, 3) });
  await resolve(parent, request).throwOnError();
  // One family has brought the item, so the class request only moves to acknowledged. That family
  // also sees its own `resolved` mark, while the classmate sees the shared status without it.
  assert.deepEqual(await statuses(request), [
    ['acknowledged'],
    ['acknowledged,resolved'],
    ['acknowledged'],
    [],
  ]);
  await resolve(parent, request).throwOnError();
  // The request is still open for the class, but this family has finished with it: it may resolve
  // again, not step back to acknowledged.
  assert.equal(refusal(await acknowledge(parent, request)), 'REQUEST_CLOSED');
  assert.equal(refusal(await resolve(otherParent, request)), 'ACCESS_DENIED');

  await acknowledge(classmate, request).throwOnError();
  // Marks every family of the class as resolved except that of child 14, which is the classmate's.
  // The parent already has a mark, hence `on conflict do nothing`. One answer is then left to
  // come.
  await backend.db.query(
    `insert into public.supply_request_marks (request_id, family_id, status)
     select $1, family, 'resolved' from private.families_of($2) family
     where family <> (select family_id from public.students where id = $3)
     on conflict do nothing`,
    [request, id(3, 3), child(14)],
  );
  // The last family's answer turns the whole request to resolved, as the teacher's entry shows.
  await resolve(classmate, request).throwOnError();
  assert.deepEqual((await statuses(request))[0], ['resolved']);

  const { id: cancelled } = await asked({ class_id: id(3, 3) });
  await cancel(teacher, cancelled).throwOnError();
  assert.equal(refusal(await acknowledge(classmate, cancelled)), 'REQUEST_CLOSED');
});

test('a family is told once for all its children, until it has answered or nobody is asked', async () => {
  // Selma joins her brother Idris.
  await backend.db.query('update public.students set class_id = $1 where id = $2', [
    id(3, 3),
    child(18),
  ]);
  const notices = async (client: typeof direction, request: string) =>
    (
      await client
        .from('notifications')
        .select('details->>name, is_read')
        .eq('entity_id', request)
        .throwOnError()
    ).data.map(({ name, is_read }) => [name, is_read]);
  const { id: request } = await asked({ class_id: id(3, 3) });
  // Two children in the class still make a single notice, with both names joined.
  assert.deepEqual(await notices(classmate, request), [['Idris, Selma', false]]);
  await resolve(classmate, request).throwOnError();
  assert.deepEqual(await notices(classmate, request), [['Idris, Selma', true]]);
  // The classmate's answer marks only its own notice as read; the other family still has to
  // respond.
  assert.deepEqual(await notices(parent, request), [['Lina', false]]);
  const { data } = await teacher
    .from('supply_requests')
    .select('status, brought')
    .eq('id', request)
    .throwOnError();
  // `brought` counts the one family that has resolved, while the request itself stays open.
  assert.deepEqual(data, [{ status: 'acknowledged', brought: 1 }]);
  await cancel(teacher, request).throwOnError();
  // Cancelling marks the remaining notice as read although this family never answered.
  assert.deepEqual(await notices(parent, request), [['Lina', true]]);
});

test('a child who has left or changed group is asked for nothing more', async () => {
  const unread = async (client: typeof direction) =>
    (
      await client
        .from('notifications')
        .select('details->>name')
        .eq('entity_type', 'supply')
        .eq('is_read', false)
        .throwOnError()
    ).data.map(({ name }) => name);
  // `values` goes into the statement as raw SQL, so callers put the quotes around their own
  // values.
  const change = (number: number, values: string) =>
    backend.db.exec(`update public.students set ${values} where id = '${child(number)}'`);
  // Earlier tests leave unread notices behind, which would upset the exact lists compared below.
  await backend.db.exec('delete from public.notifications');
  await asked({ class_id: id(3, 3) });
  await asked({ student_id: child(18) });
  // The class request names both children and the single request only Selma. The query sets no
  // order, so the names are sorted before comparing.
  assert.deepEqual((await unread(classmate)).sort(), ['Idris, Selma', 'Selma']);
  assert.deepEqual(await unread(parent), ['Lina']);

  await change(1, `class_id = '${id(3, 4)}'`);
  // Moving Lina from class 3 to class 4 leaves her family with no unread notice for the old class.
  assert.deepEqual(await unread(parent), []);
  await change(18, `status = 'inactif'`);
  // Selma's own notice is gone, but the joint one stays unread because her brother is still
  // concerned. Its text keeps both names.
  assert.deepEqual(await unread(classmate), ['Idris, Selma'], 'Idris is still meant');
  await asked({ student_id: child(18) });
  // A request for an inactive child is still accepted but adds no notice, so the count stays at
  // one.
  assert.equal((await unread(classmate)).length, 1);
});

test('the staff asks in its own name, the direction keeps the catalogue', async () => {
  // Four refusals: a teacher writing as another user, a parent asking, a request created as
  // already resolved, and an account from elsewhere asking for child 1.
  const refused = [
    ask(teacher, 5, {}),
    ask(parent, 101, {}),
    ask(teacher, 4, { status: 'resolved' }),
    ask(await backend.signIn('directrice@autre.test'), 201, { student_id: child(1) }),
  ];
  // Either code counts as a refusal: 42501 is insufficient privilege, 23503 a foreign key
  // violation.
  for (const { error } of await Promise.all(refused)) assert.match(error!.code, /42501|23503/);

  const item = { school_id: school, label: 'Doudou', icon: 'heart-outline', color: '#FF2D55' };
  const add = (client: typeof direction) =>
    client
      .from('supply_item_types')
      .insert({ ...item, sort_order: 9 })
      .select('id, is_active');
  const { data: added } = await add(direction).throwOnError();
  assert.equal(added[0]!.is_active, true);
  assert.equal((await add(teacher)).error?.code, '42501');
  const count = async (client: typeof direction) =>
    (await client.from('supply_item_types').select('id').eq('id', added[0]!.id).throwOnError()).data
      .length;
  // The parent's read raises no error; the item is simply missing from its result, so counting
  // rows is what reveals the difference.
  assert.deepEqual([await count(teacher), await count(parent)], [1, 0]);
});
