/*
 * Takes a school with nothing but a name, an account and a school year through its first day,
 * using the screens alone after that. Each part prepares the next: the bank details and the fee
 * are needed for the invoice, the group for the child, and the enrolment for the payment. The
 * address and the amount typed at the start have to turn up on the invoice at the end.
 */
import { test } from 'node:test';

import { startApp } from './support.ts';

const { backend, open } = await startApp();

test('a new school enrols its first child and is paid on its first day', async (t) => {
  const account = { email: 'nora@lilas.test', password: 'Ecole2027', email_confirm: true };
  await backend.service().auth.admin.createUser(account);
  // Taking 8 months off the date makes the year change on 1 September: 2027-08-31 gives 2026, and
  // 2027-09-01 gives 2027. For 2026 the school year is called 2026-2027 and runs from 2026-09-01
  // to 2027-07-31. In SQL the + binds more tightly than ||, so year + 1 is worked out before the
  // texts are joined.
  await backend.db.query(
    `select private.open_school('Les Lilas', $1, 'Nora', 'Idrissi', year || '-' || year + 1,
                                make_date(year, 9, 1), make_date(year + 1, 7, 31))
     from cast(extract(year from current_date - interval '8 months') as integer) year`,
    [account.email],
  );

  const page = await open(t);
  // Screens and dialogs left underneath can hold a button of the same name; the last one is on
  // top.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const choose = (text: string) => page.getByText(text, { exact: true }).last().click();
  const type = (field: string, text: string) => page.getByLabel(field, { exact: true }).fill(text);
  await type('Email', account.email);
  await page.getByPlaceholder('Mot de passe').fill(account.password);
  await press('Se connecter');

  await press('Paramètres');
  await choose('Infos structure');
  await type('Adresse', '14, rue des Orangers');
  await press('Enregistrer');
  await choose('Coordonnées bancaires');
  await type('RIB', '0117 8000 0012 3456 7890 1234');
  await press('Enregistrer');
  // Waits until the details are stored before the next setting is opened.
  await page.getByText('Configuré', { exact: true }).waitFor();
  await choose('Config frais');
  await choose('Crèche, PS, MS, GS');
  await press('PS');
  await type('Montant', '1500');
  await press('Enregistrer');
  await page.getByText('1 500 MAD').waitFor();
  await press('Retour');
  await press('Retour');

  await press('Groupes');
  await press('Nouveau groupe');
  await press('PS');
  await type('Nom du groupe', 'Les Abeilles');
  await press('Nouveau groupe');
  await page.getByText('Les Abeilles').waitFor();
  await press('Retour');

  await press('Inscriptions');
  await choose('Inscrire un enfant');
  await page.getByPlaceholder('Nom complet de la mère').fill('Salma Alaoui');
  await page.getByPlaceholder('06 XX XX XX XX').last().fill('0612345678');
  await press('Suivant');
  await type('Prénom *', 'Adam');
  await type('Nom *', 'Alaoui');
  // The first press led to step 2, and these four lead from there to step 6, where the enrolment
  // is sent.
  for (let step = 2; step < 6; step++) await press('Suivant');
  await press('Inscrire un enfant');
  await press('Confirmer');

  await press('Voir la facture');
  // The address comes from the settings saved above.
  await page.getByText('14, rue des Orangers').waitFor();
  await press('Enregistrer un paiement');
  // The button names the amount due, which is the fee set for PS.
  await press('Confirmer — 1 500 MAD');
  await press('Voir la facture');
  // A payment that can be taken back has been recorded.
  await page.getByRole('button', { name: 'Annuler le dernier paiement' }).waitFor();
});
