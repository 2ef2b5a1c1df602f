/*
 * Checks that a notice stays unread only as long as it still asks something of its reader.
 * Signed-in clients act through RPCs and table updates, SQL on `backend.db` sets up what they
 * cannot, and `unread` then shows, oldest first, what remains for each side. The tests share one
 * backend. Notifications and settings are reset before each test, but invoices, contracts,
 * reservations and Moments are not, so within a test the order of steps matters.
 */
import assert from 'node:assert/strict';
import { readdirSync, readFileSync } from 'node:fs';
import { beforeEach, test } from 'node:test';

import { french } from '../functions/_shared/notices.ts';

import { child, id, plus, school, startDemo, user } from './demo.ts';

const { backend, today, direction, teacher, parent, otherParent } = await startDemo();
type Client = typeof direction;

// The school year runs from 200 days ago to 300 days ahead, so dates a few weeks from now fall
// inside it and one 250 days back falls outside. Automatic confirmation is off because requests
// must wait for an answer to raise a notice.
beforeEach(() =>
  backend.db.exec(`
    delete from public.notifications;
    update public.school_years set start_date = current_date - 200, end_date = current_date + 300;
    update public.school_config set cantine_auto_confirm = false, garde_auto_confirm = false,
      cantine_occasional_enabled = true, cantine_week_enabled = true, cantine_week_price = 130`),
);

/** What still asks something of this person, by kind; written by hand it has none. */
const unread = async (client: Client) =>
  (
    await client
      .from('notifications')
      .select('kind')
      .eq('is_read', false)
      .order('created_at')
      .throwOnError()
  ).data.map(({ kind }) => kind);

test('the database spells each kind of notice as the words that the phones have for it', () => {
  const folder = new URL('../migrations/', import.meta.url);
  // Every entry of the folder is read as text, so it must hold files only.
  const sql = readdirSync(folder).map((name) => readFileSync(new URL(name, folder), 'utf8'));
  // What has a notice read names it once more.
  const told = sql.join().replaceAll(/private\.settled?\([^)]*\)/g, '');
  // The quotes are part of the search, so `contract` is not found merely because
  // `'contract_refused'` occurs.
  const missing = Object.keys(french).filter((kind) => !told.includes(`'${kind}'`));
  assert.deepEqual(missing, []);
});

test('money that has come, or is no longer asked for, reads what asked for it', async () => {
  // Makes an invoice of 100 and reminds the family of it, so each call leaves the parent with a
  // fresh `payment_reminder`.
  const billed = async () => {
    const { data: invoice } = await direction
      .rpc('rpc_create_invoice', {
        p_school_id: school,
        p_school_year_id: id(2, 1),
        p_family_id: id(6, 1),
        p_student_id: child(1),
        p_total_mad: 100,
        p_lines: [{ fee_type_id: null, description: 'Sortie', amount_mad: 100 }],
        p_due_date: today,
      })
      .throwOnError();
    await backend.db.query(
      `select private.notify_billing($1, 'payment_reminder', 100, true, 'payment_reminder')`,
      [invoice.id],
    );
    return invoice.id;
  };
  const payment = {
    p_family_id: id(6, 1),
    p_school_id: school,
    p_amount_mad: 100,
    p_method: 'especes',
    p_payment_date: today,
  };
  // Expects the direction to have exactly one open notice afterwards, so any earlier declaration
  // must be settled before this is called.
  const declare = async (invoice: string) => {
    const { data } = await parent
      .rpc('rpc_declare_payment', { ...payment, p_invoice_id: invoice, p_declared_by: user(101) })
      .throwOnError();
    assert.deepEqual(await unread(direction), ['payment_declared']);
    return (data as { payment_id: string }).payment_id;
  };

  const first = await billed();
  const refused = await declare(first);
  // Cancelling a declared payment is a refusal. The direction has nothing left to do, while the
  // parent keeps the reminder, since the invoice is still owed, and learns of the refusal.
  await direction.from('payments').update({ status: 'annule' }).eq('id', refused).throwOnError();
  assert.deepEqual(await unread(direction), []);
  assert.deepEqual(await unread(parent), ['payment_reminder', 'payment_refused']);
  const confirmed = await declare(first);
  const confirm = () =>
    direction.rpc('rpc_confirm_payment', { p_payment_id: confirmed }).throwOnError();
  await confirm();
  assert.deepEqual(await unread(direction), []);
  // Cancelling a confirmed payment takes it back to declared, so the direction's notice is open
  // once more.
  await direction.rpc('rpc_cancel_payment', { p_payment_id: confirmed }).throwOnError();
  assert.deepEqual(await unread(direction), ['payment_declared'], 'which waits again');
  await confirm();
  assert.deepEqual(await unread(direction), []);
  // The money settles both the reminder and the earlier refusal. Although the payment was
  // confirmed twice, only one confirmation is unread.
  assert.deepEqual(await unread(parent), ['payment_confirmed'], 'which is news');

  const second = await billed();
  await backend.db.query(`select private.notify_billing($1, 'invoice')`, [second]);
  await direction
    .rpc('create_notification', {
      p_school_id: school,
      p_user_id: user(101),
      p_title: 'Rappel',
      p_body: 'Merci de passer',
      p_module: 'facturation',
      p_entity_type: 'invoice',
      p_entity_id: second,
      p_notification_type: 'payment_reminder',
      p_action_url: '/(tabs)',
      p_is_urgent: true,
    })
    .throwOnError();
  // The reminder sent by `billed` is no longer unread once the later notices about the same
  // invoice are in. The null is the one written by hand, which has no kind.
  assert.deepEqual(await unread(parent), ['payment_confirmed', 'invoice', null]);
  // Cancelling the invoice settles the handwritten notice as well, as it names this invoice as its
  // entity. The confirmation belongs to the first invoice and stays.
  await direction.from('invoices').update({ status: 'annule' }).eq('id', second).throwOnError();
  assert.deepEqual(await unread(parent), ['payment_confirmed']);
});

