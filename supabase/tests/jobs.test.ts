/*
 * Exercises the daily job endpoint against one running demo backend: a test arranges rows, posts
 * to the `daily` function and reads back what changed in invoices, notifications, stored files and
 * run records. The database, its clock and the signed-in clients are shared, so the order of the
 * tests matters: automatic invoicing stays on and the clock stays at 07:05 once the second test
 * has set them. Work already done for the day is remembered in `private.job_runs`, which a test
 * must empty before the same day can be worked again. The `removed` number in the answers counts
 * deleted storage files.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { serviceKey } from '../../local/server.ts';
import { id, plus, refusal, school, setClock, startDemo, user } from './demo.ts';

const otherSchool = id(1, 2);
/**
 * `JOB_KEY` has to equal the default argument of `callDaily`, or every call below would be
 * refused.
 */
const { backend, today, direction, parent } = await startDemo({
  // As in a project of the platform's first years, which has one key of each kind.
  secrets: { JOB_KEY: 'job', SUPABASE_SECRET_KEYS: '', SUPABASE_SERVICE_ROLE_KEY: serviceKey },
});
const otherDirection = await backend.signIn('directrice@autre.test');
/** Of a child in Lina's class. */
const classmate = await backend.signIn('famille14@ecole.test');
/**
 * Negative counts lie in the past, so `day(-1)` is a due date missed by one day.
 */
const day = (count: number) => plus(today, count);
/**
 * The database evaluates this expression. Cutting back to the start of the day before adding the
 * time makes the result independent of the hour at which the tests run.
 */
const setTime = (time: string) =>
  setClock(backend.db, `date_trunc('day', local) + interval '${time}'`);
await setTime('12:00');

/**
 * Returns the parsed body without looking at the HTTP status, so a refusal and a success are
 * compared in the same way.
 */
const callDaily = async (key = 'job') =>
  (
    await fetch(`${backend.url}/functions/v1/daily`, {
      method: 'POST',
      headers: { 'x-job-key': key },
    })
  ).json();
/** As if the night had passed. */
const forgetToday = () => backend.db.exec('delete from private.job_runs');

/**
 * Goes through the same procedure as the direction, always for family `id(6, 1)`, and gives back
 * the new invoice's id. `throwOnError` stops a test here rather than at a later, misleading
 * assertion.
 */
const bill = async (dueIn: number) =>
  (
    await direction
      .rpc('rpc_create_invoice', {
        p_school_id: school,
        p_school_year_id: id(2, 1),
        p_family_id: id(6, 1),
        p_total_mad: 100,
        p_lines: [],
        p_due_date: day(dueIn),
      })
      .throwOnError()
  ).data.id;
/**
 * Reads as the parent, so it shows what the family itself can see. Ids become positions in the
 * given array: `[2, true]` is an urgent reminder of the third invoice. The query asks for no
 * order, so a caller that expects several rows sorts them.
 */
const remindersOf = async (invoices: string[]) =>
  (
    await parent
      .from('notifications')
      .select('entity_id, is_urgent')
      .eq('kind', 'payment_reminder')
      .in('entity_id', invoices)
      .throwOnError()
  ).data.map((notice) => [invoices.indexOf(notice.entity_id!), notice.is_urgent]);

test('only the one who holds the key starts the day’s work', async () => {
  assert.deepEqual(await callDaily('guess'), { error: 'ACCESS_DENIED: Action non autorisée' });
  // Even a signed-in director may not start the work through the database; 42501 is the PostgreSQL
  // code for insufficient privilege.
  const { error } = await direction.rpc('run_daily_jobs', { p_school_id: school });
  assert.equal(error?.code, '42501');
});

