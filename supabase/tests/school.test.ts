/*
 * Runs whole-school scenarios against one demo backend, started once and shared by every test
 * here. Signed-in clients show what each person may read or change, while direct SQL and `operate`
 * prepare data and play the operator. The tests run from top to bottom on the same database, so a
 * year, switch or clock changed by one is still there for the next unless it is put back. Refusals
 * come in two forms: an error code, or an answer with no rows.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, leaving, plus, refusal, school, setClock, startDemo, user } from './demo.ts';

const { backend, direction, educator, teacher, parent } = await startDemo({
  secrets: { JOB_KEY: 'job' },
});

const otherSchool = id(1, 2);

/** As the operator does in the project's SQL console. */
const operate = (call: string, ...values: string[]) =>
  backend.db.transaction(async (tx) => {
    // `set local` ends with the transaction, so the role cannot carry over into later queries on
    // the same connection.
    await tx.exec('set local role postgres');
    // `call` is pasted into the statement and must bring its own placeholders; only `values` are
    // bound. `operate('promote_children($1)', email)` runs `select private.promote_children($1) as
    // answer`.
    const { rows } = await tx.query<{ answer: unknown }>(
      `select private.${call} as answer`,
      values,
    );
    // A scalar call gives exactly one row. When the function raises, the query rejects and the
    // transaction rolls back, which is what the `assert.rejects` checks further down rely on.
    return rows[0]!.answer;
  });

test('members read their school alone, and only the direction changes it', async () => {
  const tables = [
    'schools',
    'school_config',
    'school_years',
    'levels',
    'classes',
    'roles',
  ] as const;
  for (const table of tables) {
    const { data } = await parent.from(table).select().throwOnError();
    // `schools` is identified by its own `id`, the other tables by `school_id`. Reducing the rows
    // to distinct schools lets one comparison catch both a foreign row and an empty answer, since
    // `[]` is not `[school]`.
    const schools = data.map((row) => ('school_id' in row ? row.school_id : row.id));
    assert.deepEqual([...new Set(schools)], [school], table);
  }
  // Gives the number of rows changed in each of the two tables. An update of rows the caller may
  // not touch matches nothing and raises no error, so 0 is the refusal here and 1 the success.
  const change = async (client: typeof direction, schoolId: string) => [
    (await client.from('schools').update({ phone: '0522000000' }).eq('id', schoolId).select()).data
      ?.length,
    (
      await client
        .from('school_config')
        .update({ geo_radius_m: 200 })
        .eq('school_id', schoolId)
        .select()
    ).data?.length,
  ];
  assert.deepEqual(await change(direction, school), [1, 1]);
  assert.deepEqual(await change(direction, otherSchool), [0, 0]);
  assert.deepEqual(await change(teacher, school), [0, 0]);

  const negative = await direction
    .from('school_config')
    .update({ cantine_occasionnel_prix: -1 })
    .eq('school_id', school);
  // 23514 is PostgreSQL's check violation: the direction may write this column, but not a price of
  // -1.
  assert.equal(negative.error?.code, '23514');
  const moments = await direction
    .from('school_config')
    // @ts-expect-error The compiler refuses it too.
    .update({ moments_enabled: true })
    .eq('school_id', school);
  // 42501 is insufficient privilege. Even the direction, which has just changed another column of
  // this table, gets an error for this one and not merely zero rows.
  assert.equal(moments.error?.code, '42501');
});

test('the contract texts are kept as typed and get a new version', async () => {
  // The leading space and the trailing newline are there to reveal any trimming; the last check
  // reads them back unchanged.
  const texts = {
    p_school_id: school,
    p_paiement: ' a\n',
    p_image: 'b',
    p_parents: 'c',
    p_reglement: 'd',
  };
  assert.equal(refusal(await teacher.rpc('rpc_update_contract_texts', texts)), 'ACCESS_DENIED');
  const other = { ...texts, p_school_id: otherSchool };
  assert.equal(refusal(await direction.rpc('rpc_update_contract_texts', other)), 'ACCESS_DENIED');
  // Saving the same texts a second time answers 2 again, so the version rises only when something
  // differs.
  for (const time of ['changed', 'saved as it was']) {
    assert.equal((await direction.rpc('rpc_update_contract_texts', texts)).data, 2, time);
  }
  const { data } = await parent.from('school_config').select('contract_paiement_text').single();
  assert.equal(data?.contract_paiement_text, ' a\n');
});