test('a file and a contract ask one side at a time', async () => {
  // `single` fails unless this parent can see exactly one file.
  const { data: file } = await otherParent
    .from('enrollment_dossiers')
    .select('id')
    .single()
    .throwOnError();
  // Without a message, `correction_message` is undefined and drops out of the JSON, so the column
  // is left as it was.
  const move = (client: Client, status: string, correction_message?: string) =>
    client
      .from('enrollment_dossiers')
      .update({ status, correction_message })
      .eq('id', file.id)
      .throwOnError();
  await move(direction, 'correction_demandee', 'Photo floue');
  assert.deepEqual(await unread(otherParent), ['dossier_correction']);
  await move(otherParent, 'soumis');
  // Sending the file again answers the family's notice and opens one for the direction; each step
  // hands the question to the other side.
  assert.deepEqual([await unread(otherParent), await unread(direction)], [[], ['dossier']]);
  await move(direction, 'refuse');
  assert.deepEqual([await unread(otherParent), await unread(direction)], [['dossier_refused'], []]);

  const { data: contract } = await direction
    .from('contracts')
    .select('id')
    .eq('student_id', child(2))
    .single()
    .throwOnError();
  const now = new Date().toISOString();
  const change = (client: Client, values: object) =>
    client.from('contracts').update(values).eq('id', contract.id).throwOnError();
  await change(direction, { status: 'envoye', sent_at: now });
  assert.deepEqual(await unread(parent), ['contract']);
  await change(parent, { status: 'refuse', refused_at: now });
  assert.deepEqual([await unread(parent), await unread(direction)], [[], ['contract_refused']]);
  // Making the contract anew clears the refusal and the sending date. That is the direction's
  // answer, so its `contract_refused` is read.
  const renewed = { status: 'genere', refused_at: null, refusal_reason: null, sent_at: null };
  await change(direction, renewed);
  assert.deepEqual(await unread(direction), []);
});

