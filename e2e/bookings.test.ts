/*
 * Plays a school that offers meals and evening childcare and two families that book them, each in
 * a browser of its own. Everything happens around one Monday, worked out from the school's own
 * date before the test starts and used in the calendar, in the database and on the invoices. The
 * direction's settings decide whether a booking counts at once or waits for an answer, so they are
 * changed between the bookings. At the end the invoices have to hold what was booked.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import type { Page } from 'playwright-core';

import { startApp } from './support.ts';

const { backend, url, open } = await startApp();
/**
 * date_trunc goes back to the Monday of the current week, and 14 days are added. On Wednesday
 * 2027-03-10 that gives 2027-03-08 and then 2027-03-22.
 */
const { rows } = await backend.db.query<{ monday: string }>(
  `select (date_trunc('week', private.school_today(id)) + interval '14 days')::date::text as monday
   from public.schools order by id limit 1`,
);
/** Of the week after next: nobody has booked anything there yet. */
const { monday } = rows[0]!;
/**
 * The way a day is written on an invoice: 2027-03-22 becomes 22/03/2027.
 */
const slashed = monday.split('-').reverse().join('/');
// The bookings reach up to the third week from now, less than 28 days ahead, and must still fall
// within the active year, whatever day the test runs.
await backend.db.exec(
  "update public.school_years set end_date = current_date + 90 where status = 'active'",
);

/**
 * A date without a time is read as midnight in UTC. Formatting it in UTC too keeps the day, which
 * a zone further west would turn into the Sunday before.
 */
const inFrench = (options: Intl.DateTimeFormatOptions) =>
  new Intl.DateTimeFormat('fr-FR', { timeZone: 'UTC', ...options }).format(new Date(monday));

/**
 * A dialog repeats the name of the button that opened it and comes later in the page, so the last
 * match is the one to press. That is why some presses below stand twice.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click();
const told = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor();
const go = (page: Page, path: string) => page.goto(url + path);

/**
 * The last button named after a week leads forward, one week for each press.
 */
async function weekAfterNext(page: Page) {
  for (let week = 0; week < 2; week++) await press(page, /^Semaine \d+$/);
}

/** The evening of that Monday, up to the last press. */
async function choosePlace(page: Page) {
  const day = page.getByRole('button', { name: inFrench({ dateStyle: 'full' }) });
  // count() below does not wait, so the calendar has to be there before it is asked for the day.
  await page.getByText('Choisir une date').waitFor();
  // The Monday may lie in the next month, which has to be chosen first.
  if ((await day.count()) === 0) await press(page, inFrench({ month: 'long', year: 'numeric' }));
  await day.click();
  await page.getByRole('radio', { name: '19:00 - 20:00' }).click();
  await told(page, '1 places disponibles');
  await press(page, '70 MAD');
}

test('the school plans meals and childcare, families book them, and all of it is billed', async (t) => {
  const direction = await open(t, { as: 'directrice@ecole.test', path: '/cantine-menu' });
  await weekAfterNext(direction);
  await told(direction, 'Brouillon');
  await press(direction, 'Modifier');
  await direction.getByLabel('Plat, Lundi').fill('Rfissa');
  await press(direction, 'Enregistrer');
  await told(direction, 'Menu sauvegardé');
  await press(direction, 'Publier');
  await press(direction, 'Publier');
  await told(direction, 'Publié');

  await go(direction, '/parametres-garde');
  await direction.getByRole('switch', { name: 'Validation des réservations' }).click();
  await press(direction, 'Nouveau créneau');
  for (const step of ['Début +1 h', 'Fin +1 h']) {
    // The start moves by 3 hours and the end by 2. The form begins with 16:00 to 18:00, which
    // makes 19:00 to 20:00.
    for (let hour = 0; hour < (step.startsWith('D') ? 3 : 2); hour++) await press(direction, step);
  }
  await direction.getByLabel('Capacité').fill('1');
  await direction.getByLabel('Prix (MAD)').fill('70');
  await press(direction, 'Ajouter le créneau');
  await told(direction, '19:00 - 20:00');

  const parent = await open(t, { as: 'parent@ecole.test', path: '/parent-menu' });
  await press(parent, 'À la journée');
  await weekAfterNext(parent);
  await parent.getByRole('checkbox', { name: 'Rfissa' }).click();
  await press(parent, 'Réserver');
  await press(parent, 'Réserver');
  await told(parent, '1 repas réservé(s)');
  // One week further on, so that the booking of a whole week does not meet the single meal.
  await press(parent, /^Semaine \d+$/);
  await press(parent, 'À la semaine');
  await press(parent, 'Réserver la semaine');
  await press(parent, 'Réserver la semaine');
  await press(parent, 'Facture');
  await parent
    .getByText(/^Repas du .* au /)
    .first()
    .waitFor();

  // Two families want the last place, and both still see it free.
  const other = await open(t, { as: 'parent2@ecole.test', path: '/parent-garde' });
  await go(parent, '/parent-garde');
  await choosePlace(parent);
  // The second family sees the free place before the first one confirms, so only the backend can
  // refuse it.
  await choosePlace(other);
  await press(parent, 'Espèces');
  await told(parent, 'Réservation confirmée');
  await press(other, 'Espèces');
  await told(other, 'Ce créneau est complet');
  await told(other, 'Complet');

  await go(direction, '/parametres-cantine');
  // From here on a meal is a request that the direction has to confirm.
  await direction.getByRole('switch', { name: 'Confirmation auto' }).click();
  await press(direction, 'Enregistrer');
  await told(direction, 'Enregistré ✓');
  await go(other, '/parent-menu');
  await press(other, 'À la journée');
  await weekAfterNext(other);
  await other.getByRole('checkbox', { name: 'Rfissa' }).click();
  await press(other, 'Demander');
  await press(other, 'Envoyer la demande');
  await told(other, 'En attente');

  await go(direction, '/cantine-menu');
  await direction.getByText(/demandes? de repas à confirmer/).click();
  await told(direction, 'Rayan Chaoui');
  // The earliest request comes first, this one last.
  await press(direction, 'Confirmer');
  await told(direction, 'Réservation confirmée');

  // exists gives each invoice once, however many of its lines match. The meals of the whole week
  // begin with another date and do not match.
  const { rows: invoices } = await backend.db.query<{ family: string; id: string; total: number }>(
    `select s.first_name as family, i.id, i.total_mad::integer as total
     from public.invoices i join public.students s on s.id = i.student_id
     where exists (select from public.invoice_lines where invoice_id = i.id and description like $1)`,
    [`Repas du ${slashed}%`],
  );
  // Exactly one invoice for each family; a second one would repeat a name.
  assert.deepEqual(invoices.map(({ family }) => family).sort(), ['Adam', 'Rayan']);
  for (const { family, id } of invoices) {
    const own = family === 'Adam' ? parent : other;
    for (const page of [own, direction]) {
      await go(page, `/facturation-detail?invoiceId=${id}`);
      await page.getByText(`Repas du ${slashed}`).first().waitFor();
    }
    // Only the first family got the place, and its childcare stands on the same invoice as the
    // meal.
    if (own === parent) await own.getByText(`Garde du ${slashed}, 19:00 - 20:00`).first().waitFor();
  }

  // What was booked in a slot outlives it.
  await backend.db.exec(`delete from public.garde_slots where start_time = '19:00'`);
  // Loads the bookings anew, now that the slot is gone.
  await go(parent, '/parent-garde');
  await parent.getByText('19:00 - 20:00').first().waitFor();
});
