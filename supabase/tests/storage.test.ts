/*
 * Checks who may upload, replace, open and remove stored files, by acting as differently signed-in
 * clients against one demo backend. Two boolean helpers attempt the operation, and the tests
 * compare their results with the rows that name a file: users, students, albums, journal records,
 * payments and messages. A typical test sends a file, changes such a row, then tries again to see
 * access open or close. The backend and its clients are shared, so files and row changes outlive
 * the test that made them; the educator, for instance, is made inactive near the end.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { child, id, school, startDemo, user } from './demo.ts';

const { backend, direction, office, educator, teacher, parent, otherParent } = await startDemo();

/**
 * Sends a one-byte file and reports whether it was accepted. With `upsert` on, the same call
 * covers a first upload and a replacement, so what it proves depends on whether the path already
 * holds a file. Any error becomes false, whatever its cause.
 */
const upload = async (
  client: typeof direction,
  bucket: string,
  path: string,
  contentType = 'image/jpeg',
) => {
  const { error } = await client.storage
    .from(bucket)
    .upload(path, Buffer.from('x'), { contentType, upsert: true });
  return !error;
};
/**
 * Asks for a 60-second signed address and reports whether one was granted. An absent file gives an
 * error just as a refusal does, so a false result means something only when another client can
 * open the same path.
 */
const canOpen = async (client: typeof direction, path: string, bucket = 'gallery') =>
  !(await client.storage.from(bucket).createSignedUrl(path, 60)).error;

test('parents open the pictures of their own children, of their albums and of the staff', async () => {
  const photo = (name: string) => `${school}/photos/${name}.jpg`;
  const albumPhoto = (album: number, name: string) =>
    `${school}/albums/${id(8, album)}/${name}.jpg`;
  // Each row gives the path, then the expected answer for `parent` and for `otherParent`. The
  // teacher has no column because it must open all five. Album 1 opens to both parents, album 2 to
  // the first alone.
  const cases: [path: string, parent: boolean, otherParent: boolean][] = [
    [photo('portrait_g01'), true, false],
    [photo('portrait_b01'), false, true],
    [photo('portrait_g07'), false, false],
    [albumPhoto(1, 'anniversaire'), true, true],
    [albumPhoto(2, 'toboggan'), true, false],
  ];
  for (const [path, first, second] of cases) {
    assert.deepEqual(
      [await canOpen(parent, path), await canOpen(otherParent, path), await canOpen(teacher, path)],
      [first, second, true],
      path,
    );
  }
  // Being signed in is not enough: this account is refused a portrait that the teacher has just
  // opened.
  assert.equal(
    await canOpen(await backend.signIn('directrice@autre.test'), photo('portrait_g01')),
    false,
  );

  const avatar = photo('1_avatar_user_x');
  // The upload alone does not open the file to parents. The same path is tried before and after a
  // `users` row names it, so the change from false to true comes from that row.
  assert.ok(await upload(teacher, 'gallery', avatar));
  assert.equal(await canOpen(parent, avatar), false);
  await teacher.from('users').update({ avatar_url: avatar }).eq('id', user(4)).throwOnError();
  assert.equal(await canOpen(parent, avatar), true);
});

test('a journal photo kept from parents stays closed to them', async () => {
  const path = `${school}/photos/1_photo_x_1.jpg`;
  assert.ok(await upload(teacher, 'gallery', path));
  // Both calls insert a record for the same photo and child, differing only in `is_staff_only`.
  const publish = (isStaffOnly: boolean) =>
    teacher
      .from('pe_daily_records')
      .insert({
        school_id: school,
        student_id: child(1),
        recorded_by: user(4),
        record_type: 'photo',
        date: '2026-12-01',
        photo_url: path,
        is_staff_only: isStaffOnly,
      })
      .throwOnError();
  // The staff-only record has to come first, since an open one would already show the photo. The
  // first record is still there after the second call, so one open record is enough for the
  // child's own parent, while the other parent stays out.
  await publish(true);
  assert.equal(await canOpen(parent, path), false);
  await publish(false);
  assert.deepEqual([await canOpen(parent, path), await canOpen(otherParent, path)], [true, false]);
});

