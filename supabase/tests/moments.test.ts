/*
 * Takes a clip from reservation to disappearance against one demo backend, using both the HTTP
 * function `moments` and the database's RPCs. A creation answers with upload links, the files are
 * PUT there, and `finalize` then makes the Moment visible to the parents of its children. Each
 * test first empties `private.moments` through `forget`. Notifications, renamed children and
 * school settings carry over from test to test, so a changed setting has to be put back.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, refusal, school, startDemo, user } from './demo.ts';

const { backend, direction, educator, teacher, parent, otherParent } = await startDemo();

/** As the phone asks, and what it reads: the answer's body, or the code of its `error`. */
async function call(client: typeof direction | string, body: object) {
  // A string is sent as the token itself, so a test can call without a valid session; a client
  // supplies its session's access token.
  const token =
    typeof client === 'string'
      ? client
      : (await client.auth.getSession()).data.session!.access_token;
  const reply = await fetch(`${backend.url}/functions/v1/moments`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${token}`, apikey: backend.anonKey },
    body: JSON.stringify(body),
  });
  const answer = await reply.json();
  if (reply.ok) return answer;
  assert.equal(typeof answer.error, 'string');
  // Only the part before the first colon is the code: `TOO_BIG: 50 MB` would give `TOO_BIG`, and a
  // text without a colon comes back whole.
  return answer.error.split(':')[0];
}

/**
 * A valid request that the tests vary by spreading changes over it. Both sizes are 5 because `put`
 * uploads the five bytes of `bytes`.
 */
const clip = {
  action: 'create',
  studentIds: [child(1)],
  caption: ' La ronde ',
  durationMs: 12_000,
  width: 720,
  height: 1280,
  videoBytes: 5,
  thumbBytes: 5,
};
const put = async (url: string, type: string) =>
  (await fetch(url, { method: 'PUT', headers: { 'Content-Type': type }, body: 'bytes' })).status;
/**
 * Reserves, uploads both files, then finalizes, and returns the id. A refused reservation makes
 * `call` return a string, so reading `moment.thumb.url` throws and the test stops there.
 */
async function publish(client: typeof direction, more: object = {}): Promise<string> {
  const moment = await call(client, { ...clip, ...more });
  await put(moment.thumb.url, 'image/jpeg');
  await put(moment.video.url, 'video/mp4');
  assert.deepEqual(await call(client, { action: 'finalize', id: moment.id }), {});
  return moment.id;
}
/**
 * Without `before` the value is undefined, which JSON leaves out, so the RPC falls back on its own
 * default.
 */
const list = async (client: typeof direction, number: number, before?: string) =>
  (
    await client
      .rpc('rpc_moments_list', { p_student_id: child(number), p_before: before })
      .throwOnError()
  ).data;
const forget = () => backend.db.exec('delete from private.moments');

test('a Moment goes from the teacher to the child’s parents, and disappears again', async () => {
  await forget();
  const reserved = await call(teacher, clip);
  const finalize = { action: 'finalize', id: reserved.id };
  assert.equal(await put(reserved.thumb.url, 'image/jpeg'), 200);
  // The thumbnail alone is not enough. The failed attempt does not use up the reservation, as the
  // same `finalize` succeeds once the video is there.
  assert.equal(await call(teacher, finalize), 'UPLOAD_INCOMPLETE');
  assert.equal(await put(reserved.video.url, 'video/mp4'), 200);
  assert.equal(await put(reserved.video.url, 'video/mp4'), 200, 'a retry sends the file again');
  // Both files are stored by now, but parents see nothing until the Moment is finalized.
  assert.deepEqual(await list(parent, 1), []);
  assert.equal(await call(educator, finalize), 'ACCESS_DENIED');
  assert.deepEqual(await call(teacher, finalize), {});
  assert.deepEqual(await call(teacher, finalize), {}, 'a repeated call is no error');
  assert.equal(await put(reserved.video.url, 'video/mp4'), 400, 'what parents watch stays');

  const { data: notices } = await parent
    .from('notifications')
    .select('action_url')
    .eq('module', 'moments')
    .throwOnError();
  // Comparing the whole array also proves that the repeated `finalize` sent no second notice.
  assert.deepEqual(notices, [
    {
      action_url: `/(screens)/moments?studentId=${child(1)}&studentName=Lina%20El%20Idrissi&filtre=unseen&play=1`,
    },
  ]);

  // `id(9, 9)` stands for no Moment the parent can open. Such an id is left out of the answer and
  // does not make the call fail.
  const links = { action: 'urls', ids: [reserved.id, id(9, 9)], kind: 'both' };
  const { items } = await call(parent, links);
  assert.deepEqual(
    items.map((item: { id: string }) => item.id),
    [reserved.id],
  );
  assert.equal(await (await fetch(items[0].videoUrl)).text(), 'bytes');
  assert.equal((await call(parent, { ...links, kind: 'thumb' })).items[0].videoUrl, null);
  // Neither account may see this child. Both get empty results, not an error, just as for an id
  // that yields nothing.
  const strangers = [otherParent, await backend.signIn('directrice@autre.test')];
  for (const stranger of strangers) {
    assert.deepEqual(await list(stranger, 1), []);
    assert.deepEqual(await call(stranger, links), { items: [] });
  }

  const remove = { action: 'delete', id: reserved.id };
  assert.equal(await call(parent, remove), 'ACCESS_DENIED');
  assert.deepEqual(await call(teacher, remove), {});
  assert.equal(await call(teacher, remove), 'NOT_FOUND');
  assert.deepEqual(await list(parent, 1), []);
  // This link was handed out before the deletion, and it must stop serving the file too.
  assert.notEqual((await fetch(items[0].videoUrl)).status, 200);
});

test('every refusal carries the code that the phone words', async () => {
  await forget();
  // Each case changes one field of a valid clip, so the code can only come from that field. In the
  // second, one acceptable child does not rescue the list. The size limit is passed by a single
  // byte: 52,428,801.
  const cases: [code: string, more: object][] = [
    ['BAD_STUDENTS', { studentIds: [] }],
    ['BAD_STUDENTS', { studentIds: [child(1), child(40)] }],
    ['TOO_LONG', { durationMs: 31_001 }],
    ['BAD_VIDEO', { videoBytes: 0 }],
    ['TOO_BIG', { videoBytes: 50 * 1024 * 1024 + 1 }],
    ['BAD_THUMB', { thumbBytes: 0 }],
    ['CAPTION_TOO_LONG', { caption: 'x'.repeat(501) }],
  ];
  for (const [code, more] of cases) assert.equal(await call(teacher, { ...clip, ...more }), code);
  assert.equal(await call(parent, clip), 'ACCESS_DENIED');
  assert.equal(await call('', clip), 'UNAUTHENTICATED');
  assert.equal(await call('expired', clip), 'UNAUTHENTICATED');

  // The Moment is published before the limit drops to 1, so it already fills the day and the next
  // creation is refused.
  await publish(teacher);
  await backend.db.exec('update public.school_config set moments_daily_limit = 1');
  assert.equal(await call(teacher, clip), 'RATE_LIMIT');
  // The limit goes back up in the same statement, otherwise `RATE_LIMIT` could hide the refusal
  // under test.
  await backend.db.exec(
    'update public.school_config set moments_daily_limit = 50, moments_enabled = false',
  );
  assert.equal(await call(teacher, clip), 'MOMENTS_DISABLED');
  await backend.db.exec('update public.school_config set moments_enabled = true');

  // The educator signed in before being blocked, so this shows that an existing session stops
  // working at once, in the function and in the RPCs alike. The status is restored afterwards for
  // later tests.
  await direction.from('users').update({ status: 'bloque' }).eq('id', user(5)).throwOnError();
  assert.equal(await call(educator, clip), 'UNAUTHENTICATED');
  assert.equal(refusal(await educator.rpc('rpc_moment_settings')), 'UNAUTHENTICATED');
  await direction.from('users').update({ status: 'actif' }).eq('id', user(5)).throwOnError();
});

test('lists, counts and marks are each person’s own', async () => {
  await forget();
  const first = await publish(teacher, { studentIds: [child(1), child(17)] });
  const second = await publish(direction, { studentIds: [child(1), child(2)] });
  // Of the parent's children only one is a Lina, of the teacher's two. Her Adam is not the one of the second Moment.
  await backend.db.exec(
    `update public.students set first_name = 'Lina' where id = '${child(17)}';
     update public.students set first_name = 'Adam' where id = '${child(19)}'`,
  );
  // The teacher has two children called Lina (1 and 17) and two called Adam (2 and 19), so
  // surnames are needed to tell them apart.
  assert.deepEqual(
    (await list(teacher, 1)).map((moment) => moment.children_names),
    [
      ['Adam El Idrissi', 'Lina El Idrissi'],
      ['Lina El Idrissi', 'Lina Jettou'],
    ],
  );
  const seen = await list(parent, 1);
  // The newest comes first. The parent reads only her own children's names: child 17 is missing
  // from the first Moment, and the count is null so that it does not give the others away.
  assert.deepEqual(
    seen.map((moment) => [moment.id, moment.children_count, moment.children_names]),
    [
      [second, null, ['Adam', 'Lina']],
      [first, null, ['Lina']],
    ],
  );
  // `p_before` is exclusive: with the newest Moment's own time, only the older one is left.
  assert.deepEqual(
    (await list(parent, 1, seen[0]!.ready_at)).map((moment) => moment.id),
    [first],
  );
  const since = (client: typeof direction) =>
    client.rpc('rpc_moments_since', { p_since: seen[0]!.ready_at }).throwOnError();
  const { data: recent } = await since(teacher);
  // `p_since` is inclusive, as the Moment of exactly that time comes back. The teacher cannot
  // delete it because the direction published it.
  assert.deepEqual(
    recent.map((moment) => [moment.id, moment.children_count, moment.can_delete]),
    [[second, 2, false]],
  );

  await parent.rpc('rpc_moment_mark_viewed', { p_ids: [second] }).throwOnError();
  // Neither this parent nor the direction has a child in the Moment. Their marks raise no error,
  // but the viewers counted below are still one.
  await otherParent.rpc('rpc_moment_mark_viewed', { p_ids: [second] }).throwOnError();
  await direction.rpc('rpc_moment_mark_viewed', { p_ids: [second] }).throwOnError();
  const save = { p_ids: [first, second], p_saved: true };
  assert.equal((await parent.rpc('rpc_moment_set_saved', save).throwOnError()).data, 2);
  // Saving does not count as watching: the older Moment is saved and still unseen, which gives
  // `unseen: 1` of `total: 2` below.
  assert.deepEqual(
    (await list(parent, 1)).map((moment) => [moment.seen, moment.saved]),
    [
      [true, true],
      [false, true],
    ],
  );
  const { data: counts } = await parent
    .rpc('rpc_moments_counts_v2', { p_student_ids: [child(1)] })
    .throwOnError();
  assert.deepEqual(counts, [
    {
      student_id: child(1),
      unseen: 1,
      total: 2,
      latest_at: seen[0]!.ready_at,
      latest_unseen_at: seen[1]!.ready_at,
    },
  ]);
  const viewers = (client: typeof direction) => client.rpc('rpc_moment_viewers', { p_id: second });
  assert.deepEqual((await viewers(teacher).throwOnError()).data, {
    count: 1,
    names: ['Salma Bennani'],
  });
  assert.equal(refusal(await viewers(parent)), 'ACCESS_DENIED');
});

test('parents are warned once before a Moment disappears, with its files', async () => {
  await forget();
  const old = await publish(teacher);
  const fresh = await publish(teacher, { studentIds: [child(17)] });
  // Moves the expiry of `old` alone. A negative interval puts it in the past.
  const expires = (interval: string) =>
    backend.db.exec(
      `update private.moments set expires_at = now() + interval '${interval}' where id = '${old}'`,
    );
  const warn = () => backend.db.exec(`select private.warn_of_expiring_moments('${school}')`);
  const warnings = async () =>
    (
      await parent
        .from('notifications')
        .select('id')
        .like('action_url', '%filtre=soon')
        .throwOnError()
    ).data;
  await warn();
  assert.equal((await warnings()).length, 0);
  await expires('2 days');
  await warn();
  // Running the job again must leave the very same row, neither adding a warning nor replacing it.
  const [warning] = await warnings();
  await warn();
  assert.deepEqual(await warnings(), [warning]);

  await expires('-1 second');
  // An expired Moment leaves the list by its date, before `drop_old_moments` has run.
  assert.deepEqual(await list(parent, 1), []);
  // The platform's console leaves such files in a folder that it makes.
  const files = backend.service().storage.from('moments');
  const stray = `${school}/stray.jpg`;
  await files.upload(stray, new Blob(['x'], { type: 'image/jpeg' }));
  // The database only returns the paths; the files themselves are removed through the storage API
  // below.
  const { rows } = await backend.db.query<{ paths: string[] }>(
    'select private.drop_old_moments($1) as paths',
    [school],
  );
  const { paths } = rows[0]!;
  assert.ok(paths.includes(`${school}/${old}/video.mp4`));
  assert.ok(paths.includes(stray));
  assert.ok(!paths.some((path) => path.includes(fresh)));
  const removed = await files.remove(paths);
  // Storage answers with the objects it removed, so equal lengths mean that every returned path
  // was a real file.
  assert.equal(removed.data?.length, paths.length);
});
