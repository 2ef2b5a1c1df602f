/*
 * Checks the children's journal, the albums and the notices that families receive from them, by
 * acting as people of different roles and comparing what each may write and see. Typically one
 * client writes a record built by `row`, another reads it, and the answer is a list of rows, a
 * PostgreSQL error code or a refusal word. All tests share one database and records stay between
 * them, so they take different children, compare with a count made beforehand or clear a child's
 * day first. Deleting or changing photos also returns the paths of files that are no longer used.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, refusal, school, startDemo, user } from './demo.ts';

const { backend, today, direction, educator, teacher, parent } = await startDemo();

/**
 * The author is passed separately from the client that writes, which lets a test try to sign with
 * another person's name. `record` is spread last, so it can replace the date or the time, even
 * with null.
 */
const row = (number: number, author: number, record: object) => ({
  school_id: school,
  student_id: child(number),
  recorded_by: user(author),
  date: today,
  time: '10:00',
  ...record,
});
/**
 * The query runs only when it is awaited, so a caller may add `throwOnError` or inspect `error`
 * itself. The cast to `never` lets through records that the types would refuse, such as an unknown
 * record type.
 */
const write = (client: typeof direction, record: ReturnType<typeof row>) =>
  client
    .from('pe_daily_records')
    .insert(record as never)
    .select('id')
    .single();

test('a teacher of one group reads its journal, and at the door everybody’s arrivals', async () => {
  // Collects the distinct group names of the records that this client can see. Rows it may not
  // read are simply absent, so a lack of access shows as a shorter list and not as an error.
  const seen = async (client: typeof direction, types: string[]) => {
    const { data } = await client
      .from('pe_daily_records')
      .select('student:students(class:classes(name))')
      .in('record_type', types)
      .eq('date', today)
      .throwOnError();
    return [...new Set(data.map((record) => record.student.class?.name))].sort();
  };
  const everyGroup = ['GS', 'Les Coccinelles', 'Les Papillons', 'MS', 'PS A', 'PS B'];
  assert.deepEqual(await seen(educator, ['activity']), everyGroup);
  assert.deepEqual(await seen(teacher, ['activity']), ['PS A']);
  // Arrivals and departures are open to the teacher for every group, while activities stay limited
  // to her own.
  assert.deepEqual(await seen(teacher, ['checkin', 'checkout']), everyGroup);
  assert.deepEqual(await seen(parent, ['activity', 'checkin']), ['Les Coccinelles', 'PS A']);
  // A director of another school gets an empty list: the role alone opens nothing outside the own
  // school.
  assert.deepEqual(await seen(await backend.signIn('directrice@autre.test'), ['checkin']), []);
});

test('a day is counted and read page by page, of the children that somebody looks after', async () => {
  // The small limit of 4 forces several pages out of one demo day.
  const page = async (client: typeof direction, more: object) =>
    (
      await client
        .rpc('list_day_records', { p_school_id: school, p_date: today, p_limit: 4, ...more })
        .select('id, time, created_at, record_type, student:students(class:classes(name))')
        .throwOnError()
    ).data;
  // Follows the pages until one comes back short. `part` starts as the first page, is replaced in
  // the body and is then appended, so ten records arrive as 4, 4 and 2, and eight as 4, 4 and an
  // empty page that ends the loop.
  const whole = async (client: typeof direction, types?: string[]) => {
    const rows = await page(client, { p_types: types });
    for (let part = rows; part.length === 4; rows.push(...part)) {
      const last = part.at(-1)!;
      // Many records share a time, so the creation moment and the id are sent along to mark the
      // exact place to go on from. A null time is left out of the call.
      part = await page(client, {
        p_types: types,
        p_before_time: last.time ?? undefined,
        p_before: last.created_at,
        p_before_id: last.id,
      });
    }
    return rows;
  };
  // A record without a time tests the end of the order, where the paging has no time to go by.
  await write(direction, row(1, 1, { record_type: 'observation', time: null })).throwOnError();
  for (const client of [direction, teacher, parent]) {
    const rows = await whole(client);
    // A record returned on two pages would make the set smaller than the list.
    assert.equal(new Set(rows.map(({ id }) => id)).size, rows.length);
    const times = rows.map(({ time }) => time ?? '');
    // Null counts as an empty string, the lowest value, so the list must run from the latest time
    // down to the records without one.
    assert.deepEqual(times, times.toSorted().reverse());
    const counts: Record<string, number> = {};
    for (const { record_type: type } of rows) counts[type] = (counts[type] ?? 0) + 1;
    const { data: head } = await client
      .rpc('get_day_head', { p_school_id: school, p_date: today })
      .throwOnError();
    // The counts in the head must match the rows that this same client can page through, type by
    // type. A type that the client cannot see must not appear in the head either.
    assert.deepEqual((head as { entries: object }).entries, counts);
    assert.equal((await whole(client, ['checkin'])).length, counts.checkin);
  }
  // The table itself shows this teacher the arrivals of every group, but the day's list holds only
  // the children of hers.
  const groups = new Set((await whole(teacher)).map(({ student }) => student.class?.name));
  assert.deepEqual([...groups], ['PS A'], 'no arrivals of other groups');
});