test('a teacher of one group reaches every portrait, but no photo of another group', async () => {
  // Rayan is in class 5.
  const own = { school_id: school, uploaded_by: user(5) };
  // The album id is chosen here rather than by the database, because the file path contains it and
  // the file is sent before the album row exists.
  const album = id(8, 90);
  const shown = ['photos/1_photo_y_1.jpg', `albums/${album}/1_y.jpg`].map(
    (name) => `${school}/${name}`,
  );
  const [entry, picture] = shown as [string, string];
  for (const path of shown) assert.ok(await upload(educator, 'gallery', path));
  // Builds a journal record that always names `entry`. The educator publishes it for child 3, and
  // the teacher later tries the same with author 4 and child 1.
  const publication = (author: number, student: number) => ({
    school_id: school,
    student_id: child(student),
    recorded_by: user(author),
    record_type: 'photo',
    date: '2026-12-01',
    photo_urls: [entry],
  });
  const { data: published } = await educator
    .from('pe_daily_records')
    .insert(publication(5, 3))
    .select('id')
    .single()
    .throwOnError();
  await educator
    .from('albums')
    .insert({
      id: album,
      school_id: school,
      created_by: user(5),
      title: 'Sortie',
      category: 'classe',
      class_id: id(3, 5),
    })
    .throwOnError();
  await educator
    .from('photos')
    .insert({ ...own, album_id: album, url: picture })
    .throwOnError();

  for (const path of shown) {
    for (const client of [direction, office, otherParent]) assert.ok(await canOpen(client, path));
    // The result of the removal is ignored on purpose. The educator opening the path right
    // afterwards shows that the file survived, so the teacher's false is a refusal and not a
    // missing file.
    await teacher.storage.from('gallery').remove([path]);
    assert.deepEqual([await canOpen(teacher, path), await canOpen(educator, path)], [false, true]);
  }
  // Nor by a row of the own that names it.
  const borrowed = [
    teacher.from('pe_daily_records').insert(publication(4, 1)),
    teacher.from('photos').insert({ ...own, uploaded_by: user(4), album_id: id(8, 1), url: entry }),
    teacher.from('students').update({ photo_url: entry }).eq('id', child(1)),
  ];
  // 42501 is PostgreSQL's code for insufficient privilege, which row-level security also raises.
  // Without these refusals, a teacher could gain access to a photo by naming it in a row it is
  // allowed to write.
  for (const { error } of await Promise.all(borrowed)) assert.equal(error?.code, '42501');

  // Deleting the record removes the one row that named `entry`. The teacher can open it from then
  // on, so the earlier refusal depended on that row and not on the path or the uploader.
  await educator.rpc('rpc_delete_journal_record', { p_id: published.id }).throwOnError();
  assert.equal(await canOpen(teacher, entry), true, 'no row shows it any more');
});

