/*
 * Drives storage from end to end through the Supabase client and plain `fetch`, against one
 * backend that all the tests here share. `parent` and `stranger` are two signed-in accounts
 * looking at the same `gallery` bucket, so each rule can be tried from the side that has rights
 * and the side that has none. The tests cover replacing and reading files, the limits of a bucket,
 * signed uploads and public addresses.
 */
import assert from 'node:assert/strict';
import { after, test } from 'node:test';

import { startBackend } from '../testing.ts';

const backend = await startBackend();
after(() => backend.close());

const school = '10000000-0000-4000-8000-000000000001';
const path = `${school}/photos/1_sieste.jpg`;
const jpeg = (text: string) => new Blob([text], { type: 'image/jpeg' });
const textAt = async (address: string) => (await fetch(address)).text();

const parent = (await backend.signIn('parent@ecole.test')).storage.from('gallery');
const stranger = (await backend.signIn('parent@autre.test')).storage.from('gallery');

test('a file is uploaded, replaced, signed and listed by its owner, and by nobody else', async () => {
  const first = await parent.upload(path, jpeg('first'));
  assert.equal(first.data?.path, path);
  // Without `upsert` this is a plain insert, which the taken name makes fail.
  assert.match((await parent.upload(path, jpeg('again'))).error!.message, /already exists/);
  // The client sends a Blob as a form but an ArrayBuffer as the bare body, so the two uploads go
  // through both branches of `received`.
  const bytes = new TextEncoder().encode('second').buffer;
  const replaced = await parent.upload(path, bytes, { contentType: 'image/jpeg', upsert: true });
  // The same id shows that the row was updated, not deleted and made anew.
  assert.equal(replaced.data?.id, first.data?.id);

  const { data } = await parent.createSignedUrl(path, 60);
  // Both ends of a range count: positions 1 to 3 of 'second' are 'eco'.
  const answer = await fetch(data!.signedUrl, { headers: { range: 'bytes=1-3' } });
  assert.equal(answer.headers.get('content-type'), 'image/jpeg');
  assert.equal(await answer.text(), 'eco');
  // The signature holds for one name, so the same token under another is refused.
  assert.equal((await fetch(data!.signedUrl.replace('sieste', 'autre'))).status, 400);
  assert.equal(await (await parent.download(path)).data?.text(), 'second');
  assert.deepEqual(
    (await parent.list(`${school}/photos`, { search: '1_sieste' })).data?.map(({ name }) => name),
    ['1_sieste.jpg'],
  );

  assert.equal((await stranger.createSignedUrl(path, 60)).error?.message, 'Object not found');
  const many = await stranger.createSignedUrls([path], 60);
  // A batch answers for each path: one that may not be read has a null address and does not fail
  // the rest.
  assert.equal(many.data?.[0]?.signedUrl, null);
  assert.ok((await stranger.download(path)).error);
  assert.deepEqual((await stranger.list(school)).data, []);
  const forced = await stranger.upload(path, jpeg('forced'), { upsert: true });
  assert.match(forced.error!.message, /row-level security/);
  // Removing what one may not see is no error, just an empty list.
  assert.deepEqual((await stranger.remove([path])).data, []);
  // The address signed earlier still gives the old text, so neither the forced upload nor the
  // removal touched the file.
  assert.equal(await textAt(data!.signedUrl), 'second');
});

test('a bucket keeps to its size and types, and to names that every phone can ask for', async () => {
  // Each case breaks one rule. The large file has 10,485,761 bytes, one more than 10 MiB, and
  // 'été.jpg' has letters outside ASCII.
  for (const [name, file, message] of [
    ['2.jpg', new Blob(['x'], { type: 'text/html' }), 'mime type text/html is not supported'],
    ['2.jpg', jpeg('x'.repeat(10 * 1048576 + 1)), /maximum allowed size/],
    ['été.jpg', jpeg('x'), /Invalid key/],
  ] as const) {
    const { error } = await parent.upload(`${school}/photos/${name}`, file);
    assert.match(error!.message, new RegExp(message));
  }
});

test('a signed upload writes its own file for someone without rights, and again', async () => {
  const place = `${school}/albums/1/2_fete.jpg`;
  assert.ok((await parent.createSignedUploadUrl(place)).error);
  // The parent was just refused such an address, so the service makes it. `upsert` is set here,
  // which lets one token write both 'one' and 'two'.
  const { data } = await backend
    .service()
    .storage.from('gallery')
    .createSignedUploadUrl(place, { upsert: true });
  for (const text of ['one', 'two']) {
    assert.equal((await parent.uploadToSignedUrl(place, data!.token, jpeg(text))).error, null);
  }
  // The token is bound to its place and opens no other path.
  assert.ok((await parent.uploadToSignedUrl(path, data!.token, jpeg('other'))).error);
  const teacher = (await backend.signIn('educatrice@ecole.test')).storage.from('gallery');
  assert.equal(await (await teacher.download(place)).data?.text(), 'two');
  assert.equal((await teacher.remove([place])).data?.length, 1);
  assert.ok((await teacher.download(place)).error);
});

test('a public bucket is read by address alone', async () => {
  const logos = (await backend.signIn('directrice@ecole.test')).storage.from('school-logos');
  await logos.upload(`${school}/logo_1.jpg`, jpeg('logo'));
  assert.equal(await textAt(logos.getPublicUrl(`${school}/logo_1.jpg`).data.publicUrl), 'logo');
  // `gallery` is not public, and the answer does not reveal that it exists.
  const hidden = parent.getPublicUrl(path).data.publicUrl;
  assert.match(await textAt(hidden), /Bucket not found/);
});