test('a note for the staff stays with the staff', async () => {
  const note = { record_type: 'observation', observation: 'À suivre', is_staff_only: true };
  const { data } = await write(teacher, row(1, 4, note)).throwOnError();
  const read = async (client: typeof direction) =>
    (await client.from('pe_daily_records').select('id').eq('id', data.id).throwOnError()).data
      .length;
  // The colleague did not write the note and still reads it; the parent gets no row and no error.
  assert.deepEqual([await read(educator), await read(parent)], [1, 0]);
});

test('staff write in their own name about their own groups', async () => {
  const mood = { record_type: 'mood', mood: 'content' };
  const code = async (client: typeof direction, record: ReturnType<typeof row>) =>
    (await write(client, record)).error?.code;
  assert.equal(await code(teacher, row(1, 4, mood)), undefined);
  // The client is the teacher's and the child is acceptable, as the line before shows, so only the
  // foreign author causes the refusal.
  assert.equal(await code(teacher, row(1, 5, mood)), '42501');
  assert.equal(await code(teacher, row(3, 4, mood)), '42501');
  // An arrival is accepted here although the child is not one whose mood this test lets her
  // record: receiving children at the door is wider than writing their journal.
  assert.equal(await code(teacher, row(40, 4, { record_type: 'checkin' })), undefined);
  assert.equal(await code(parent, row(1, 101, mood)), '42501');
  // Author and child are in order, so the record fails on its type: 23514 is a violated check
  // constraint.
  assert.equal(await code(teacher, row(1, 4, { record_type: 'breakfast' })), '23514');
});

test('one arrival a day and one open nap, whoever presses second', async () => {
  // The demo day already has an arrival for this child, so this one breaks the rule whoever writes
  // it.
  const arrival = await write(educator, row(1, 5, { record_type: 'checkin' }));
  assert.match(arrival.error!.message, /pe_daily_records_one_arrival/);

  const nap = { record_type: 'nap', nap_start: '13:00' };
  const { data: first } = await write(teacher, row(1, 4, nap)).throwOnError();
  // The rule goes by child and not by author: a nap without an end blocks a second one from a
  // colleague too.
  const second = await write(educator, row(1, 5, nap));
  assert.match(second.error!.message, /pe_daily_records_one_open_nap/);

  // Returns how many rows were changed. An update that matches no permitted row is not an error in
  // PostgreSQL, so 0 is how the second, late ending shows.
  const end = async (client: typeof direction, time: string) => {
    const { data } = await client
      .from('pe_daily_records')
      .update({ nap_end: time, nap_quality: 'paisible' })
      .eq('id', first.id)
      .select('id')
      .throwOnError();
    return data.length;
  };
  assert.equal(await end(educator, '14:00'), 1, 'a colleague wakes the child');
  assert.equal(await end(teacher, '15:30'), 0, 'it is awake already');
  // A new nap is possible again because the first has its end; only open naps exclude each other.
  await write(educator, row(1, 5, { ...nap, nap_start: '16:00' })).throwOnError();
});