test('the receipt of a payment stays as it was declared, and opens to the direction and its sender', async () => {
  const { data: bill } = await direction
    .rpc('rpc_create_invoice', {
      p_school_id: school,
      p_school_year_id: id(2, 1),
      p_family_id: id(6, 1),
      p_total_mad: 100,
      p_lines: [],
      p_due_date: '2026-12-01',
    })
    .throwOnError();
  const receipts = parent.storage.from('payment-receipts');
  const path = `payment-receipts/${school}/${bill.id}_1.jpg`;
  assert.ok(await upload(parent, 'payment-receipts', path));
  // Replacing the receipt is still allowed here because no payment has been declared with it yet.
  assert.ok(await upload(parent, 'payment-receipts', path), 'sent again');
  // This address is used twice: it is handed over in the declaration, then fetched below to
  // compare it with what the payment stored.
  const { data: address } = await receipts.createSignedUrl(path, 60);
  // The payment id is fixed, so calling this twice imitates a client repeating its request. Both
  // calls must succeed.
  const declare = () =>
    parent.rpc('rpc_declare_payment', {
      p_id: id(9, 1),
      p_invoice_id: bill.id,
      p_family_id: id(6, 1),
      p_school_id: school,
      p_amount_mad: 100,
      p_method: 'virement',
      p_declared_by: user(101),
      p_payment_date: '2026-12-01',
      p_receipt_url: address!.signedUrl,
    });
  await declare().throwOnError();
  await declare().throwOnError();
  // Once declared, the receipt can no longer be replaced, even by its sender. A new name ending in
  // `_2.jpg` is still accepted, so it is the file that is locked and not the folder.
  assert.equal(await upload(parent, 'payment-receipts', path), false);
  assert.equal(await upload(parent, 'payment-receipts', path.replace('_1.', '_2.')), true);

  // All staff read the payment, the direction alone its receipt.
  const { data: payment } = await teacher
    .from('payments')
    .select('receipt_url')
    .eq('id', id(9, 1))
    .single()
    .throwOnError();
  // The parent's own address is fetched first to show that it still works within its 60 seconds.
  // The value the teacher reads from the payment must not open the file, so the stored
  // `receipt_url` cannot be that working address.
  assert.equal((await fetch(address!.signedUrl)).ok, true);
  assert.equal((await fetch(payment.receipt_url!)).ok, false);
  assert.deepEqual(
    await Promise.all(
      [direction, parent, teacher, office].map((client) =>
        canOpen(client, path, 'payment-receipts'),
      ),
    ),
    [true, true, false, false],
  );
});

test('a photo sent in a message is closed to everybody else, the staff too', async () => {
  const path = `${school}/photos/1_chat_2.jpg`;
  assert.ok(await upload(parent, 'gallery', path));
  // No row names this file, so its uploader can open it while even the direction is refused.
  assert.deepEqual([await canOpen(parent, path), await canOpen(direction, path)], [true, false]);
});

test('each bucket takes files from those who have a use for it, in their own folders', async () => {
  const pdf = 'application/pdf';
  // Each row gives the client, bucket, path, content type and whether the upload must succeed.
  // Neighbouring rows often change one thing: the parent may write to `photos` in its own school
  // but not under `id(1, 2)`, and the teacher may write to an album folder where the parent may
  // not.
  const cases: [
    client: typeof direction,
    bucket: string,
    path: string,
    type: string,
    ok: boolean,
  ][] = [
    [parent, 'gallery', `${school}/photos/1_a.jpg`, 'image/jpeg', true],
    [parent, 'gallery', `${id(1, 2)}/photos/1_a.jpg`, 'image/jpeg', false],
    [parent, 'gallery', `${school}/albums/${id(8, 1)}/1_a.jpg`, 'image/jpeg', false],
    [teacher, 'gallery', `${school}/albums/${id(8, 1)}/1_a.jpg`, 'image/jpeg', true],
    [parent, 'announcements', `${school}/1_a.jpg`, 'image/jpeg', false],
    [teacher, 'announcements', `${school}/1_a.jpg`, 'image/jpeg', true],
    [parent, 'documents', `${school}/enrollment/k/1_a.pdf`, pdf, true],
    [parent, 'contracts', `${school}/${child(1)}/contrat_PS_1.pdf`, pdf, true],
    [parent, 'contracts', `${school}/${child(1)}/contrat_signe_papier_1.pdf`, pdf, false],
    [otherParent, 'contracts', `${school}/${child(1)}/contrat_PS_2.pdf`, pdf, false],
    [parent, 'pickup-photos', `${school}/pickup/a.jpg`, 'image/jpeg', true],
    [teacher, 'school-logos', `${school}/logo_1.png`, 'image/png', false],
    [direction, 'school-logos', `${school}/logo_1.png`, 'image/png', true],
    [teacher, 'cantine-menus', `${school}/2026-12-07_1.jpg`, 'image/jpeg', false],
    [direction, 'moments', `${school}/x/thumb.jpg`, 'image/jpeg', false],
  ];
  // The uploads run one after another and leave their files behind. The checks after the loop rely
  // on `1_a.jpg` and `1_a.pdf` having been sent by `parent`.
  for (const [client, bucket, path, type, ok] of cases) {
    assert.equal(await upload(client, bucket, path, type), ok, `${bucket}/${path}`);
  }
  // What was sent is sent again after a lost answer, but nobody replaces another's file.
  assert.equal(await upload(parent, 'gallery', `${school}/photos/1_a.jpg`), true);
  assert.equal(await upload(otherParent, 'gallery', `${school}/photos/1_a.jpg`), false);

  const paper = `${school}/enrollment/k/1_a.pdf`;
  assert.deepEqual(
    [
      await canOpen(parent, paper, 'documents'),
      await canOpen(direction, paper, 'documents'),
      await canOpen(teacher, paper, 'documents'),
    ],
    [true, true, false],
  );
});

