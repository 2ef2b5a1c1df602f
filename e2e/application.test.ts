/*
 * Follows an application between two browsers: the parent sends it, the direction asks for a
 * correction, the parent sends it again, and the direction accepts it and creates the invoice.
 * Each side waits for what the other has done, so the order of the steps is the order of the
 * procedure. Buttons that change something are pressed twice in quick succession, and the last
 * decision loses its answer, yet one child and one invoice must come out of it.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { smallPicture, startApp } from './support.ts';

const { backend, url, open } = await startApp();

test('a parent applies, corrects the file, and finds the first invoice of the new child', async (t) => {
  const parent = await open(t, { as: 'parent@ecole.test', path: '/inscription' });
  // A double click stands for an impatient finger: the second press must neither send the
  // application again nor disturb the page that follows. The last button of a name is the one in a
  // dialog, if one is open.
  const press = (name: string) =>
    parent.getByRole('button', { name, exact: true }).last().dblclick();
  const next = () => parent.getByRole('button', { name: 'Suivant' }).click();
  const buffer = await smallPicture(parent);
  const picture = { name: 'a.png', mimeType: 'image/png', buffer };
  const send = async (paper: string) => {
    const choosing = parent.waitForEvent('filechooser');
    // The paper counts as stored once a signed address for it has been answered. Both waits begin
    // before the press, so that neither event is missed.
    const storing = parent.waitForResponse(/\/object\/sign\/documents\//);
    await parent.getByRole('button', { name: `Ajouter ${paper}` }).click();
    await (await choosing).setFiles(picture);
    await storing;
  };

  await next();
  await parent.getByLabel('Prénom *').fill('Inaya');
  await parent.getByLabel('Nom *', { exact: true }).fill('El Idrissi');
  await next();
  await next();
  for (const paper of ['Carnet de santé', "Carte d'identité parent", 'Certificat de naissance']) {
    await send(paper);
  }
  await next();
  await parent.getByRole('button', { name: 'Crèche' }).click();
  await next();
  await press('Soumettre le dossier');
  await parent.waitForURL(`${url}/`);

  const direction = await open(t, { as: 'directrice@ecole.test', path: '/dossiers-moderation' });
  const decide = (name: string) =>
    direction.getByRole('button', { name, exact: true }).last().dblclick();
  const file = direction.getByRole('button', { name: /Inaya El Idrissi/ });
  await file.click();
  // The paper opens in a window of its own, which proves that the direction can reach what the
  // parent uploaded.
  const opening = direction.waitForEvent('popup');
  await direction.getByRole('link', { name: 'Certificat de naissance' }).click();
  await (await opening).close();
  await decide('Demander une correction');
  await direction.getByLabel('Message de la direction').fill('Le carnet est illisible');
  await decide('Confirmer');
  await file.getByText('Correction demandée').waitFor();

  await parent.goto(`${url}/notifications`);
  await parent.getByText('Inaya El Idrissi : Le carnet est illisible').click();
  // Three steps lead to the papers, as in the first round; what was filled in then is still there.
  for (let step = 0; step < 3; step++) await next();
  await send('Carnet de santé');
  await next();
  await next();
  await press('Soumettre le dossier');
  await parent.waitForURL(`${url}/`);

  await direction.goto(`${url}/dossiers-moderation`);
  await file.getByText('Dossier en cours').click();
  // The backend accepts the child, and its answer gets lost.
  await direction.route('**/rpc_validate_dossier_and_invoice', async (route) => {
    // fetch() lets the backend do its work, and abort() hides the result from the page. The page
    // must still find its way to the invoice.
    await route.fetch();
    await route.abort();
  });
  await decide('Valider le dossier');
  await decide('Valider et créer facture');
  await direction.waitForURL(/facturation-detail/);
  // An F, then anything without a space, and at least four digits at the end, such as F2027-0012.
  // The parent has to find the same number later.
  const number = await direction.getByText(/^F\S*\d{4,}$/).innerText();

  // What was asked for long ago still stands in the list.
  await parent.goto(`${url}/notifications`);
  // The old notification leads to the application as it stands now, not to a form to correct.
  await parent.getByText('Inaya El Idrissi : Le carnet est illisible').click();
  await parent.waitForURL(/inscription/);
  await parent.getByText('Dossier validé').last().waitFor();

  await parent.goto(`${url}/parent-factures`);
  await parent.getByText(number).first().waitFor();
  const client = await backend.signIn('parent@ecole.test');
  // Read with the parent's own account rather than the service's. The order by first name makes
  // the comparison stable, and a second Inaya from a repeated press would break it.
  const { data: children } = await client
    .from('students')
    .select('first_name, status')
    .order('first_name')
    .throwOnError();
  assert.deepEqual(children, [
    { first_name: 'Adam', status: 'actif' },
    { first_name: 'Inaya', status: 'paiement_requis' },
    { first_name: 'Lina', status: 'actif' },
  ]);
});