test('a parent who gives the reason of an absence has read of it, that day’s alone', async () => {
  // Two absences are needed to show that a reason given for one day leaves the other day's notice
  // open.
  const [missed, next] = [plus(today, 1), plus(today, 2)];
  for (const day of [missed, next]) {
    // The last argument carries the date in the notification type, which is how the two notices
    // are told apart below.
    await backend.db.query(
      `select private.notify_family($1, 'absence', '{}', 'pointage', '/(tabs)', false, 'attendance', $1, $2)`,
      [child(1), `attendance:${day}`],
    );
  }
  const justify = (client: Client) =>
    client
      .rpc('rpc_justify_absence', { p_student_id: child(1), p_date: missed, p_reason: 'Fièvre' })
      .throwOnError();
  // The teacher goes first because the parent's own call settles the notice. Both give the same
  // day and reason, so only who is calling makes the difference.
  await justify(teacher);
  assert.deepEqual(await unread(parent), ['absence', 'absence'], 'the family has not told it');
  await justify(parent);
  const { data } = await parent
    .from('notifications')
    .select('notification_type')
    .eq('is_read', false)
    .throwOnError();
  assert.deepEqual(data, [{ notification_type: `attendance:${next}` }]);
});

test('the direction is asked once a day for childcare and once a child for meals, until all is answered', async () => {
  // Seven days in a row always contain one Monday, so `find` cannot come back empty. A date-only
  // string is parsed as UTC, hence `getUTCDay`.
  const monday = Array.from({ length: 7 }, (_, count) => plus(today, 21 + count)).find(
    (day) => new Date(day).getUTCDay() === 1,
  )!;
  const { data: slot } = await direction
    .from('garde_slots')
    .insert({ school_id: school, start_time: '16:30', end_time: '18:00', capacity: 9, price: 0 })
    .select('id')
    .single()
    .throwOnError();
  const mine = { p_school_id: school, p_student_id: child(2), p_family_id: id(6, 1) };
  const theirs = { p_school_id: school, p_student_id: child(3), p_family_id: id(6, 2) };
  // The child, family and person reserving follow from the client: `parent` asks for child 2, any
  // other client for child 3.
  const care = async (client: Client, day: string) =>
    (
      await client
        .rpc('rpc_request_garde_reservation', {
          ...(client === parent ? mine : theirs),
          p_garde_slot_id: slot.id,
          p_date: day,
          p_reserved_by: client === parent ? user(101) : user(102),
        })
        .throwOnError()
    ).data.id;
  const answer = (p_reservation_id: string) =>
    direction
      .rpc('rpc_validate_garde_reservation', { p_reservation_id, p_validated_by: user(1) })
      .throwOnError();
  const leave = (client: Client, p_reservation_id: string) =>
    client
      .rpc('rpc_delete_garde_reservation', { p_reservation_id, p_school_id: school })
      .throwOnError();

  const first = await care(parent, monday);
  const second = await care(otherParent, monday);
  const tuesday = await care(parent, plus(monday, 1));
  // Three requests make two notices, as both families' requests for Monday share one and Tuesday
  // has its own.
  assert.deepEqual(await unread(direction), ['childcare_request', 'childcare_request']);
  await answer(first);
  // Monday's notice stays open after the first answer because the other family's request still
  // waits. It closes when that request is withdrawn.
  assert.equal((await unread(direction)).length, 2);
  await leave(otherParent, second);
  await answer(tuesday);
  assert.deepEqual(await unread(direction), []);
  assert.deepEqual(await unread(parent), ['childcare_confirmed', 'childcare_confirmed']);
  // A parent who gives up a confirmed place needs no news of it, so its confirmation simply goes.
  // When the direction does the same to Tuesday, a cancellation takes the confirmation's place.
  await leave(parent, first);
  assert.deepEqual(await unread(parent), ['childcare_confirmed']);
  await leave(direction, tuesday);
  assert.deepEqual(await unread(parent), ['childcare_cancelled']);
  await backend.db.exec('delete from public.notifications');

  // Last year's request, which nobody can confirm any more, keeps nothing open.
  await backend.db.query(
    `insert into public.meal_reservations (school_id, student_id, family_id, date, reserved_by, price, status)
     values ($1, $2, $3, $4, $5, 30, 'en_attente')`,
    [school, child(2), id(6, 1), plus(today, -250), user(101)],
  );
  const { data: meal } = await parent
    .rpc('rpc_request_meal_reservation', { ...mine, p_date: monday, p_reserved_by: user(101) })
    .throwOnError();
  // The caller chooses the booking's id and passes it in `p_ids`, so the same value can cancel the
  // week later.
  const week = id(9, 1);
  await parent
    .rpc('rpc_book_meal_weeks', {
      p_student_id: child(2),
      p_week_starts: [plus(monday, 7)],
      p_ids: [week],
    })
    .throwOnError();
  // The single meal and the week are for the same child, so only the later request is unread, and
  // it now speaks for both.
  assert.deepEqual(await unread(direction), ['meal_week_request']);
  await direction
    .rpc('rpc_validate_meal_reservation', { p_reservation_id: meal.id, p_validated_by: user(1) })
    .throwOnError();
  // Confirming the meal is not enough, because the week still waits. Cancelling the week leaves
  // nothing to answer.
  assert.deepEqual(await unread(direction), ['meal_week_request']);
  await parent.rpc('rpc_cancel_meal_week', { p_booking_id: week }).throwOnError();
  assert.deepEqual([await unread(direction), await unread(parent)], [[], ['meal_confirmed']]);
  await parent
    .rpc('rpc_delete_meal_reservation', { p_reservation_id: meal.id, p_school_id: school })
    .throwOnError();
  assert.deepEqual(await unread(parent), []);
});