test('whoever goes home sleeps no more', async () => {
  const { data: nap } = await write(
    teacher,
    row(17, 4, { record_type: 'nap', nap_start: '13:00' }),
  ).throwOnError();
  // The departure is written by a colleague and without a word about the nap. It still closes the
  // open nap, at the time of departure, 14:10.
  await write(educator, row(17, 5, { record_type: 'checkout', time: '14:10' })).throwOnError();
  const { data } = await teacher
    .from('pe_daily_records')
    .select('nap_end')
    .eq('id', nap.id)
    .single()
    .throwOnError();
  assert.equal(data.nap_end, '14:10');
});

test('the family hears of an arrival and of an incident, and of nothing past', async () => {
  const mother = await backend.signIn('famille12@ecole.test');
  const notices = async () =>
    (
      await mother
        .from('notifications')
        .select('kind, details, module, is_urgent')
        .order('created_at')
        .throwOnError()
    ).data;
  // The demo data already gives this family notices, so the test compares with a starting count.
  const before = (await notices()).length;
  const incident = { record_type: 'incident', observation: 'Bosse au front', notify_parent: true };
  // Two incidents that must stay silent: one lies on a past day although the family is to be told,
  // the other is of today but not meant for the family.
  await write(educator, row(15, 5, { ...incident, date: '2026-01-05' })).throwOnError();
  await write(educator, row(15, 5, { ...incident, notify_parent: false })).throwOnError();
  assert.equal((await notices()).length, before);
  const { data: told } = await write(educator, row(15, 5, incident)).throwOnError();
  assert.deepEqual((await notices()).at(-1), {
    kind: 'incident',
    details: { name: 'Amir', text: 'Bosse au front' },
    module: 'journal',
    is_urgent: true,
  });

  // Deleting the record takes its notice along, which brings the count back to the starting one.
  await educator.rpc('rpc_delete_journal_record', { p_id: told.id }).throwOnError();
  assert.equal((await notices()).length, before, 'written for the wrong child');
});

test('a month of ordinary days leaves in the bell what is still to be read', async () => {
  // The child's day and the parent's bell are emptied first, so that the final list holds only
  // what this test causes.
  await direction
    .rpc('rpc_delete_child_day', { p_student_id: child(1), p_date: today })
    .throwOnError();
  await backend.db.query('delete from public.notifications where user_id = $1', [user(101)]);
  await backend.db.query(
    'insert into public.student_absences (school_id, student_id, date) values ($1, $2, $3)',
    [school, child(1), today],
  );
  await backend.db.query(
    `select private.notify_family($1, 'contract', '{}', 'inscription', '/(tabs)')`,
    [child(1)],
  );
  // Adam's parent reads everything of him, watches his Moments, and reads every word of his teacher.
  await backend.db.exec(`
    do $$ begin
      for day in 1..30 loop
        insert into public.pe_daily_records (school_id, student_id, recorded_by, date, record_type, time)
        select '${school}', child, '${user(5)}', date '${today}' + day, type, '08:00'
        from unnest(array['${child(1)}', '${child(2)}']::uuid[]) child, unnest(array['checkin', 'checkout']) type;
        insert into public.private_messages (school_id, sender_id, recipient_id, body)
        values ('${school}', '${user(5)}', '${user(101)}', 'Bonne soirée');
        perform private.tell_moment('${child(2)}', 'moment', '');
        update public.notifications set is_read = true
        where kind in ('arrival', 'departure', 'message', 'moment');
      end loop;
    end $$`);
  // Each of the thirty rounds wrote an arrival and a departure for two children, 120 records in
  // all, and one message and one Moment. What was read has shrunk to the latest departure of each
  // child, one message and one Moment, with no arrival beside them. The unread absence and
  // contract have survived.
  const { data } = await parent
    .from('notifications')
    .select('kind, details->>date')
    .order('kind')
    .throwOnError();
  assert.deepEqual(
    data.map(({ kind }) => kind),
    ['absence', 'contract', 'departure', 'departure', 'message', 'moment'],
  );
  // Ordering by kind puts the absence first. Its date is still today's, so the later days did not
  // overwrite it.
  assert.equal(data[0]!.date, today, 'it may be read tomorrow');
});

