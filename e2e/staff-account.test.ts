/*
 * Follows one new staff member through the built app, from the form that creates her to the
 * closing of her account. The test drives two pages: the office, signed in as the direction, and a
 * phone that starts signed out. The temporary password read from the office page is what lets the
 * phone sign in, so the steps depend on their order. What needs no screen goes straight to the
 * backend through the direction's client.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import { startApp } from './support.ts';

const { backend, url, open } = await startApp();
const direction = await backend.signIn('directrice@ecole.test');

test('a new teacher gets an account and a group, and works the next morning', async (t) => {
  // Their popup would greet her first.
  await direction.from('announcements').delete().not('id', 'is', null).throwOnError();
  const office = await open(t, { as: 'directrice@ecole.test' });
  // Takes the last match, since one label can stand on several buttons: "Ajouter un membre" first
  // opens the form and then sends it.
  const press = (name: string) => office.getByRole('button', { name, exact: true }).last().click();
  await press('Personnel');
  await press('Ajouter un membre');
  await office.getByLabel('Prénom *').fill('Rim');
  await office.getByLabel('Nom *', { exact: true }).fill('Alami');
  await office.getByLabel('Email *').fill('Rim.Alami@ecole.test');
  await press('Ajouter un membre');
  await office.getByText('Membre ajouté ✓').waitFor();
  const shown = office.getByRole('button', { name: 'Mot de passe temporaire' });
  // The button's text holds its label on the first line and the password on the second.
  const password = (await shown.innerText()).split('\n')[1]!;
  await press('OK');

  await office.getByText('Rim Alami').waitFor();
  await press('Groupes');
  await office.getByRole('button', { name: 'PS B' }).click();
  await press('Ajouter un éducateur');
  await office.getByRole('checkbox', { name: 'Rim Alami' }).click();
  await office.getByText('Éducateur ajouté ✓').waitFor();

  const phone = await open(t);
  // The form was given capitals; signing in with small letters works only if both come to the same
  // address.
  await phone.getByLabel('Email').fill('rim.alami@ecole.test');
  await phone.getByPlaceholder('Mot de passe').fill(password);
  await phone.getByRole('button', { name: 'Se connecter' }).click();
  await phone.getByPlaceholder('Nouveau mot de passe').fill('Nouveau2027');
  await phone.getByPlaceholder('Confirmer le mot de passe').fill('Nouveau2027');
  await phone.getByRole('button', { name: 'Confirmer' }).click();
  await phone.getByRole('button', { name: 'Pointer mon arrivée' }).click();
  await phone.getByRole('button', { name: 'Confirmer' }).last().click();
  await phone.getByRole('button', { name: 'Pointer mon départ' }).waitFor();
  await phone.getByRole('tab', { name: 'Présences' }).click();
  await phone.getByText('Changer').click();
  await phone.getByRole('button', { name: 'PS (1)' }).waitFor();
  // count() does not wait, so the line above must first see the groups drawn; before that, zero
  // would prove nothing.
  assert.equal(await phone.getByRole('button', { name: /^(Crèche|MS|GS) \(/ }).count(), 0);

  await office.goto(`${url}/staff-pointage`);
  await office.getByLabel('Rechercher un membre').fill('alami');
  await office
    .getByRole('button')
    .filter({ hasText: /Mme Rim Alami.*\d\d:\d\d/ })
    .waitFor();

  // Her account closes: the group no longer counts on her, and she can be taken out of it.
  await direction
    .from('users')
    .update({ status: 'inactif' })
    .eq('email', 'rim.alami@ecole.test')
    .throwOnError();
  await office.goto(`${url}/personnel-affectations`);
  const group = office.getByRole('button', { name: 'PS B' });
  assert.doesNotMatch(await group.innerText(), /Rim Alami/);
  await group.click();
  await office.getByText('Rim Alami').waitFor();
});