test('the day’s work is done once, however often it is asked for', async () => {
  // With day 1 the monthly invoicing is due whatever today's date is. The setting is not put back
  // and still applies in the tests below.
  await direction
    .from('school_config')
    .update({ auto_invoice_enabled: true, auto_invoice_day: 1 })
    .eq('school_id', school)
    .throwOnError();
  // `Promise.all` keeps the order, so positions 0 to 4 stand for due in 3 days, in 2 days, and
  // late by 1, 2 and 15 days. The expected lists below follow these positions.
  const invoices = await Promise.all([3, 2, -1, -2, -15].map(bill));
  // Became late overnight.
  await backend.db.query(`update public.invoices set status = 'en_attente' where id = any ($1)`, [
    invoices,
  ]);
  const { data: supply } = await direction
    .from('supply_requests')
    .insert({
      school_id: school,
      reported_by: user(1),
      item_label_snapshot: 'Bottes',
      item_icon_snapshot: 'rainy-outline',
      class_id: id(3, 3),
      due_date: day(1),
    })
    .select('id')
    .single()
    .throwOnError();
  // Only one of the two families settles the request, so the reminder has to tell them apart
  // although both have a child in the class.
  await classmate.rpc('rpc_resolve_supply', { p_request_id: supply.id }).throwOnError();
  // The files of a Moment that is no more.
  const { error } = await backend
    .service()
    .storage.from('moments')
    .upload(`${school}/${id(1, 9)}/thumb.jpg`, new Blob(['x'], { type: 'image/jpeg' }));
  // This upload is the single file behind `removed: 1` at 07:05.
  assert.equal(error, null);
  // One class has not been moved up into this year yet.
  const moveClass = (year: number) =>
    backend.db.query('update public.students set school_year_id = $1 where class_id = $2', [
      id(2, year),
      id(3, 6),
    ]);
  // While the class sits in year `id(2, 11)`, its seven children count as lacking a group in the
  // current year. `moveClass(1)` brings them back further down.
  await moveClass(11);

  // At night no phone rings.
  await setTime('00:05');
  // The call at 00:05 must not use up the day: if it were recorded as done, the one at 07:05 would
  // remove no file and send no reminder.
  assert.deepEqual(await callDaily(), { removed: 0 });
  assert.deepEqual(await remindersOf(invoices), []);
  await setTime('07:05');
  assert.deepEqual(await callDaily(), { removed: 1 });

  const statuses = await direction
    .from('invoices')
    .select('id, status, reminder_count')
    .in('id', invoices)
    .throwOnError();
  // The `in` filter promises no order, so rows are looked up by id to line up with `invoices`.
  const ofInvoice = new Map(statuses.data.map((one) => [one.id, one]));
  assert.deepEqual(
    invoices.map((invoice) => ofInvoice.get(invoice)!.status),
    ['en_attente', 'en_attente', 'en_retard', 'en_retard', 'en_retard'],
  );
  // The reminder after 15 days is switched off.
  assert.deepEqual(
    invoices.map((invoice) => ofInvoice.get(invoice)!.reminder_count),
    [1, 0, 1, 0, 0],
  );
  // Reminders go out 3 days before the due date, not urgent, and 1 day after it, urgent. The
  // invoices at 2 days before and 2 days after fall between those steps and get none.
  assert.deepEqual((await remindersOf(invoices)).sort(), [
    [0, false],
    [2, true],
  ]);
  const toBring = async (client: typeof parent) =>
    (
      await client
        .from('notifications')
        .select('details->item')
        .eq('kind', 'supply_reminder')
        .eq('entity_id', supply.id)
        .throwOnError()
    ).data;
  assert.deepEqual(await toBring(parent), [{ item: 'Bottes' }]);
  assert.deepEqual(await toBring(classmate), []);
  // Only runs without a `triggered_by` are taken, oldest first, so a run tied to a user would not
  // disturb the comparison.
  const runs = async () =>
    (
      await direction
        .from('auto_invoice_runs')
        .select('invoices_created, errors')
        .is('triggered_by', null)
        .order('created_at')
        .throwOnError()
    ).data;
  const [first] = await runs();
  // The quote after the 7 pins the end of the message in the JSON text, so a count such as 70
  // would not match.
  assert.match(JSON.stringify(first!.errors), /Enfants sans groupe en \S+ : 7"/);

  // Counts as the database's own user, past any limits on what a client sees. An extra row in one
  // of these four tables on a repeated call would change the result.
  const everything = async () =>
    (
      await backend.db.query(
        `select (select count(*) from public.notifications) as notices,
                (select count(*) from public.reminder_messages) as reminders,
                (select count(*) from public.invoices) as invoices,
                (select count(*) from public.auto_invoice_runs) as runs`,
      )
    ).rows;
  const once = await everything();
  assert.deepEqual(await callDaily(), { removed: 0 });
  assert.deepEqual(await everything(), once);
  // The job comes back to the month until no child is missing.
  await moveClass(1);
  // The first night adds the seven missing invoices and the second adds nothing. The list checked
  // afterwards still has one entry, so the month's run is brought up to date in place: its count
  // grows by 7 and its errors are emptied.
  for (const night of [1, 2]) {
    await forgetToday();
    assert.deepEqual(await callDaily(), { removed: 0 }, `night ${night}`);
  }
  assert.deepEqual(await runs(), [{ invoices_created: first!.invoices_created + 7, errors: [] }]);
});

test('a photo that no row names goes after a week, however the rows name the others', async () => {
  const gallery = backend.service().storage.from('gallery');
  const photo = (name: string) => `${school}/photos/${name}.jpg`;
  // Three of these files will be named by rows, one by none, and the last is too recent to be
  // removed.
  for (const name of ['portrait', 'paper', 'avatar', 'replaced', 'sent just now']) {
    const { error } = await gallery.upload(photo(name), new Blob(['x'], { type: 'image/jpeg' }));
    assert.equal(error, null);
  }
  // A file can be named as a signed address with a token, as a bare path inside JSON or, in the
  // next query, as a path behind its bucket's name. The clean-up has to recognise all three. The
  // `::text` cast is needed because `jsonb_build_object` accepts any type and so cannot settle the
  // parameter's.
  await backend.db.query(
    `update public.students set photo_url = $2, documents = jsonb_build_object('photo_enfant', $3::text)
     where id = $1`,
    [
      id(7, 1),
      `https://school.test/storage/v1/object/sign/gallery/${photo('portrait')}?token=x`,
      photo('paper'),
    ],
  );
  await backend.db.query('update private.accounts set avatar_url = $2 where id = $1', [
    user(1),
    `gallery/${photo('avatar')}`,
  ]);
  // The demo school's own photos too.
  await backend.db.query(
    `update storage.objects set created_at = now() - interval '8 days' where name <> $1`,
    [photo('sent just now')],
  );
  const stored = async () =>
    (
      await backend.db.query<{ name: string }>(
        `select name from storage.objects where bucket_id = 'gallery' order by name`,
      )
    ).rows.map(({ name }) => name);
  const before = await stored();
  await forgetToday();
  // Only `replaced` is both old and unnamed. Comparing with the whole earlier list also proves
  // that the demo school's own photos, now eight days old, were spared.
  assert.deepEqual(await callDaily(), { removed: 1 });
  assert.deepEqual(
    await stored(),
    before.filter((name) => name !== photo('replaced')),
  );
});

test('parents who do not see billing are not reminded of it', async () => {
  const invoice = await bill(-1);
  const show = (parent_billing_visible: boolean) =>
    direction
      .from('school_config')
      .update({ parent_billing_visible })
      .eq('school_id', school)
      .throwOnError();
  await show(false);
  await forgetToday();
  assert.deepEqual(await callDaily(), { removed: 0 });
  assert.deepEqual(await remindersOf([invoice]), []);
  // The second half is the control: the same invoice is reminded once billing is visible, so the
  // silence before came from the setting and not from the invoice.
  await show(true);
  await forgetToday();
  assert.deepEqual(await callDaily(), { removed: 0 });
  assert.deepEqual(await remindersOf([invoice]), [[0, true]]);
});

test('a blocked family is not reminded, and keeps what it was told before', async () => {
  // Inserted directly because `bill` serves another family.
  const { rows } = await backend.db.query<{ id: string }>(
    `insert into public.invoices (school_id, school_year_id, family_id, invoice_number, total_mad, due_date)
     values ($1, $2, $3, 'F-1', 100, $4) returning id`,
    [school, id(2, 1), id(6, 3), day(-1)],
  );
  const remind = () =>
    direction.rpc('create_notification', {
      p_school_id: school,
      p_user_id: user(103),
      p_title: 'Rappel de paiement',
      p_body: 'Facture F-1',
      p_module: 'facturation',
      p_entity_type: 'invoice',
      p_entity_id: rows[0]!.id,
      p_notification_type: 'payment_reminder',
      p_action_url: '/(screens)/facturation-detail',
      p_is_urgent: true,
    });
  await remind().throwOnError();
  // The block has to come after the first reminder: that one must exist for the test to show that
  // it is kept, while the next one is refused.
  await direction.from('users').update({ status: 'bloque' }).eq('id', user(103)).throwOnError();
  assert.equal(refusal(await remind()), 'ACCESS_DENIED');
  await forgetToday();
  assert.deepEqual(await callDaily(), { removed: 0 });
  const { rows: after } = await backend.db.query(
    `select reminder_count, (select count(*) from public.notifications where entity_id = i.id) as notices
     from public.invoices i where id = $1`,
    [rows[0]!.id],
  );
  // A count of 0 shows that the daily run passed the invoice by; the one notice is the reminder
  // sent before the block.
  assert.deepEqual(after, [{ reminder_count: 0, notices: 1 }]);
});

test('one school’s failure is its own, and is made up for', async () => {
  const settings = (changes: { timezone?: string; auto_invoice_enabled?: boolean }) =>
    otherDirection
      .from('school_config')
      .update(changes)
      .eq('school_id', otherSchool)
      .throwOnError();
  // Gives the number of recorded jobs per school, in order of school id. The cast keeps the count
  // an ordinary number instead of a bigint.
  const done = async () =>
    (
      await backend.db.query<{ school_id: string; jobs: number }>(
        'select school_id, count(*)::integer as jobs from private.job_runs group by 1 order by 1',
      )
    ).rows.map(({ school_id, jobs }) => [school_id, jobs]);

  // A time zone that does not exist makes the work of this school fail, while the demo school's
  // must still be completed.
  await settings({ timezone: 'Nulle/Part', auto_invoice_enabled: true });
  const setYear = (status: string) =>
    otherDirection
      .from('school_years')
      .update({ status })
      .eq('school_id', otherSchool)
      .throwOnError();
  await setYear('closed');
  await forgetToday();
  assert.deepEqual(await callDaily(), { removed: 0 });
  assert.deepEqual(await done(), [[school, 6]]);

  await settings({ timezone: 'Africa/Casablanca' });
  // The day is deliberately not forgotten here: the demo school stays at six jobs and only the
  // other school's missing ones are made up.
  assert.deepEqual(await callDaily(), { removed: 0 });
  assert.deepEqual(await done(), [
    [school, 6],
    [otherSchool, 6],
  ]);
  const runs = async () =>
    (
      await otherDirection
        .from('auto_invoice_runs')
        .select('status, invoices_created, invoices_skipped, errors')
        .throwOnError()
    ).data.map((run) => Object.values(run));
  // Without an active year the invoicing is recorded as failed with 2 skipped, yet it counts among
  // the six finished jobs. `Object.values` gives the columns in the order in which they were
  // selected.
  assert.deepEqual(await runs(), [['failed', 0, 2, [{ error: 'Aucune année scolaire active' }]]]);

  await setYear('active');
  await forgetToday();
  assert.deepEqual(await callDaily(), { removed: 0 });
  // The failed run turns into a completed one with 2 invoices; no second row appears beside it.
  assert.deepEqual(await runs(), [['completed', 2, 0, []]]);
});

test('every school is served, however many there are', async () => {
  await backend.db.exec(
    `insert into public.schools (name) select 'École ' || number from generate_series(1, 100) number`,
  );
  await forgetToday();
  assert.deepEqual(await callDaily(), { removed: 0 });
  // `except` leaves the schools without a single recorded job, so an empty result means that none
  // of the hundred new ones was left out.
  const { rows } = await backend.db.query(
    'select id from public.schools except select school_id from private.job_runs',
  );
  assert.deepEqual(rows, []);
});