test('a school has years in order, of which one is active', async () => {
  const year = {
    school_id: school,
    name: 'Prochaine',
    start_date: '2040-09-01',
    end_date: '2041-07-31',
  };
  assert.equal((await teacher.from('school_years').insert(year)).error?.code, '42501');
  const { data } = await direction
    .from('school_years')
    .insert(year)
    .select()
    .single()
    .throwOnError();
  assert.equal(data.status, 'draft');
  const change = (changes: object) =>
    direction.from('school_years').update(changes).eq('id', data.id);
  // The year starts on 2040-09-01, so this makes it end on its first day; equal dates already
  // count as wrong.
  assert.equal(refusal(await change({ end_date: '2040-09-01' })), 'BAD_DATES');
  // 23505 is a unique violation. The demo school already has an active year, so a second one is
  // stopped by the database itself, and the new year stays a draft.
  assert.equal((await change({ status: 'active' })).error?.code, '23505');
  // The very same values once more: a repeated year is refused as a duplicate too.
  assert.equal((await direction.from('school_years').insert(year)).error?.code, '23505');
});

test('a class goes only when no child is left in it', async () => {
  const full = id(3, 3);
  // Year and level are borrowed from an existing group, so the new one differs from it only in its
  // name.
  const { data: model } = await direction
    .from('classes')
    .select('school_year_id, level_id')
    .eq('id', full)
    .single()
    .throwOnError();
  const group = { school_id: school, name: 'Nouveau', ...model };
  assert.equal((await teacher.from('classes').insert(group)).error?.code, '42501');
  const { data: added } = await direction
    .from('classes')
    .insert(group)
    .select('id')
    .single()
    .throwOnError();

  // The teacher tries first, while the group still exists; after the direction's delete, zero rows
  // would prove nothing. Unlike the insert above, a delete that is not allowed raises no error and
  // simply finds no row.
  assert.equal(
    (await teacher.from('classes').delete().eq('id', added.id).select()).data?.length,
    0,
  );
  assert.equal(
    refusal(await direction.from('classes').delete().eq('id', full)),
    'CLASS_HAS_STUDENTS',
  );
  assert.equal(
    (await direction.from('classes').delete().eq('id', added.id).select()).data?.length,
    1,
  );
});