test('a family is told once of a child’s new Moments, until it has watched or saved the last one', async () => {
  // Reserves and publishes through the RPCs alone. No file is uploaded: rows in `storage.objects`
  // under the two reserved names take the place of the uploads, and they must exist before
  // `rpc_moment_publish` is called.
  const publish = async (...numbers: number[]) => {
    const { data } = await teacher
      .rpc('rpc_moment_reserve', {
        p_student_ids: numbers.map(child),
        p_caption: '',
        p_duration_ms: 5000,
        p_width: 9,
        p_height: 16,
        p_video_bytes: 5,
        p_thumb_bytes: 5,
      })
      .throwOnError();
    const moment = data as { id: string; video: string; thumb: string };
    await backend.db.query(
      `insert into storage.objects (bucket_id, name) values ('moments', $1), ('moments', $2)`,
      [moment.video, moment.thumb],
    );
    await teacher.rpc('rpc_moment_publish', { p_id: moment.id }).throwOnError();
    return moment.id;
  };
  // Returns read and unread notices alike, so an unchanged id proves that no further notice was
  // made.
  const rings = async () => (await parent.from('notifications').select('id').throwOnError()).data;
  const watch = (...p_ids: string[]) =>
    parent.rpc('rpc_moment_mark_viewed', { p_ids }).throwOnError();
  // The reset before each test leaves Moments alone, and any still there could keep a notice open.
  await backend.db.exec('delete from private.moments');

  const first = await publish(1);
  const [ring, ...more] = await rings();
  assert.deepEqual(more, []);
  const second = await publish(1);
  assert.deepEqual(await rings(), [ring], 'the phone does not ring again');
  // Watching the older Moment leaves the notice open, because the second is still unwatched.
  await watch(first);
  assert.deepEqual(await unread(parent), ['moment']);
  await watch(second);
  assert.deepEqual(await unread(parent), []);
  const third = await publish(1);
  assert.deepEqual(await unread(parent), ['moment']);
  // The third was the only one left to watch, so deleting it settles the notice without the parent
  // doing anything.
  await teacher.rpc('rpc_moment_delete', { p_id: third }).throwOnError();
  assert.deepEqual(await unread(parent), []);

  // Gives every Moment two days to live and clears `warned`, so the job may warn again each time
  // this is called.
  const warn = async () => {
    await backend.db.exec(`
      update private.moments set expires_at = now() + interval '2 days', warned = false;
      select private.warn_of_expiring_moments('${school}')`);
    return unread(parent);
  };
  const save = (...p_ids: string[]) =>
    parent.rpc('rpc_moment_set_saved', { p_ids, p_saved: true }).throwOnError();
  // Both Moments have been watched by now, yet the unsaved second one still brings a warning: only
  // saving counts here.
  await save(first);
  assert.deepEqual(await warn(), ['moments_expiring']);
  await save(second);
  assert.deepEqual(await unread(parent), []);
  // Emptied first, so that an empty result means no new warning was made, not that an old one had
  // been read.
  await backend.db.exec('delete from public.notifications');
  assert.deepEqual(await warn(), [], 'both are saved');
});
