/*
 * Checks that a row sent under an id of the sender's choosing is stored once, even when two copies
 * arrive together or one comes back after it was cancelled. One test races two inserts, one asks
 * the Postgres catalogue which tables lack the guard, and the last puts pairs of send and cancel
 * calls through the same sequence. They share one demo database and run in the order written, so
 * what one test stores or switches on is still there for the next.
 */
import assert from 'node:assert/strict';
import { randomUUID } from 'node:crypto';
import { test } from 'node:test';

import { child, id, leaving, plus, refusal, school, startDemo, user } from './demo.ts';

const { backend, today, direction, teacher, parent } = await startDemo();

type Sent = PromiseLike<{ error: { message: string } | null }>;

/**
 * Postgres counts in bigint, which is typed here as a string, so it becomes a number before a
 * strict comparison with 1. The query goes to the database itself and not through a signed-in
 * client.
 */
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
  // Because of the select, the reply lists the rows that were stored. A repeat that is quietly
  // dropped therefore shows as an empty list and not as an error.
  const send = (client: typeof direction, values?: object) =>
    client.from('pe_daily_records').insert(arrival(values)).select('id');

  // Both at once: the second waits for the first.
  const both = await Promise.all([send(teacher).throwOnError(), send(teacher).throwOnError()]);
  // Either copy may win the race, hence the sort: one reply holds the row, the other holds none,
  // and neither is an error.
  assert.deepEqual(both.map(({ data }) => data.length).sort(), [0, 1]);
  assert.equal(
    await count('select count(*) from public.notifications where entity_id = $1', id(9, 1)),
    1,
  );

  // The id alone does not make a repeat. Another observation, or another sender with another
  // recorded_by, is refused under the same id.
  assert.equal(refusal(await send(teacher, { observation: 'Coude' })), 'ALREADY_SENT');
  assert.equal(refusal(await send(direction, { recorded_by: user(1) })), 'ALREADY_SENT');
});

test('each table whose rows people name themselves takes a repeated one once', async () => {
  // Lists the ordinary public tables where a signed-in user may insert the id column but no
  // trigger runs private.once. A new table that grants this without the trigger fails the test by
  // its name.
  const { rows } = await backend.db.query(`
    select c.relname
    from pg_class c
    where c.relnamespace = 'public'::regnamespace and c.relkind = 'r'
      and exists (select from pg_attribute
                  where attrelid = c.oid and attname = 'id'
                    and has_column_privilege('authenticated', attrelid, attnum, 'insert'))
      and not exists (select from pg_trigger
                      where tgrelid = c.oid and tgfoid = 'private.once'::regproc)`);
  assert.deepEqual(rows, []);
});

test('a row that was cancelled meanwhile is refused under its id, and taken under another', async () => {
  // The bookings below lie up to 29 days ahead, so the active school year has to reach beyond
  // them, and weeks of meals must be enabled and priced.
  await backend.db.exec(`
    update public.school_years set end_date = current_date + 300 where status = 'active';
    update public.school_config set cantine_week_enabled = true, cantine_week_price = 130`);
  // Adding 1 minus the weekday lands on a Monday. On a Wednesday (3) the offsets are 21 + 1 - 3 =
  // 19 and 26 days, on a Sunday (0) they are 22 and 29.
  const [monday, otherMonday] = [21, 28].map((ahead) =>
    plus(today, ahead + 1 - new Date(today).getUTCDay()),
  ) as [string, string];
  const { data: slot } = await parent
    .from('garde_slots')
    .select('id')
    .eq('name', 'Garde du soir')
    .single()
    .throwOnError();
  const { data: invoice } = await parent
    .from('invoices')
    .select('id')
    .not('status', 'in', '(paye,annule)')
    .limit(1)
    .single()
    .throwOnError();
  const adam = {
    p_school_id: school,
    p_student_id: child(2),
    p_family_id: id(6, 1),
    p_reserved_by: user(101),
  };
  const cancel = (p_reservation_id: string) => ({ p_reservation_id, p_school_id: school });

  // The first function stores a row under the given id, the second takes that row back. Cancelling
  // a departure needs no id, because it goes by child and day.
  const rows: Record<string, [send: (p_id: string) => Sent, cancel: (p_id: string) => Sent]> = {
    lunch: [
      (p_id) => parent.rpc('rpc_request_meal_reservation', { ...adam, p_date: monday, p_id }),
      (p_id) => direction.rpc('rpc_delete_meal_reservation', cancel(p_id)),
    ],
    'week of meals': [
      (p_id) =>
        parent.rpc('rpc_book_meal_weeks', {
          p_student_id: child(2),
          p_week_starts: [otherMonday],
          p_ids: [p_id],
        }),
      (p_id) => direction.rpc('rpc_cancel_meal_week', { p_booking_id: p_id }),
    ],
    childcare: [
      (p_id) =>
        parent.rpc('rpc_request_garde_reservation', {
          ...adam,
          p_garde_slot_id: slot.id,
          p_date: monday,
          p_id,
        }),
      (p_id) => direction.rpc('rpc_delete_garde_reservation', cancel(p_id)),
    ],
    departure: [
      (p_id) =>
        teacher.rpc('rpc_hand_over_to_parent', {
          p_student_id: child(1),
          p_picked_up_by: 'maman',
          p_date: monday,
          p_time: '16:30',
          p_id,
        }),
      () => direction.rpc('rpc_delete_child_day', { p_student_id: child(1), p_date: monday }),
    ],
    permit: [
      (p_id) =>
        parent
          .from('pickup_authorizations')
          .insert({ id: p_id, school_id: school, student_id: child(2), authorized_name: 'Hind' }),
      (p_id) => parent.from('pickup_authorizations').update({ status: 'revoked' }).eq('id', p_id),
    ],
    payment: [
      (p_id) =>
        parent.rpc('rpc_declare_payment', {
          p_invoice_id: invoice.id,
          p_family_id: id(6, 1),
          p_school_id: school,
          p_amount_mad: 10,
          p_method: 'virement',
          p_declared_by: user(101),
          p_payment_date: today,
          p_id,
        }),
      (p_id) => direction.from('payments').update({ status: 'annule' }).eq('id', p_id),
    ],
    withdrawal: [
      (p_id) => direction.rpc('withdraw_student', { ...leaving(child(3), today), p_id }),
      (p_id) => direction.rpc('cancel_withdrawal', { p_withdrawal_id: p_id }),
    ],
  };
  for (const [name, [send, takeBack]] of Object.entries(rows)) {
    // Both ids carry the same content, so a different answer for the second can come from nothing
    // but the id.
    const [first, second] = [randomUUID(), randomUUID()];
    assert.deepEqual([name, refusal(await send(first))], [name, undefined]);
    assert.deepEqual([name, refusal(await takeBack(first))], [name, undefined]);
    // The message names the refused id as well, not just the code.
    assert.equal((await send(first)).error?.message, `CANCELLED_SINCE: ${first}`, name);
    assert.deepEqual([name, refusal(await send(second))], [name, undefined]);
    // It counts: cancelled once more, it is gone again.
    await takeBack(second);
    assert.equal(refusal(await send(second)), 'CANCELLED_SINCE', name);
  }
});