test('what was for a deleted group stays with its author and with those who see every group', async () => {
  const group = id(3, 90);
  const album = id(8, 90);
  const photo = `${school}/albums/${album}/1_a.jpg`;
  // Moves all the children of one group at once, past the access rules. The same call with its
  // arguments swapped brings them back, because the new group starts out empty.
  const move = (from: string, to: string) =>
    backend.db.query('update public.students set class_id = $2 where class_id = $1', [from, to]);
  await backend.db.query(
    `insert into public.classes (id, school_id, school_year_id, level_id, name)
     select $1, school_id, school_year_id, level_id, 'Ancien' from public.classes where id = $2`,
    [group, id(3, 3)],
  );
  // Gives the teacher the new group in addition to the existing ones, by copying each assignment
  // with its year and subject.
  await backend.db.query(
    `insert into public.teacher_assignments (school_id, school_year_id, teacher_id, class_id, subject_id)
     select school_id, school_year_id, teacher_id, $1, subject_id
     from public.teacher_assignments where teacher_id = $2`,
    [group, user(4)],
  );
  // The children have to be in the group while things are posted for it, so that their parents are
  // among those addressed.
  await move(id(3, 3), group);
  const own = { school_id: school, class_id: group };
  await teacher
    .from('albums')
    .insert({ ...own, id: album, created_by: user(4), title: 'Fête', category: 'classe' })
    .throwOnError();
  await teacher.storage
    .from('gallery')
    .upload(photo, Buffer.from('x'), { contentType: 'image/jpeg' });
  await teacher
    .from('photos')
    .insert({ school_id: school, album_id: album, uploaded_by: user(4), url: photo })
    .throwOnError();
  // The generated types do not admit null for these arguments though the call passes it, hence the
  // casts.
  const { data: told } = await teacher
    .rpc('rpc_save_announcement', {
      p_id: null as never,
      p_title: 'Sortie',
      p_body: 'Demain',
      p_type: 'classe',
      p_class_ids: [group],
      p_cover_photo_url: null as never,
      p_attachment_urls: [],
      p_allow_comments: true,
      p_publish: true,
    })
    .throwOnError();
  const { data: asked } = await teacher
    .from('supply_requests')
    .insert({
      ...own,
      reported_by: user(4),
      item_label_snapshot: 'Couches',
      item_icon_snapshot: 'cube-outline',
    })
    .select('id')
    .single()
    .throwOnError();
  // The group must be empty again before it can be deleted, because a group with children is
  // refused with CLASS_HAS_STUDENTS.
  await move(group, id(3, 3));

  // Four answers per person, as 1 or 0: the album can be read, the album can be changed, the photo
  // can be opened, the announcement is listed. The update writes the title the album already has,
  // so asking twice leaves the data as it was.
  const reaches = async (client: typeof direction) => [
    (await client.from('albums').select('id').eq('id', album).throwOnError()).data.length,
    (await client.from('albums').update({ title: 'Fête' }).eq('id', album).select()).data?.length,
    (await client.storage.from('gallery').createSignedUrl(photo, 60)).error ? 0 : 1,
    (await client.rpc('announcements_for_me').select('id').eq('id', told.id).throwOnError()).data
      .length,
  ];
  const colleague = await backend.signIn('younes.kettani@ecole.test');
  const all = () => Promise.all([teacher, educator, colleague, parent].map(reaches));
  // One row per person, in the order of `all`: the author, the educator who sees every group, a
  // colleague without this group, and a parent whose children have left it.
  const meant = [
    [1, 1, 1, 1],
    [1, 1, 1, 1],
    [0, 0, 0, 0],
    [0, 0, 0, 0],
  ];
  assert.deepEqual(await all(), meant);
  await direction.from('classes').delete().eq('id', group).throwOnError();
  // The same table as before the delete: losing the group neither hides anything from the first
  // two nor opens anything to the others.
  assert.deepEqual(await all(), meant);

  const { data: request } = await teacher
    .from('supply_requests')
    .select('status')
    .eq('id', asked.id)
    .single()
    .throwOnError();
  // The request outlives its group, but as a cancelled one.
  assert.equal(request.status, 'cancelled');
  const { data: notices } = await parent
    .from('notifications')
    .select('is_read')
    .eq('entity_id', asked.id)
    .throwOnError();
  // Exactly one notice, already read. An empty list would fail as well, so this also proves that
  // the parent had been told.
  assert.deepEqual(notices, [{ is_read: true }]);
});

test('the switches of the service are read by members, the update policy by everybody', async () => {
  const stranger = backend.client();
  const policy = await stranger.rpc('get_app_update_policy', { p_platform: 'android' });
  assert.deepEqual(policy.data, {
    enabled: false,
    latest: null,
    min: null,
    store_url: null,
    apk_url: null,
    message_fr: null,
    message_ar: null,
  });
  // Without signing in, this call is refused outright, while the update policy above was answered.
  assert.equal((await stranger.rpc('get_maintenance_status')).error?.code, '42501');
  assert.deepEqual((await parent.rpc('get_maintenance_status')).data, {
    enabled: false,
    message: '',
  });
  assert.deepEqual((await parent.rpc('get_globally_disabled_modules')).data, []);
});

