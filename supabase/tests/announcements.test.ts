/*
 * Checks who may read, hear of, answer, correct and delete an announcement. The tests save through
 * the database function and then look at the outcome as several signed-in people, so what they
 * compare is what each person's own rights show. They run one after the other on one database:
 * each works on announcements of its own, a child that changes class is moved back, and the popup
 * test empties the table before it begins.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { id, refusal, school, startDemo, user } from './demo.ts';

const { backend, direction, educator, teacher, parent, otherParent } = await startDemo();

/**
 * In these tests the teacher and `parent` belong to class 3 and `otherParent` to class 5.
 */
const classes = (...numbers: number[]) => numbers.map((number) => id(3, number));
/**
 * The defaults make a published message for the whole school, and `more` is spread last, so a test
 * names only what differs. With p_id null a new announcement is made; with an id that one is
 * corrected.
 */
const save = (client: typeof direction, more: object = {}) =>
  client.rpc('rpc_save_announcement', {
    p_id: null,
    p_title: 'Sortie',
    p_body: 'Au parc vendredi',
    p_type: 'ecole',
    p_class_ids: [],
    p_cover_photo_url: null,
    p_attachment_urls: null,
    p_allow_comments: true,
    p_publish: true,
    ...more,
  } as never);
const saved = async (client: typeof direction, more?: object) =>
  (await save(client, more).throwOnError()).data!;

/**
 * A row that the client may not read comes back as an empty list and not as an error, hence the
 * count.
 */
const reads = async (client: typeof direction, announcement: string) =>
  (await client.from('announcements').select('id').eq('id', announcement).throwOnError()).data
    .length === 1;
/**
 * Only unread notices count, so one that was read and one that was taken away both give 0.
 */
const notices = async (client: typeof direction, announcement: string) =>
  (
    await client
      .from('notifications')
      .select('id')
      .eq('entity_id', announcement)
      .eq('is_read', false)
      .throwOnError()
  ).data.length;
/**
 * The answers stand in the order direction, educator, teacher, parent, otherParent, which is how
 * the arrays of five below are to be read.
 */
const audience = async (announcement: string, seen: typeof reads | typeof notices = reads) =>
  Promise.all(
    [direction, educator, teacher, parent, otherParent].map((client) => seen(client, announcement)),
  );

test('an announcement reaches its classes or everybody, once it is published', async () => {
  const draft = await saved(teacher, {
    p_type: 'classe',
    p_class_ids: classes(3),
    p_publish: false,
  });
  // A draft is seen by the direction and its author alone: the educator reads it only once it is
  // published.
  assert.deepEqual(await audience(draft.id), [true, false, true, false, false]);
  assert.deepEqual(await audience(draft.id, notices), [0, 0, 0, 0, 0]);

  // p_publish is left at its default of true, so the first save publishes the draft and the second
  // is a correction, which must keep the moment of publication.
  const again = { p_id: draft.id, p_type: 'classe', p_class_ids: classes(3) };
  const first = await saved(teacher, again);
  const second = await saved(teacher, { ...again, p_title: 'Sortie au parc' });
  assert.equal(second.published_at, first.published_at);
  assert.deepEqual(await audience(draft.id), [true, true, true, true, false]);
  // Reading and being told differ: direction and educator can read it but get no notice, and the
  // teacher gets none for the own announcement.
  assert.deepEqual(await audience(draft.id, notices), [0, 0, 0, 1, 0]);

  // The class list does not narrow this type: otherParent, whose class is not in it, reads it and
  // is told. The only 0 among the notices is the direction, the author this time.
  const urgent = await saved(direction, { p_type: 'urgence', p_class_ids: classes(3) });
  assert.deepEqual(await audience(urgent.id), [true, true, true, true, true]);
  assert.deepEqual(await audience(urgent.id, notices), [0, 1, 1, 1, 1]);
  assert.equal(await reads(await backend.signIn('directrice@autre.test'), urgent.id), false);
});

test('one that arrives twice is taken once, and refused with other readers or answers', async () => {
  // The sender chooses p_new_id, and by it a repeated request is recognised. Saving again with the
  // same id returns the first row instead of making a second one.
  const sent = { p_new_id: id(9, 1), p_type: 'classe', p_class_ids: classes(3, 4) };
  const first = await saved(direction, sent);
  // The classes count as a set: 4, 3 is the same request as 3, 4.
  assert.deepEqual(await saved(direction, { ...sent, p_class_ids: classes(4, 3) }), first);
  for (const corrected of [
    { p_class_ids: classes(3) },
    { p_class_ids: classes(3, 4, 5) },
    { p_allow_comments: false },
  ]) {
    const answer = await save(direction, { ...sent, ...corrected });
    // The case stands on both sides so that a failure shows which one it was.
    assert.deepEqual([corrected, refusal(answer)], [corrected, 'ALREADY_SENT']);
  }
});

