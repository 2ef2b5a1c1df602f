/*
 * Checks that an upload and its row stay in step on the real backend, both when the answer gets
 * lost and when the album is gone.
 */
import { newId } from '@/device/newId';
import { getSchoolId, getUserId, signIn, signOut } from '@/session/useAuth';

import { createAlbum, deleteAlbum, fetchPhotos, uploadPhotoToAlbum } from './albums';
import { supabase } from './client';

test('a refused photo leaves no file, one that stands keeps its own', async () => {
  await signIn('educatrice@ecole.test', 'Ecole2027');
  const [album, school, me] = [newId(), getSchoolId(), getUserId()];
  const made = { id: album, school_id: school, created_by: me, title: 'Mer', category: 'officiel' };
  await createAlbum(made);
  const add = () => uploadPhotoToAlbum(album, school, me, btoa('x'), 'a.jpg');
  const files = async () =>
    (await supabase.storage.from('gallery').list(`${school}/albums/${album}`)).data?.length;

  // Something on the way answers with an error what the backend has stored.
  const { fetch } = globalThis;
  // Lets the request through and replaces only the answer to the photo's insert, so the row exists
  // although the client sees a 502.
  globalThis.fetch = async (address, options) => {
    const reply = await fetch(address, options);
    const stores = options?.method === 'POST' && String(address).includes('/photos');
    return stores ? new Response('Bad gateway', { status: 502 }) : reply;
  };
  const stored = await add();
  globalThis.fetch = fetch;
  // The upload found its row again by id and therefore kept the file.
  expect((await fetchPhotos(album)).data).toEqual([stored.data]);
  expect(await files()).toBe(1);

  await deleteAlbum(album);
  // Here the row is refused, so the file just stored has to be removed again.
  expect((await add()).error).toBe('ALBUM_NOT_FOUND');
  expect(await files()).toBe(0);
  await signOut();
});