test('the operator starts the daily jobs and the phones’ notices, and may do so again', async (t) => {
  const { db } = backend;
  // Meant to be called repeatedly. The `cron.schedule` created below replaces a job of the same
  // name, and `net.http_post` only notes address and headers in `net.sent`, so the test can
  // inspect a request before sending it. It runs as its definer, so the calling role needs no
  // rights on that table.
  const start = (...values: string[]) => db.query('select private.start_jobs($1, $2)', values);
  // The hosted platform's extensions: a timer, and requests that leave the database.
  await db.exec(`
    insert into pg_extension (oid, extname, extowner, extnamespace, extrelocatable, extversion)
    select 90000 + n, name, 10, 11, false, '1' from unnest(array['pg_cron', 'pg_net']) with ordinality e (name, n);
    create schema cron;
    create table cron.job (jobname text primary key, schedule text, command text);
    create function cron.schedule(text, text, text) returns void language sql as $$
      insert into cron.job values ($1, $2, $3)
      on conflict (jobname) do update set schedule = excluded.schedule, command = excluded.command $$;
    create schema net authorization postgres;
    create table net.sent (url text, headers jsonb);
    create function net.http_post(url text, body jsonb default '{}', headers jsonb default '{}') returns void
    language sql security definer as $$ insert into net.sent values (url, headers) $$`);
  // Runs even when an assertion fails. The address and key are cleared together with the schemas,
  // since `net.http_post` no longer exists for the tests that follow.
  t.after(() =>
    db.exec(`drop schema cron cascade; drop schema net cascade;
             delete from pg_extension where extname in ('pg_cron', 'pg_net');
             update private.app_settings set push_url = null, push_key = null`),
  );

  await assert.rejects(start('projet', 'job'), /BAD_ADDRESS/);
  await start('https://old.test', 'old');
  // The second start must win over the one with the old address. The slash at the end is
  // deliberate: the address built from it still has to work.
  await start(`${backend.url}/`, 'job');
  const { rows: jobs } = await db.query<{ command: string }>('select command from cron.job');
  assert.equal(jobs.length, 1);
  // No timer runs here, so the stored command is executed by hand.
  await db.exec(jobs[0]!.command);
  const { rows: calls } = await db.query<{ url: string; headers: Record<string, string> }>(
    'select url, headers from net.sent',
  );
  assert.equal(calls.length, 1);
  const { url, headers } = calls[0]!;
  // Sends the noted request for real. Status 200 shows that address and headers are those of the
  // second start, and that the backend accepts its key.
  assert.equal((await fetch(url, { method: 'POST', headers })).status, 200);

  const ring = async (person: string) => {
    const written = { title: 'Rappel de paiement', body: 'Facture F-1' };
    // On some days the daily jobs have rung, too.
    await db.exec('truncate net.sent');
    await db.query(`select private.notify($1, null, $2, 'facturation', null)`, [person, written]);
    // A select without columns still gives one empty row per match, so the length is the number of
    // push requests.
    const { rows } = await db.query(`select from net.sent where url like '%/push'`);
    return rows.length;
  };
  const showBilling = (parent_billing_visible: boolean) =>
    direction
      .from('school_config')
      .update({ parent_billing_visible })
      .eq('school_id', school)
      .throwOnError();
  assert.equal(await ring(user(101)), 1);
  await showBilling(false);
  // With billing hidden, the parent's phone stays silent while user 1 is still told. The two calls
  // are awaited one after the other because each empties the same table first.
  assert.deepEqual([await ring(user(101)), await ring(user(1))], [0, 1]);
  // The setting belongs to the shared demo school, so it is switched back for later tests.
  await showBilling(true);
});