test('a correction tells those whom it reaches anew, and takes the notice from the others', async () => {
  const { id: p_id } = await saved(direction, { p_type: 'classe', p_class_ids: classes(3) });
  const told = () => audience(p_id, notices);
  // The direction wrote it, so the teacher of class 3 is told along with the parent.
  assert.deepEqual(await told(), [0, 0, 1, 1, 0]);
  const { data: bell } = await teacher
    .from('notifications')
    .select('id')
    .eq('entity_id', p_id)
    .single()
    .throwOnError();
  // The parent throws its notice away. The correction below must not bring it back, though the
  // parent is still among the readers.
  await parent.from('notifications').delete().eq('entity_id', p_id).throwOnError();
  await saved(direction, {
    p_id,
    p_title: 'Sortie jeudi',
    p_type: 'classe',
    p_class_ids: classes(3, 5),
  });
  assert.deepEqual(await told(), [0, 0, 1, 0, 1], 'whoever knew of it is not told again');
  const { data: corrected } = await teacher
    .from('notifications')
    .select('id, details')
    .eq('entity_id', p_id)
    .throwOnError();
  // The teacher's notice is the same row as before, with the new title: it was reworded in place,
  // not deleted and made again.
  assert.deepEqual(corrected, [{ id: bell.id, details: { title: 'Sortie jeudi' } }]);
  await saved(direction, { p_id, p_type: 'classe', p_class_ids: classes(5) });
  assert.deepEqual(await told(), [0, 0, 0, 0, 1]);
  // Taking the announcement back to a draft takes the notices with it. Published again below, now
  // with the default type for the whole school, it tells everybody but its author, the parent who
  // had deleted the first notice included.
  await saved(direction, { p_id, p_publish: false });
  assert.deepEqual(await told(), [0, 0, 0, 0, 0]);
  await saved(direction, { p_id });
  assert.deepEqual(await told(), [0, 1, 1, 1, 1]);
});

test('an older announcement for one class keeps it when it is saved again', async () => {
  const { id: older } = await saved(teacher, { p_type: 'classe', p_class_ids: classes(3) });
  // Gives the row its older form, in which the only class stands in scope_class_id and
  // announcement_classes has no entry for it. The class also changes from 3 to 5, so the reads
  // below show that the column is what counts.
  await backend.db.exec(`
    delete from public.announcement_classes where announcement_id = '${older}';
    delete from public.notifications where entity_id = '${older}';
    update public.announcements set scope_class_id = '${id(3, 5)}' where id = '${older}'`);
  assert.deepEqual([await reads(parent, older), await reads(otherParent, older)], [false, true]);
  const feed = (client: typeof direction) =>
    client.rpc('announcements_for_me').select('id').eq('id', older).throwOnError();
  // The teacher's feed lacks it although the teacher wrote it, because the feed goes by class and
  // this one is 5.
  const inFeeds = [await feed(direction), await feed(teacher), await feed(otherParent)];
  assert.deepEqual(
    inFeeds.map(({ data }) => data.length),
    [1, 0, 1],
  );
  // The teacher may name class 5 here because the announcement already has it; for a new one the
  // same class is refused with CLASS_NOT_ALLOWED. Saving empties the old column, yet the readers
  // stay the same.
  const again = await saved(teacher, { p_id: older, p_type: 'classe', p_class_ids: classes(5) });
  assert.equal(again.scope_class_id, null);
  assert.deepEqual([await reads(parent, older), await reads(otherParent, older)], [false, true]);
});

test('each refusal that the editor words', async () => {
  const { id: theirs } = await saved(educator);
  // Each case departs from an accepted save in what its code names. classes(3, 5) fails for 5
  // alone, as the teacher may use 3, and classes(201) fails even for the direction.
  const cases: [code: string, client: typeof direction, more: object][] = [
    ['STAFF_ONLY', parent, {}],
    ['NOT_FOUND', teacher, { p_id: id(9, 9) }],
    ['NOT_ALLOWED', teacher, { p_id: theirs }],
    ['TITLE_BODY_REQUIRED', teacher, { p_title: ' ' }],
    ['CLASSES_REQUIRED', teacher, { p_type: 'classe' }],
    ['CLASS_NOT_ALLOWED', teacher, { p_type: 'classe', p_class_ids: classes(3, 5) }],
    ['CLASS_NOT_ALLOWED', direction, { p_type: 'classe', p_class_ids: classes(201) }],
  ];
  for (const [code, client, more] of cases) assert.equal(refusal(await save(client, more)), code);
  // The direction may correct what somebody else wrote, where the teacher got NOT_ALLOWED.
  await saved(direction, { p_id: theirs, p_title: 'Corrigé' });
});

