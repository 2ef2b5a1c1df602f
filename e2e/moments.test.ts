/*
 * Sends two videos from a teacher's browser, closes the page while the first is under way, and
 * opens the app again in the same browser context. What was still to be sent has to survive that
 * and arrive without another press. Then a parent of another family must see nothing, a parent of
 * a chosen child watches the videos, and the teacher finds that parent among those who have seen
 * them.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { startApp } from './support.ts';

const app = await startApp();

/**
 * The path is relative, so the tests have to run from the root of the project.
 */
const video = (number: number) =>
  `supabase/seeds/files/moments/10000000-0000-4000-8000-000000000001/00000000-0000-4000-8000-00000000000${number}/video.mp4`;

test('a teacher’s videos reach the children’s parents, also when the app is closed meanwhile', async (t) => {
  // Moments already there would mix with the new ones in the parent's view and in the journal.
  await app.backend.db.exec('delete from private.moments');
  const teacher = await app.open(t, { as: 'enseignante@ecole.test', path: '/moment-new' });
  const chooser = teacher.waitForEvent('filechooser');
  await teacher.getByRole('button', { name: 'Choisir dans la galerie' }).click();
  await (await chooser).setFiles([video(1), video(3)]);
  await teacher.getByRole('checkbox', { name: 'Lina El Idrissi' }).click();
  await teacher.getByRole('checkbox', { name: 'Kenza Squalli' }).click();
  await teacher.getByRole('textbox', { name: 'Légende' }).fill('La ronde du matin');

  // The first video is on its way when the app is closed.
  const sending = new Promise<void>((began) =>
    teacher.route('**/video.mp4?*', () => began(), { times: 1 }),
  );
  await teacher.getByRole('button', { name: 'Partager 2 Moments · 2 enfants' }).click();
  // The route answers nothing, so the upload hangs and the page is certain to close in the middle
  // of it.
  await sending;
  // The context keeps the browser's storage when its page closes. It has to be taken from the page
  // beforehand and plays the phone that stays switched on.
  const phone = teacher.context();
  await teacher.close();
  const again = await phone.newPage();
  await again.goto(app.url);
  await again.getByText('2 Moments partagés').waitFor();

  const stranger = await app.open(t, { as: 'parent2@ecole.test' });
  // The home must have loaded first, because count() does not wait.
  await stranger.getByRole('heading', { name: /Aujourd'hui/ }).waitFor();
  assert.equal(await stranger.getByRole('button', { name: /^Moments de/ }).count(), 0);

  const parent = await app.open(t, { as: 'parent@ecole.test' });
  // An announcement and a contract come first.
  for (const name of ['Fermer', 'Plus tard'])
    await parent.getByRole('button', { name, exact: true }).last().click();
  await parent.getByRole('button', { name: 'Moments de Lina' }).first().click();
  await parent.getByText('La ronde du matin').waitFor();
  // The end comes after the last video, so both have been played by then.
  await parent.getByText('Vous avez tout vu').waitFor();
  await parent.getByRole('button', { name: 'Fermer', exact: true }).last().click();

  await again.getByRole('tab', { name: 'Journal' }).click();
  await again
    .getByRole('button', { name: /Moment · Kenza, Lina/ })
    .first()
    .click();
  // The list of viewers is filled by what the parent did just before.
  await again.getByRole('button', { name: 'Vu par' }).click();
  await again.getByText('Salma Bennani').waitFor();
});
