/*
 * Drives the gallery in a browser from a teacher's new album to its deletion, and breaks chosen
 * requests on the way. After each stage the screen is compared with the database, where the rows
 * of the album and the files in storage must agree. The steps build on one another: each expected
 * count of photos follows from what the step before left behind. Two parents look in between, one
 * of whom must find the album and the other must not.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { smallPicture, startApp } from './support.ts';

const { backend, url, open } = await startApp();

/**
 * Both left joins keep an album that has no class or no photo yet. Files are counted by the
 * album's id in their path, so one left behind without a row in photos shows up as a difference
 * between the two counts. Without an album of that title the result is undefined, which the end of
 * the test relies on.
 */
async function stored(title: string) {
  const { rows } = await backend.db.query(
    `select a.category, c.name as class, a.cover_photo_url = min(p.url) as first_is_cover, count(p) as photos,
            (select count(*) from storage.objects where name like '%/albums/' || a.id || '/%') as files
     from public.albums a left join public.classes c on c.id = a.class_id left join public.photos p on p.album_id = a.id
     where a.title = $1 group by a.id, c.name`,
    [title],
  );
  return rows[0];
}

/**
 * Counts the whole storage, whatever the album, so that the end can be compared with the start.
 */
const files = async () =>
  (await backend.db.query<{ count: number }>('select count(*) from storage.objects')).rows[0]!
    .count;

/** The first child of a family, as its gallery is opened. */
async function galleryOf(email: string) {
  const client = await backend.signIn(email);
  const { data } = await client.from('students').select('id').order('id').limit(1).single();
  return `/parent-galerie?studentId=${data!.id}`;
}

test('a teacher fills an album for her class, whose parents look at it and nobody else', async (t) => {
  const title = 'La ferme';
  const filesBefore = await files();
  const page = await open(t, { as: 'enseignante@ecole.test', path: '/album-new' });
  const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
  await page.getByLabel('Titre').fill(title);
  await press('Classe');
  await page.getByRole('button', { name: 'PS A' }).waitFor();
  const picture = { name: 'a.png', mimeType: 'image/png', buffer: await smallPicture(page) };
  const choose = async (...files: (typeof picture)[]) => {
    // The wait has to begin before the press, otherwise the event could pass unnoticed.
    const choosing = page.waitForEvent('filechooser');
    await press('Choisir de la galerie');
    await (await choosing).setFiles(files);
  };
  await choose(picture, picture, picture, picture);
  const takeOut = page.getByRole('button', { name: 'Retirer la photo' });
  // nth counts from 0, so this is the fourth picture.
  await takeOut.nth(3).waitFor();
  /** The photo arrives, but its answer gets lost. */
  const loseAnswer = (to: number) => {
    let photos = 0;
    // Playwright asks the route added last first, and continue() ends the matter there. A later
    // call of loseAnswer therefore replaces the earlier one and starts its own count.
    return page.route('**/rest/v1/photos*', async (route) => {
      // The count goes up for POST requests only, because the method is checked first.
      if (route.request().method() !== 'POST' || (photos += 1) !== to) return route.continue();
      await route.fetch();
      await route.abort();
    });
  };

  // The network goes after the first photo: what is there is not sent again.
  let sent = 0;
  // Only the second upload fails. The route stays for the rest of the test and keeps counting.
  await page.route('**/storage/v1/object/gallery/**', (route) =>
    (sent += 1) === 2 ? route.abort() : route.continue(),
  );
  await press('Enregistrer');
  await page.getByRole('alert').waitFor();
  // The last one is taken out again although it has arrived.
  await loseAnswer(3);
  await press('Enregistrer');
  // Of the pictures still waiting in the form, one remains: the one whose answer was lost.
  await takeOut.nth(1).waitFor({ state: 'detached' });
  await takeOut.click();
  await press('Enregistrer');
  await page.getByText('Enregistré ✓').waitFor();
  // Two uploads in the first attempt and three in the second; the last save adds none.
  assert.equal(sent, 5);
  const album = { category: 'classe', class: 'PS A', first_is_cover: true, photos: 3, files: 3 };
  assert.deepEqual(await stored(title), album);

  const stranger = await open(t, {
    as: 'parent2@ecole.test',
    path: await galleryOf('parent2@ecole.test'),
  });
  // Another album has to be on the screen first, since count() does not wait and would also find 0
  // on a page that is still loading.
  await stranger.getByRole('button', { name: 'Nos ateliers, 6 photos' }).waitFor();
  assert.equal(await stranger.getByText(title).count(), 0);
  const parent = await open(t, {
    as: 'parent@ecole.test',
    path: await galleryOf('parent@ecole.test'),
  });
  await parent.getByRole('button', { name: `${title}, 3 photos` }).click();
  await parent.getByLabel('Photo 2').click();
  await parent.getByText('2 / 3').waitFor();
  assert.equal(await parent.getByRole('button', { name: 'Supprimer' }).count(), 0);

  // The cover goes, the next photo takes its place.
  await page.goto(`${url}/galerie`);
  await page.getByRole('button', { name: `${title}, 3 photos` }).click();
  await page.getByLabel('Photo 1').click();
  await page.getByText('1 / 3').waitFor();
  // The last button of that name is the one on top: first the one that asks, then the one in the
  // question.
  const remove = async () => {
    await page.getByRole('button', { name: 'Supprimer' }).last().click();
    await page.getByText(/^Supprimer .*\?$/).waitFor();
    await page.getByRole('button', { name: 'Supprimer' }).last().click();
  };
  // Without an answer the viewer closes: a second press would take the photo that may have moved up.
  const failing = '**/rpc/rpc_delete_album_photo';
  await page.route(failing, (route) => route.abort());
  await remove();
  await page.getByRole('button', { name: 'Partager' }).waitFor({ state: 'detached' });
  // The aborted call never reached the backend, so all three photos are still there and the same
  // deletion can now go through.
  await page.unroute(failing);
  await page.getByLabel('Photo 1').click();
  await remove();
  await page.getByLabel('Photo 3').waitFor({ state: 'detached' });
  assert.deepEqual(await stored(title), { ...album, photos: 2, files: 2 });

  // The answer to the first of two photos gets lost: none is stored twice.
  await loseAnswer(1);
  await choose(picture, picture, { ...picture, buffer: Buffer.from('no picture') });
  await page.getByText("1 photo n'a pas pu être lue.").waitFor();
  // The unreadable picture is left out, and the two good ones bring the album from 2 photos to 4.
  await press('Réessayer');
  await page.getByLabel('Photo 4').waitFor();
  await page.getByRole('button', { name: 'Réessayer' }).waitFor({ state: 'detached' });
  assert.deepEqual(await stored(title), { ...album, photos: 4, files: 4 });

  // Here the same presses take the album itself, together with its rows and its files.
  await remove();
  await page.waitForURL(`${url}/galerie`);
  assert.equal(await stored(title), undefined);
  assert.equal(await files(), filesBefore);
});