test('who was invited may open the announcement after a change of class, but follows the new one', async () => {
  const invited = await saved(teacher, { p_type: 'classe', p_class_ids: classes(3) });
  // This one is published and then taken back, so the parent was invited to it for a while but
  // must not read it afterwards.
  const draft = await saved(teacher, { p_type: 'classe', p_class_ids: classes(3) });
  await saved(teacher, {
    p_id: draft.id,
    p_type: 'classe',
    p_class_ids: classes(3),
    p_publish: false,
  });
  const move = (from: number, to: number) =>
    direction
      .from('students')
      .update({ class_id: id(3, to) })
      .eq('id', id(7, 1))
      .eq('class_id', id(3, from))
      .throwOnError();
  // `reads` asks whether the announcement may be opened, this whether it is listed; the two part
  // once the child has changed class.
  const inFeed = async () =>
    (await parent.rpc('announcements_for_me').select('id').eq('id', invited.id).throwOnError()).data
      .length;
  assert.equal(await inFeed(), 1);
  await move(3, 4);
  assert.deepEqual(
    [await reads(parent, invited.id), await inFeed(), await reads(parent, draft.id)],
    [true, 0, false],
  );
  assert.equal(await reads(otherParent, invited.id), false);
  // As when the groups of a past year are deleted.
  await backend.db.query('delete from public.announcement_classes where announcement_id = $1', [
    invited.id,
  ]);
  assert.deepEqual([await reads(parent, invited.id), await inFeed()], [true, 0]);
  // Later tests count on the parent belonging to class 3 again.
  await move(4, 3);
});

test('readers reply where it is allowed', async () => {
  const reply = (client: typeof direction, number: number, announcement: string) =>
    client.from('announcement_replies').insert({
      announcement_id: announcement,
      school_id: school,
      parent_user_id: user(number),
      body: 'Merci',
    });
  const open = await saved(teacher, { p_type: 'classe', p_class_ids: classes(3) });
  const closed = await saved(teacher, { p_allow_comments: false });
  await reply(parent, 101, open.id).throwOnError();
  // 42501 is PostgreSQL's code for a lack of privilege: the parent may not write under another
  // person's id. otherParent, who cannot read the announcement, is told NOT_FOUND instead, as if
  // there were none.
  assert.equal((await reply(parent, 102, open.id)).error?.code, '42501');
  assert.equal(refusal(await reply(otherParent, 102, open.id)), 'NOT_FOUND');
  assert.equal((await reply(parent, 101, closed.id)).error?.code, '42501');

  const { data: shown } = await parent
    .from('announcements')
    .select(
      'replies:announcement_replies(count), targets:announcement_classes(class:classes(name))',
    )
    .eq('id', open.id)
    .single()
    .throwOnError();
  // The count of 1 also shows that the refused replies left no row behind.
  assert.deepEqual(shown, { replies: [{ count: 1 }], targets: [{ class: { name: 'PS A' } }] });
});

test('the author hears of replies, and those who wrote of what the school answers', async () => {
  const { id: announcement } = await saved(teacher);
  const people = [direction, educator, teacher, parent, otherParent];
  // The announcement's own notices are marked as read first, so that `told` returns only what the
  // replies bring.
  await Promise.all(
    people.map((client) => client.rpc('mark_announcements_seen', { p_ids: [announcement] })),
  );
  const reply = (client: typeof direction, number: number, body: string) =>
    client
      .from('announcement_replies')
      .insert({
        announcement_id: announcement,
        school_id: school,
        parent_user_id: user(number),
        body,
      })
      .throwOnError();
  const told = async (client: typeof direction) =>
    (
      await client
        .from('notifications')
        .select('details')
        .eq('entity_id', announcement)
        .eq('is_read', false)
        .throwOnError()
    ).data.map(({ details }) => details);
  await reply(parent, 101, 'À quelle heure ?');
  await reply(otherParent, 102, 'Merci');
  // Two replies leave the author one unread notice, which carries the later one. The parents do
  // not hear of each other's replies.
  assert.deepEqual(await told(teacher), [{ name: 'Leïla Amrani', text: 'Merci' }]);
  assert.deepEqual(await told(parent), []);
  await reply(direction, 1, 'À 9 h');
  // An answer from the direction bears the name of the school, not that of the person.
  const answer = [{ name: 'Crèche Les Petits Jasmins', text: 'À 9 h' }];
  assert.deepEqual([await told(parent), await told(otherParent)], [answer, answer]);
  assert.equal((await told(teacher)).length, 1);
  assert.deepEqual(await told(educator), []);

  // From now on it is for Rayan's class alone.
  await saved(direction, { p_id: announcement, p_type: 'classe', p_class_ids: classes(5) });
  assert.equal((await told(teacher)).length, 1, 'the author still has an answer to read');
  await reply(direction, 1, 'Rendez-vous devant la salle');
  // The parent is no longer a reader: the new answer does not reach it, and the earlier notice is
  // gone too.
  assert.deepEqual([await told(parent), await reads(parent, announcement)], [[], false]);
  assert.equal((await told(otherParent)).length, 1);
});

