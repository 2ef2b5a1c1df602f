/*
 * Tests what surrounds the screens: the first start, the login, the tabs of each role, lost
 * networks, passwords, maintenance and updates. The tests share one backend and run one after
 * another, so settings for the whole app are put back when a test ends, while changed passwords
 * stay. Each test opens a browser page of its own. Where something must be absent, the test first
 * waits for a sign that the app has finished deciding.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import type { Page } from 'playwright-core';

import { startApp } from './support.ts';

const { backend, url, open } = await startApp();

async function fillIn(page: Page, email: string, password: string) {
  await page.getByLabel('Email').fill(email);
  await page.getByPlaceholder('Mot de passe').fill(password);
  await page.getByRole('button', { name: 'Se connecter' }).click();
}

async function signOut(page: Page) {
  await page.getByRole('button', { name: 'Déconnexion' }).click();
  await page.getByRole('button', { name: 'Confirmer' }).click();
}

/**
 * An icon or a number may stand above the name of a tab, so only the last line counts:
 * "3\nAnnonces" gives "Annonces".
 */
async function tabsOf(page: Page) {
  const texts = await page.getByRole('tab').allInnerTexts();
  return texts.map((text) => text.split('\n').at(-1));
}

const STAFF_TABS = ['Accueil', 'Présences', 'Journal', 'Annonces', 'Profil'];

test('a first start leads through the slides and the login to the home', async (t) => {
  const page = await open(t, { storage: { onboarding_done: '' } });
  for (const slide of ['Connectez parents', 'Simple comme bonjour']) {
    await page.getByRole('button', { name: 'Suivant' }).click();
    await page.getByText(slide).click();
  }
  await page.getByRole('button', { name: 'Commencer' }).click();

  await fillIn(page, 'directrice@ecole.test', 'Wrong2027');
  await page.getByText('Email ou mot de passe incorrect').waitFor();
  await fillIn(page, 'directrice@ecole.test', 'Ecole2027');
  await page.getByRole('tab', { name: 'Accueil' }).waitFor();
  // The session has to outlast a reload.
  await page.reload();
  await page.getByRole('tab', { name: 'Accueil' }).waitFor();

  await page.getByRole('tab', { name: 'Profil' }).click();
  await signOut(page);
  await page.waitForURL('**/login');
  // After signing out, the start page must lead to the login as well, so no session was left
  // behind.
  await page.goto(url);
  await page.waitForURL('**/login');
});

test('each role has its tabs and is turned back from what it may not open', async (t) => {
  // For each role: its tabs in their order, a path it may not open, and one it may. The second
  // path shows that the refusal is not a general one.
  for (const [as, tabs, closed, allowed] of [
    ['directrice', STAFF_TABS, 'parent-a-apporter', 'facturation'],
    ['secretaire', STAFF_TABS, 'facturation', 'journal-form'],
    ['enseignante', STAFF_TABS, 'staff-pointage', 'moment-new'],
    ['parent', ['Accueil', 'Annonces', 'Messagerie', 'Enfants'], 'sieste', 'parent-a-apporter'],
  ] as const) {
    const page = await open(t, { as: `${as}@ecole.test`, path: `/${closed}` });
    // url() tells the address at that moment, so the home has to be there before it is compared.
    await page.getByRole('tab', { name: 'Accueil' }).waitFor();
    assert.equal(page.url(), `${url}/`);
    assert.deepEqual(await tabsOf(page), tabs);

    await page.goto(`${url}/${allowed}`);
    await page.getByRole('button', { name: 'Retour' }).waitFor();
    assert.equal(page.url(), `${url}/${allowed}`);
  }
});

test('without a network a signed-in person finds the app, and a login says why it fails', async (t) => {
  const page = await open(t, { as: 'enseignante@ecole.test' });
  await page.getByRole('tab', { name: 'Accueil' }).waitFor();
  // The start without a network depends on this stored profile. If the network went earlier, the
  // reload would have nothing to show.
  await page.waitForFunction(() => localStorage.getItem('cached_profile'));
  // Only requests to the backend fail; the app's own files still load.
  await page.route(`${backend.url}/**`, (route) => route.abort());
  await page.reload();
  await page.getByRole('tab', { name: 'Accueil' }).waitFor();
  await page.getByRole('tab', { name: 'Profil' }).click();
  await signOut(page);
  await fillIn(page, 'enseignante@ecole.test', 'Ecole2027');
  await page.getByText('Hors connexion').waitFor();
});