test('staff remove gallery files that nothing shows any more, parents none', async () => {
  const portrait = `${school}/photos/portrait_b07.jpg`;
  // Tries a removal as the given client, then looks for the file as the direction. The removal's
  // own answer is not read, so a refusal shows up only as the file still being there.
  const isThereAfter = async (client: typeof direction) => {
    await client.storage.from('gallery').remove([portrait]);
    return canOpen(direction, portrait);
  };
  assert.equal(await isThereAfter(teacher), true, 'a child has it');
  await direction.from('students').update({ photo_url: null }).eq('id', child(17)).throwOnError();
  // The parent has to try first. Once the teacher has removed the file, a parent's attempt would
  // prove nothing.
  assert.deepEqual([await isThereAfter(parent), await isThereAfter(teacher)], [true, false]);
});

test('a photo stays as it was sent once a message shows it', async () => {
  const path = `${school}/photos/1_chat_3.jpg`;
  assert.ok(await upload(parent, 'gallery', path));
  assert.ok(await upload(parent, 'gallery', path), 'sent again');
  await parent
    .from('private_messages')
    .insert({
      school_id: school,
      sender_id: user(101),
      recipient_id: user(4),
      attachment_urls: [path],
    })
    .throwOnError();
  // The same client sent this path twice a moment ago, so the refusal comes from the message that
  // now names it.
  assert.equal(await upload(parent, 'gallery', path), false);
  await teacher.storage.from('gallery').remove([path]);
  assert.equal(await upload(teacher, 'gallery', path), false);
});

test('whoever is shut out replaces no file at an upload address of before', async () => {
  const path = `${school}/photos/1_shared.jpg`;
  const photos = educator.storage.from('gallery');
  assert.ok(await upload(educator, 'gallery', path));
  // The upload token is issued while the educator is still active, and is used again after the
  // account changes.
  const { data: address } = await photos.createSignedUploadUrl(path, { upsert: true });
  const replace = async () => {
    const contentType = 'image/jpeg';
    return !(
      await photos.uploadToSignedUrl(path, address!.token, Buffer.from('y'), { contentType })
    ).error;
  };
  // This first use shows that the token works for replacing, so the refusal after the status
  // change is not caused by a bad token.
  assert.equal(await replace(), true);
  await direction.from('users').update({ status: 'inactif' }).eq('id', user(5)).throwOnError();
  assert.equal(await replace(), false);
});

test('nobody finishes an upload over a file that somebody else has sent meanwhile', async () => {
  const path = `${school}/photos/1_early.jpg`;
  const photos = parent.storage.from('gallery');
  // The token is obtained while the path is still empty. The other parent then fills it, so
  // finishing the upload would overwrite somebody else's file.
  const { data: address } = await photos.createSignedUploadUrl(path, { upsert: true });
  assert.ok(await upload(otherParent, 'gallery', path));
  const contentType = 'image/jpeg';
  const late = await photos.uploadToSignedUrl(path, address!.token, Buffer.from('y'), {
    contentType,
  });
  assert.match(late.error!.message, /^ACCESS_DENIED/);
  // The late attempt must not change who may replace the file: its first sender still can.
  assert.ok(await upload(otherParent, 'gallery', path), 'sent again');
});