test('the operator opens a school whose director finds it ready, staffs it and turns its year', async () => {
  const account = { email: 'fondateur@nouvelle.test', password: 'Ecole2027' };
  const { admin } = backend.service().auth;
  const { data: founder } = await admin.createUser(account);
  const open = () =>
    operate(
      "open_school('Nouvelle école', $1, 'Nora', 'Idrissi', '2040-2041', '2040-09-07', '2041-07-31')",
      'Fondateur@nouvelle.test',
    );
  // Could not sign in.
  await assert.rejects(open, /NO_SIGN_IN_ACCOUNT/);
  // The account existed but its address was unconfirmed, which was enough for the refusal. Once
  // confirmed, the same call succeeds, although it writes the address with a capital letter.
  await admin.updateUserById(founder.user!.id, { email_confirm: true });
  await open();
  const director = await backend.signIn(account.email);
  const { data: levels } = await director
    .from('levels')
    .select('id, name')
    .order('sort_order')
    .throwOnError();
  // The order matters beyond this check: `levels[1]` is "PS", `levels[2]` is "MS" and `levels[3]`
  // is "GS" in the steps below.
  assert.deepEqual(
    levels.map(({ name }) => name),
    ['Crèche', 'PS', 'MS', 'GS'],
  );
  const { data: first } = await director
    .from('school_years')
    .select('*, schools(name, school_config(geo_radius_m, cantine_occasional_enabled))')
    .single()
    .throwOnError();
  assert.deepEqual(
    [first.status, first.schools],
    [
      'active',
      {
        name: 'Nouvelle école',
        school_config: { geo_radius_m: 150, cantine_occasional_enabled: false },
      },
    ],
  );

  // A child in "PS", one in "GS", and a next year with a group for "MS" alone.
  const { school_id } = first;
  const { data: next } = await director
    .from('school_years')
    .insert({ school_id, name: '2041-2042', start_date: '2041-09-01', end_date: '2042-07-31' })
    .select('id')
    .single()
    .throwOnError();
  // `level` is an index into `levels`, and the group takes the name of its level.
  const addGroup = async (school_year_id: string, level: number) => {
    const { id: level_id, name } = levels[level]!;
    const group = { school_id, school_year_id, level_id, name };
    return (await director.from('classes').insert(group).select('id').single().throwOnError()).data
      .id;
  };
  const { data: family } = await director
    .from('families')
    .insert({ school_id, father_name: 'Ali Idrissi' })
    .select('id')
    .single()
    .throwOnError();
  // Each child's first name is the name of its starting level, so the final list shows at a glance
  // who moved.
  for (const level of [1, 3]) {
    await director
      .from('students')
      .insert({
        school_id,
        family_id: family.id,
        school_year_id: first.id,
        class_id: await addGroup(first.id, level),
        first_name: levels[level]!.name,
        last_name: 'Idrissi',
      })
      .throwOnError();
  }
  await addGroup(next.id, 2);

  // In November the school has a canteen, for "PS" alone. September was invoiced before the year began.
  const { data: canteen } = await director
    .from('fee_types')
    .select('id')
    .eq('name', 'Cantine')
    .single()
    .throwOnError();
  await director
    .from('level_fees')
    .insert({ school_id, level_id: levels[1]!.id, fee_type_id: canteen.id, amount_mad: 600 })
    .throwOnError();
  await setClock(backend.db, "timestamp '2040-11-05 10:00'");
  // Invoices three months in a row and gives the number of invoices made for each.
  const invoiceAll = async () => {
    const made = [];
    for (const p_period of ['2040-09', '2040-10', '2040-11']) {
      const month = { p_school_id: school_id, p_period };
      const { data } = await director.rpc('auto_generate_invoices', month).throwOnError();
      made.push((data as { invoices_created: number }).invoices_created);
    }
    return made;
  };
  // A fee for the level is not enough: no child has the service yet.
  assert.deepEqual(await invoiceAll(), [0, 0, 0]);
  const offer = () => operate('offer_services($1)', account.email);
  // Only the "PS" child has a level with a canteen fee, so one service is offered; a second run
  // finds nothing left to add.
  assert.deepEqual([await offer(), await offer()], [1, 0]);
  assert.deepEqual(await invoiceAll(), [0, 0, 0]);
  await director
    .from('student_services')
    .update({ is_active: true })
    .eq('service', 'cantine')
    .throwOnError();
  // Offering alone invoiced nothing. Switched on in November, the canteen is billed from that
  // month, not for September or October.
  assert.deepEqual(await invoiceAll(), [0, 0, 1]);
  await setClock(backend.db, "local::date + time '10:00'");

  for (const email of ['nobody@nouvelle.test', 'enseignante@ecole.test']) {
    await assert.rejects(operate('promote_children($1)', email), /NO_SIGN_IN_ACCOUNT/);
  }
  await assert.rejects(
    operate('begin_school_year($1, $2)', account.email, '2050-2051'),
    /NO_SCHOOL_YEAR/,
  );
  await operate('begin_school_year($1, $2)', account.email, '2041-2042');
  const promote = () => operate('promote_children($1)', account.email);
  // "PS" moves to the "MS" group. For "GS" the new year has no group, so that child is skipped.
  assert.deepEqual(await promote(), { promoted: 1, skipped: 1 });
  // A repeat is harmless: the child who moved is not moved again, and the other one is skipped
  // once more.
  assert.deepEqual(await promote(), { promoted: 0, skipped: 1 });

  const { data: years } = await director
    .from('school_years')
    .select('name, status')
    .order('name')
    .throwOnError();
  assert.deepEqual(years, [
    { name: '2040-2041', status: 'closed' },
    { name: '2041-2042', status: 'active' },
  ]);
  const { data: children } = await director
    .from('students')
    .select('first_name, class:classes(name)')
    .order('first_name')
    .throwOnError();
  // The skipped child keeps its old group and is not left without one.
  assert.deepEqual(children, [
    { first_name: 'GS', class: { name: 'GS' } },
    { first_name: 'PS', class: { name: 'MS' } },
  ]);

  const member = { email: 'rim@nouvelle.test', first_name: 'Rim', role_name: 'Enseignant' };
  const { data: opened } = await director.functions.invoke('create-user-account', { body: member });
  const colleague = await backend.signIn(member.email, opened.temp_password);
  const { data: schools } = await colleague.from('schools').select('name').throwOnError();
  assert.deepEqual(schools, [{ name: 'Nouvelle école' }]);

  const daily = await fetch(`${backend.url}/functions/v1/daily`, {
    method: 'POST',
    headers: { 'x-job-key': 'job' },
  });
  assert.equal(daily.status, 200);
  const { rows: jobs } = await backend.db.query(
    'select job from private.job_runs where school_id = $1',
    [school_id],
  );
  // One row per daily job for the new school, so this number has to follow when a job that records
  // its runs is added or removed.
  assert.equal(jobs.length, 6);
});