test('the author or the direction deletes, with everything that hangs on it', async () => {
  const { id: theirs } = await saved(teacher, { p_type: 'classe', p_class_ids: classes(3) });
  assert.equal(await notices(parent, theirs), 1);
  await parent.rpc('mark_announcements_seen', { p_ids: [theirs] }).throwOnError();
  assert.equal(await notices(parent, theirs), 0, 'seen in the popup is read on the bell');
  const remove = async (client: typeof direction) =>
    (await client.from('announcements').delete().eq('id', theirs).select('id').throwOnError()).data
      .length;
  // The order matters, because the teacher's call removes the row. Whoever lacks the right gets 0
  // deleted rows and no error.
  assert.deepEqual(
    [await remove(educator), await remove(parent), await remove(teacher)],
    [0, 0, 1],
  );
  assert.deepEqual(await audience(theirs, notices), [0, 0, 0, 0, 0]);
});

test('the popup brings what others published lately, the unseen and urgent first', async () => {
  // What the earlier tests published would otherwise turn up in the popup.
  await backend.db.exec('delete from public.announcements');
  const old = await saved(direction, { p_title: 'Ancienne' });
  await backend.db.exec(
    `update public.announcements set created_at = now() - interval '30 days' where id = '${old.id}'`,
  );
  const seen = await saved(direction, { p_title: 'Vue', p_type: 'urgence' });
  await saved(direction, { p_title: 'Urgente', p_type: 'urgence' });
  await saved(teacher, { p_title: 'Classe', p_type: 'classe', p_class_ids: classes(3) });
  await saved(direction, { p_title: 'Ailleurs', p_type: 'classe', p_class_ids: classes(5) });
  await saved(direction, { p_title: 'Brouillon', p_publish: false });
  await parent.rpc('mark_announcements_seen', { p_ids: [seen.id] }).throwOnError();
  // Marking the same one twice must not fail.
  await parent.rpc('mark_announcements_seen', { p_ids: [seen.id] }).throwOnError();

  // Without a limit, p_limit is undefined and drops out of the request, so the function's own
  // default applies.
  const popup = async (client: typeof direction, limit?: number) => {
    const { data } = await client.rpc('get_announcement_popup', { p_limit: limit }).throwOnError();
    return data as { snooze: string; items: Record<string, unknown>[] };
  };
  const titles = async (client: typeof direction, limit?: number) =>
    (await popup(client, limit)).items.map(({ title }) => title);
  // Unseen comes before urgent: 'Vue' is urgent but already seen and so stands last. The draft,
  // the one of 30 days ago and the one for class 5 are missing.
  assert.deepEqual(await titles(parent), ['Urgente', 'Classe', 'Vue']);
  // The limit cuts the sorted list, so one item means the most pressing one.
  assert.deepEqual(await titles(parent, 1), ['Urgente']);
  assert.deepEqual(await titles(otherParent), ['Urgente', 'Vue', 'Ailleurs']);
  assert.deepEqual(await titles(teacher), ['Urgente', 'Vue'], 'no other class than the own');
  // The direction wrote the others itself, and nobody's popup shows the own announcements.
  assert.deepEqual(await titles(direction), ['Classe']);

  // The second item is 'Classe'. Its id and creation time differ from run to run, so they are
  // checked apart and kept out of the exact comparison.
  const { created_at: created, id: ignored, ...item } = (await popup(parent)).items[1]!;
  assert.ok(ignored && Date.parse(created as string));
  assert.deepEqual(item, {
    title: 'Classe',
    body: 'Au parc vendredi',
    announcement_type: 'classe',
    class_names: ['PS A'],
    author_first_name: 'Salma',
    author_last_name: 'Berrada',
    author_role: 'Enseignant',
    seen: false,
    cover_photo_url: null,
    attachment_urls: null,
  });
});