test('an arrival that its author deletes is traced, and the family reads no more of it', async () => {
  const mother = await backend.signIn('famille12@ecole.test');
  const { data: arrival } = await educator
    .from('pe_daily_records')
    .select('id, student_id')
    .eq('record_type', 'checkin')
    .eq('date', today)
    .eq('student_id', child(15))
    .single()
    .throwOnError();
  // Makes the educator the author of the demo's arrival, because the deletion below is to be tried
  // as the author's own.
  await backend.db.query('update public.pe_daily_records set recorded_by = $1 where id = $2', [
    user(5),
    arrival.id,
  ]);
  // The notice's type carries the day, so arrivals of other days are not counted.
  const notices = async () =>
    (
      await mother
        .from('notifications')
        .select('title')
        .eq('notification_type', `attendance:${today}`)
        .throwOnError()
    ).data.length;
  assert.equal(await notices(), 1);
  await educator.rpc('rpc_delete_journal_record', { p_id: arrival.id }).throwOnError();
  assert.equal(await notices(), 0);
  // The record is gone by now, so its id is looked up in the details of the audit entry, which
  // must name who deleted it.
  const { rows } = await backend.db.query(
    "select who from private.audit_log where details ->> 'id' = $1",
    [arrival.id],
  );
  assert.deepEqual(rows, [{ who: user(5) }]);
});

test('a publication’s photos are changed by its author or the direction, who learn which files are free', async () => {
  const path = (name: string) => `${school}/photos/${name}.jpg`;
  // `a` will be used by this publication alone and `shared` by a second one too. `older` is an
  // outside address that the publication holds from the start.
  const [a, b, shared] = [path('1_a'), path('2_b'), path('3_shared')];
  const older = 'https://x/older.jpg';
  const photo = { record_type: 'photo', photo_url: a, photo_urls: [a, shared, older] };
  const { data: published } = await write(teacher, row(1, 4, photo)).throwOnError();
  await write(teacher, row(17, 4, { record_type: 'photo', photo_url: shared })).throwOnError();
  const update = (client: typeof direction, paths: string[]) =>
    client.rpc('rpc_update_journal_photos', {
      p_id: published.id,
      p_photo_urls: paths,
      p_caption: '',
    });

  // Four refusals, one reason each: a colleague who is not the author, an empty list, a path under
  // another school's folder, and an outside address that the publication did not have.
  assert.equal(refusal(await update(educator, [b])), 'ACCESS_DENIED');
  assert.equal(refusal(await update(teacher, [])), 'BAD_PHOTOS');
  assert.equal(refusal(await update(teacher, [`${id(1, 2)}/photos/x.jpg`])), 'BAD_PHOTOS');
  assert.equal(refusal(await update(teacher, [a, 'https://x/other.jpg'])), 'BAD_PHOTOS');
  // The outside address passes here because it is in the publication already; keeping an old one
  // is allowed, adding one is not.
  await update(teacher, [a, shared, older]).throwOnError();
  // Three photos are dropped but only `a` is reported as free: `shared` is still shown by the
  // other publication, and `older` is not a path in storage.
  assert.deepEqual((await update(teacher, [b]).throwOnError()).data, { paths: [a] });
  const { data: changed } = await teacher
    .from('pe_daily_records')
    .select('photo_url, photo_urls, photo_caption')
    .eq('id', published.id)
    .single()
    .throwOnError();
  // A single photo is kept in `photo_url` with no list beside it, and the empty caption is stored
  // as null.
  assert.deepEqual(changed, { photo_url: b, photo_urls: null, photo_caption: null });

  const remove = (client: typeof direction) =>
    client.rpc('rpc_delete_journal_record', { p_id: published.id });
  assert.equal(refusal(await remove(parent)), 'ACCESS_DENIED');
  assert.deepEqual((await remove(direction).throwOnError()).data, { paths: [b] });
  // The second deletion finds no record any more, which is told apart from lacking the right to
  // delete.
  assert.equal(refusal(await remove(direction)), 'NOT_FOUND');
});