test('the link of a recovery mail leads to a new password and back to the login', async (t) => {
  const page = await open(t);
  await page.getByLabel('Email').fill('educatrice@ecole.test');
  await page.getByText('Mot de passe oublié ?').click();
  await page.getByText('un lien de réinitialisation vient de vous être envoyé').waitFor();
  // The message on the screen comes first, so the mail has been sent by now and is the latest. Its
  // text is the bare link.
  const { text: link } = backend.mails.at(-1)!;

  await page.goto(link);
  await page.waitForURL(`${url}/reset-password`);
  await page.getByPlaceholder('Nouveau mot de passe').fill('Nouveau2027');
  await page.getByPlaceholder('Confirmer le mot de passe').fill('Nouveau2027');
  await page.getByRole('button', { name: 'Mettre à jour' }).click();
  await page.getByText('Connectez-vous.').waitFor();
  await page.waitForURL('**/login');
  await fillIn(page, 'educatrice@ecole.test', 'Nouveau2027');
  await page.getByRole('tab', { name: 'Accueil' }).waitFor();

  // A used link must neither ask for a password again nor end the session.
  await page.goto(link);
  await page.getByRole('tab', { name: 'Accueil' }).waitFor();
});

test("somebody else's recovery link changes nothing", async (t) => {
  // The mail is requested by a separate client, so the browser that opens the link never asked for
  // it.
  await backend
    .client()
    .auth.resetPasswordForEmail('parent@ecole.test', { redirectTo: url + '/?type=recovery' });
  const page = await open(t, { as: 'directrice@ecole.test' });
  await page.goto(backend.mails.at(-1)!.text);
  await page.getByRole('tab', { name: 'Profil' }).waitFor();
  // The direction stays signed in at the home, with no form for a new password.
  assert.equal(page.url(), `${url}/`);
});

test('a temporary password is replaced before anything else', async (t) => {
  const setFlag = (value: boolean) =>
    backend.db.query('update private.accounts set must_change_password = $1 where email = $2', [
      value,
      'secretaire@ecole.test',
    ]);
  await setFlag(true);
  const page = await open(t, { as: 'secretaire@ecole.test' });
  await page.getByPlaceholder('Nouveau mot de passe').fill('Nouveau2027');
  await page.getByPlaceholder('Confirmer le mot de passe').fill('Nouveau2027');
  await page.getByRole('button', { name: 'Confirmer' }).click();
  // A click, unlike waiting for the tab, also fails when something lies on top of it. It proves
  // that the form for the password is gone.
  await page.getByRole('tab', { name: 'Accueil' }).click();
  // The flag must be cleared in the backend too, or the form would come back.
  await page.reload();
  await page.getByRole('tab', { name: 'Accueil' }).click();
});

test('maintenance closes the app, and signing out leads to the login', async (t) => {
  await backend.db.exec('update private.app_settings set maintenance_enabled = true');
  // Registered right after the change, so that it also runs when the test fails; otherwise the
  // later tests would find the app closed.
  t.after(() => backend.db.exec('update private.app_settings set maintenance_enabled = false'));
  const page = await open(t, { as: 'parent@ecole.test' });
  await page.getByText('Maintenance en cours').waitFor();
  await page.getByRole('button', { name: 'Se déconnecter' }).click();
  await page.waitForURL('**/login');
  await page.getByLabel('Email').waitFor();
});

test('an update is advised once a day, and a required one stands before everything', async (t) => {
  // Takes the assignments of an SQL update, so that each stage changes only the columns it names.
  const release = (values: string) => backend.db.exec(`update private.app_releases set ${values}`);
  t.after(() => release('enabled = false'));
  await release("enabled = true, latest = '9.1.0', apk_url = 'https://norvela.test/app.apk'");
  const page = await open(t, { as: 'enseignante@ecole.test' });
  await page.getByText('Norvela 9.1.0 est disponible').waitFor();
  await page.getByRole('button', { name: 'Plus tard' }).click();
  // The reload asks for the policy again. Counting before its answer would find no advice in any
  // case and prove nothing, so the wait is set up before the reload.
  const answered = page.waitForResponse('**/rpc/get_app_update_policy');
  await page.reload();
  await answered;
  await page.getByRole('tab', { name: 'Accueil' }).click();
  assert.equal(await page.getByText('Norvela 9.1.0 est disponible').count(), 0);

  // The running app is older than this minimum, so the update is no longer a choice, and having
  // put it off earlier in the day does not help.
  await release("min = '9.0.0'");
  await page.reload();
  await page.getByText('Mise à jour nécessaire').waitFor();
  // No tab exists behind the message, so there is no way past it.
  assert.equal(await page.getByRole('tab').count(), 0);
});