test('between two years children keep meals and friends, and nobody pays for the old level', async () => {
  const email = 'directrice@ecole.test';
  const { data: years } = await direction
    .from('school_years')
    .select('id, name, start_date')
    .in('id', [id(2, 1), id(2, 12)])
    .order('start_date')
    .throwOnError();
  // Sorting by start date makes the first year the past one and the second the next.
  const [past, next] = [years[0]!, years[1]!];
  // Ines, the last one of Les Coccinelles, has a twin.
  await direction
    .from('students')
    .insert({
      school_id: school,
      school_year_id: past.id,
      family_id: id(6, 7),
      class_id: id(3, 1),
      first_name: 'Rita',
      last_name: 'Twin',
    })
    .throwOnError();
  await direction.rpc('withdraw_student', leaving(child(19), '2026-01-31')).throwOnError();

  // Begun too early, taken back, and begun again.
  const begin = ({ name }: typeof next) => operate('begin_school_year($1, $2)', email, name);
  await begin(next);
  await begin(past);
  const { data: draft } = await direction
    .from('school_years')
    .select('status')
    .eq('id', next.id)
    .single()
    .throwOnError();
  // Going back to the past year turns the next one into a draft again.
  assert.equal(draft.status, 'draft');
  await begin(next);

  const month = next.start_date.slice(0, 7);
  const invoice = async () =>
    (
      await direction
        .rpc('auto_generate_invoices', { p_school_id: school, p_period: month })
        .throwOnError()
    ).data as { invoices_created: number };
  // The new year is active, but the children are still in last year's groups, so nobody is
  // invoiced. The same call makes invoices after the move.
  assert.equal((await invoice()).invoices_created, 0);
  // Not the very next day, for which it is too late on 31 August.
  const wednesday = [7, 8, 9, 10, 11, 12, 13]
    .map((days) => plus(next.start_date, days))
    .find((day) => new Date(day).getUTCDay() === 3)!;
  // Days 7 to 13 are seven in a row, so the search above always finds its Wednesday. A date
  // without a time is read as midnight UTC, which is why the UTC weekday is asked for.
  const bookMeal = (number: number) =>
    parent.rpc('rpc_request_meal_reservation', {
      p_school_id: school,
      p_student_id: child(number),
      p_family_id: id(6, 1),
      p_date: wednesday,
      p_reserved_by: user(101),
    });
  // Before anybody has moved up, child 1 already counts as subscribed to meals in the new year and
  // cannot book a single one, while child 2 can.
  assert.equal(refusal(await bookMeal(1)), 'SUBSCRIBED');
  await bookMeal(2).throwOnError();

  const { data: levels } = await direction.from('levels').select('id, name').throwOnError();
  await direction
    .from('classes')
    .insert(
      [
        // One place too few for thirteen children.
        ['PS', 'Petits A', 6],
        ['PS', 'Petits B', 6],
        ['MS', 'Moyens A', 10],
        ['MS', 'Moyens B', 10],
        ['GS', 'Grands', 20],
      ].map(([level, name, capacity]) => ({
        school_id: school,
        school_year_id: next.id,
        level_id: levels.find((one) => one.name === level)!.id,
        name: name as string,
        capacity: capacity as number,
      })),
    )
    .throwOnError();
  const groups = async () => {
    const { data } = await direction
      .from('students')
      .select('id, first_name, class:classes(name)')
      .eq('status', 'actif')
      .throwOnError();
    return new Map(data.map((one) => [one.id, { ...one, group: one.class?.name }]));
  };
  // Has to be read before the move, as the old groups cannot be told from the children afterwards.
  const before = await groups();
  // Adam is invoiced before he moves up, and his parents are sent the new year's contract.
  await operate('ensure_contract($1)', child(2));
  await backend.db.exec(`update public.contracts set status = 'envoye', pdf_url = 'old.pdf'
                         where school_year_id = '${next.id}'`);
  assert.deepEqual(await operate('promote_children($1)', email), { promoted: 32, skipped: 8 });
  const after = await groups();
  // The distinct new groups reached by the children of one old group.
  const newGroupsOf = (old: string) => [
    ...new Set(
      [...before].flatMap(([key, { group }]) => (group === old ? after.get(key)!.group : [])),
    ),
  ];
  // The two lists are joined without removing repeats, so exactly two names means that each old
  // group stayed together and went to a group of its own. Had "PS A" been split, there would be
  // three.
  assert.deepEqual([...newGroupsOf('PS A'), ...newGroupsOf('PS B')].sort(), [
    'Moyens A',
    'Moyens B',
  ]);
  const groupOf = (name: string) =>
    [...after.values()].find(({ first_name }) => first_name === name)!.group;
  assert.equal(groupOf('Rita'), groupOf('Ines'));
  // Bakr stays in the last level: the direction puts him into its new group.
  const { data: grands } = await direction
    .from('classes')
    .select('id')
    .eq('name', 'Grands')
    .single()
    .throwOnError();
  await direction
    .from('students')
    .update({ class_id: grands.id })
    .eq('id', child(38))
    .throwOnError();
  // One fewer than the 8 skipped before, because child 38 is now in a group of the new year.
  assert.deepEqual(await operate('promote_children($1)', email), { promoted: 0, skipped: 7 });
  // Begun once more, that year would move them up a second time.
  await assert.rejects(begin(past), /YEAR_HAS_CHILDREN/);

  // Adam's contract of the past year waited for a signature too.
  const { data: open } = await parent
    .from('contracts')
    .select('status, pdf_url, group:content_snapshot->class->>class_name')
    .in('status', ['genere', 'envoye', 'refuse'])
    .throwOnError();
  // A single contract is open: the one for the new year, naming the new group. Its old PDF is
  // gone, since that still described the group before the move.
  assert.deepEqual(open, [{ status: 'envoye', pdf_url: null, group: after.get(child(2))!.group }]);
  assert.ok((await invoice()).invoices_created > 0);
  for (const number of [1, 38]) {
    const { data: lines } = await direction
      .from('invoice_lines')
      .select('description, amount_mad, invoices!inner(period)')
      .eq('invoices.student_id', child(number))
      .eq('invoices.period', month)
      .order('description')
      .throwOnError();
    // Exactly two lines for a child who moved up and for one placed by hand; a fee left over from
    // the old level would show as a third.
    assert.deepEqual(
      lines.map((line) => [line.description, line.amount_mad]),
      [
        ['Cantine', 600],
        ['Scolarité', 1800],
      ],
    );
  }

  // Malak comes back, and her old group is empty, then gone.
  const comeBack = (...group: string[]) =>
    operate(`take_back_child($1, $2${group.length ? ', $3' : ''})`, email, malak, ...group);
  // `comeBack` reads `malak` only when it is called, so the name must be set here before its first
  // use.
  const { data: name } = await direction
    .from('students')
    .select('first_name, last_name')
    .eq('id', child(19))
    .single()
    .throwOnError();
  const malak = `${name.first_name} ${name.last_name}`;
  await assert.rejects(comeBack(), /CLASS_NOT_FOUND/);
  // Possible only because the move emptied this group.
  await direction.from('classes').delete().eq('id', id(3, 3)).throwOnError();
  await assert.rejects(comeBack(), /CLASS_NOT_FOUND/);
  // "PS B" is a group of the past year, so its name does not count for a return into the new one.
  await assert.rejects(comeBack('PS B'), /CLASS_NOT_FOUND/);
  // Two groups of one name are told apart by their ids.
  const { data: moyens } = await direction
    .from('classes')
    .select('id, level_id')
    .eq('name', 'Moyens A')
    .single()
    .throwOnError();
  const twin = { school_id: school, school_year_id: next.id, name: 'Moyens A' };
  await direction
    .from('classes')
    .insert({ ...twin, level_id: moyens.level_id })
    .throwOnError();
  // The message gives the number of matches and their ids, so the operator can repeat the call
  // with an id in place of the name.
  await assert.rejects(comeBack('Moyens A'), new RegExp(`CLASS_NOT_FOUND: 2 .*${moyens.id}`));
  await comeBack(moyens.id);
  // She is back, so the same call no longer finds a child to take back.
  await assert.rejects(comeBack('Moyens A'), /STUDENT_NOT_FOUND/);
  // The filters on `student_services` and `contracts` narrow the nested lists to the new year;
  // they do not decide which child is found.
  const { data: back } = await direction
    .from('students')
    .select(
      `status, school_year_id, class:classes(name), student_services(service, is_active),
       contracts(status)`,
    )
    .eq('id', child(19))
    .eq('student_services.school_year_id', next.id)
    .eq('contracts.school_year_id', next.id)
    .order('service', { referencedTable: 'student_services' })
    .single()
    .throwOnError();
  assert.deepEqual(back, {
    status: 'actif',
    school_year_id: next.id,
    class: { name: 'Moyens A' },
    contracts: [{ status: 'genere' }],
    student_services: [
      { service: 'assurance', is_active: true },
      { service: 'cantine', is_active: false },
      { service: 'garde', is_active: false },
      { service: 'inscription', is_active: true },
      { service: 'scolarite', is_active: true },
    ],
  });
  // No later run bills what she was away for.
  const { count } = await direction
    .from('student_services')
    .select('*', { count: 'exact', head: true })
    .match({ student_id: child(19), school_year_id: next.id })
    .not('off_since', 'is', null)
    .throwOnError();
  // All five services carry an `off_since`, the three active ones included.
  assert.equal(count, 5);
});