test('an album is seen by those it is for', async () => {
  const otherParent = await backend.signIn('parent2@ecole.test');
  const album = (client: typeof direction, author: number, more: object) =>
    client
      .from('albums')
      .insert({
        school_id: school,
        title: 'Essai',
        category: 'classe',
        created_by: user(author),
        ...more,
      })
      .select('id')
      .single();
  // Creates an album with one photo as the direction and returns the names of those who can read
  // that photo. Asking for the photo and not the album shows that it follows its album's audience.
  const audience = async (more: object) => {
    const { data } = await album(direction, 1, more).throwOnError();
    await direction
      .from('photos')
      .insert({ school_id: school, album_id: data.id, uploaded_by: user(1), url: 'x' })
      .throwOnError();
    const readers = { teacher, parent, otherParent };
    // The readers are asked at once, but `Promise.all` keeps their order, so the joined names can
    // be compared as one string.
    const seen = await Promise.all(
      Object.entries(readers).map(async ([name, client]) => {
        const { data: photos } = await client
          .from('photos')
          .select('id')
          .eq('album_id', data.id)
          .throwOnError();
        return photos.length ? name : '';
      }),
    );
    return seen.filter(Boolean).join(' ');
  };
  assert.equal(await audience({ category: 'officiel' }), 'teacher parent otherParent');
  assert.equal(await audience({ class_id: id(3, 3) }), 'teacher parent');
  assert.equal(await audience({ class_id: id(3, 5) }), 'otherParent');
  // An album for one child leaves out even the teacher, who could read the one for class `id(3,
  // 3)`.
  assert.equal(await audience({ category: 'prive', student_id: child(2) }), 'parent');
  assert.equal(await audience({}), '', 'a class album without its class');

  assert.equal((await album(parent, 101, { category: 'officiel' })).error?.code, '42501');
  assert.equal((await album(teacher, 4, { class_id: id(3, 5) })).error?.code, '42501');
  // This is refused with the code of a check constraint, not of missing rights: a private album
  // has to name its child.
  assert.equal((await album(teacher, 4, { category: 'prive' })).error?.code, '23514');
});

test('an album whose cover is deleted shows its oldest photo', async () => {
  const album = id(9, 1);
  const photo = (url: string) => ({
    school_id: school,
    album_id: album,
    uploaded_by: user(4),
    url,
  });
  await teacher
    .from('albums')
    .insert({
      id: album,
      school_id: school,
      title: 'Sortie',
      category: 'officiel',
      created_by: user(4),
      cover_photo_url: 'a',
    })
    .throwOnError();
  // The photos are inserted one after another, not together, because the order of their creation
  // decides which is the oldest.
  for (const url of ['a', 'b', 'c']) await teacher.from('photos').insert(photo(url)).throwOnError();
  const coverWithout = async (url: string) => {
    await teacher.from('photos').delete().eq('album_id', album).eq('url', url).throwOnError();
    const { data } = await teacher.from('albums').select().eq('id', album).single().throwOnError();
    return data.cover_photo_url;
  };
  // The calls run from left to right. Without `a` the cover passes to `b`; deleting `c`, which is
  // not the cover, changes nothing; without `b` no photo is left and the cover is null.
  assert.deepEqual(
    [await coverWithout('a'), await coverWithout('c'), await coverWithout('b')],
    ['b', 'b', null],
  );
});

test('a deleted album names the files that nothing else shows', async () => {
  // Number 4 of the demo shows photos of the journal too.
  const photo = (number: number, url: string) => ({
    id: id(9, number),
    school_id: school,
    album_id: id(8, 4),
    uploaded_by: user(4),
    url,
  });
  await teacher
    .from('photos')
    .insert([photo(11, 'first'), photo(12, 'second')])
    .throwOnError();
  const removePhoto = (client: typeof direction) =>
    client.rpc('rpc_delete_album_photo', { p_id: id(9, 11) });
  const removeAlbum = (client: typeof direction) =>
    client.rpc('rpc_delete_album', { p_id: id(8, 4) });

  // To a parent the photo and the album are reported as not found, so the answer does not confirm
  // that they exist.
  assert.equal(refusal(await removePhoto(parent)), 'NOT_FOUND');
  assert.equal(refusal(await removeAlbum(parent)), 'NOT_FOUND');
  assert.deepEqual((await removePhoto(teacher).throwOnError()).data, { paths: ['first'] });
  // `first` went with its own photo, so only `second` is left to report. The album's other photos
  // are still shown in the journal, and their files must not be named.
  assert.deepEqual((await removeAlbum(teacher).throwOnError()).data, { paths: ['second'] });
});
