/*
 * Drives the built app as a teacher, the direction and a parent, against one backend that the
 * whole file shares. The first test fills in a teacher's day on the screens and reads the written
 * rows back through the direction's client. The next two aim presses at places whose content has
 * just changed, one with a clock that the test moves, the other by watching from inside the page.
 * The last reads the journal as a parent. The tests run one after the other on the same school, so
 * rows written by one are there for the next.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import type { Locator } from 'playwright-core';

import { startApp } from './support.ts';

const { backend, url, open } = await startApp();
const direction = await backend.signIn('directrice@ecole.test');
/**
 * The day comes from the school's own clock in the database, as the machine's date can differ
 * around midnight. Cast to text, it fits the filters and the SQL below as it is.
 */
const { rows: days } = await backend.db.query<{ today: string }>(
  'select private.school_today(id)::text as today from public.schools order by id limit 1',
);
const { today } = days[0]!;

/**
 * single() gives an error for no row or several, and throwOnError makes that fail the test, so a
 * first name used here must belong to exactly one child.
 */
async function childNamed(firstName: string) {
  const { data } = await direction
    .from('students')
    .select('id')
    .eq('first_name', firstName)
    .single()
    .throwOnError();
  return data.id;
}

test('a teacher writes down her day, and the direction finds it', async (t) => {
  // Noted as absent this morning, and expected again.
  await direction
    .rpc('rpc_delete_child_day', { p_student_id: await childNamed('Haroun'), p_date: today })
    .throwOnError();
  // Sets the demo school's earlier rows of today apart: the checks at the end look only at what
  // was created from here on.
  const started = new Date().toISOString();
  const page = await open(t, { as: 'enseignante@ecole.test' });
  // Twice, as a hurried thumb does.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).dblclick();
  const tick = (name: string) => page.getByRole('checkbox', { name }).click();
  // Saving leads back to the home page, where the next button stands, so the address is waited for
  // before the test goes on.
  const save = async () => {
    await press('Enregistrer');
    await page.waitForURL(`${url}/`);
  };

  await page.getByRole('button', { name: 'Pointer mon arrivée' }).click();
  await press('Confirmer');
  await page.getByRole('button', { name: 'Pointer mon départ' }).waitFor();

  await page.getByRole('tab', { name: 'Présences' }).click();
  await press('Pointer Haroun Belhaj');
  await press("Confirmer l'arrivée");
  await press('Départ de Haroun ?');
  await press('Papa');
  await press('Confirmer le départ');
  await page.getByText('Départ enregistré ✓').waitFor();

  await page.getByRole('tab', { name: 'Accueil' }).click();
  await press('Repas');
  await tick('Kenza Squalli');
  await tick('Lina El Idrissi');
  await press('Goûter');
  await press('Peu');
  await save();

  await press('Sieste');
  await press('Coucher Kenza Squalli');
  await press('Réveiller Kenza Squalli');
  await press('Agité');
  // Only an enabled button counts here, so going back does not run ahead of the screen.
  await page.getByRole('button', { name: 'Coucher Kenza Squalli', disabled: false }).waitFor();
  await press('Retour');

  await press('Messagerie');
  await press('Retour');

  await press('Humeur');
  await tick('Lina El Idrissi');
  await press('Grognon');
  await save();

  await press('Photo');
  // Listening starts before the press and is not awaited yet: the event comes with the press and
  // would be missed by a wait that began after it.
  const choosing = page.waitForEvent('filechooser');
  await press('Galerie');
  await (await choosing).setFiles('assets/icon.png');
  await page.getByRole('button', { name: 'Retirer la photo' }).waitFor();
  await page.getByRole('radio', { name: 'Kenza Squalli' }).click();
  await page.getByLabel('Légende').fill('Premier dessin');
  await save();

  // The newest by their hour stand first, and the demo's morning may still lie ahead.
  const drawing = page.getByRole('button', { name: 'Premier dessin' });
  // The wheel turns whatever lies under the pointer, so the pointer has to be over the list first.
  await page.mouse.move(200, 600);
  // At most 30 turns of 400 pixels, 12,000 in all, each with a tenth of a second for the page to
  // follow. If the picture has not shown by then, the click below runs into its timeout and fails
  // the test.
  for (let turns = 0; turns < 30 && !(await drawing.isVisible()); turns++) {
    await page.mouse.wheel(0, 400);
    await page.waitForTimeout(100);
  }
  await drawing.click();
  await page.getByLabel('Photo 1').click();
  await page.getByText('1 / 1').waitFor();

  const { data: rows } = await direction
    .from('pe_daily_records')
    .select('*, student:students(first_name)')
    .eq('date', today)
    .gte('created_at', started)
    .throwOnError();
  // Each row becomes one line of its filled fields. For a nap the && chain yields the quality only
  // if start and end are there too, so "nap Kenza agite" stands for all three.
  const told = rows.map((row) =>
    [
      row.record_type,
      row.student.first_name,
      row.meal_type,
      row.meal_detail,
      row.nap_start && row.nap_end && row.nap_quality,
      row.mood,
      row.observation,
      row.photo_caption,
    ]
      .filter(Boolean)
      .join(' '),
  );
  // Sorting makes the order of writing irrelevant. The whole list is compared, so a record saved
  // twice by a double press would show as an extra line, and one meal form with two children
  // ticked must give two rows.
  assert.deepEqual(told.sort(), [
    'checkin Haroun',
    'checkout Haroun papa',
    'meal Kenza gouter peu',
    'meal Lina gouter peu',
    'mood Lina grognon',
    'nap Kenza agite',
    'photo Kenza Premier dessin',
  ]);
  const photo = rows.find(({ photo_url }) => photo_url)!.photo_url!;
  // A PNG was chosen, yet a JPEG is stored: the picture is converted on its way.
  assert.equal((await direction.storage.from('gallery').download(photo)).data?.type, 'image/jpeg');
  const { data: clockIns } = await direction
    .from('staff_attendance')
    .select('type')
    .gte('timestamp', started)
    .throwOnError();
  // The arrival was confirmed by a double press and must still stand there once.
  assert.deepEqual(clockIns, [{ type: 'arrivee' }]);
});

test('what has just come up takes no press that was meant for something else', async (t) => {
  const page = await open(t, {
    as: 'enseignante@ecole.test',
    path: `/enfant?id=${await childNamed('Lina')}`,
    locale: 'ar-MA',
  });
  // Gives a fixed point instead of a locator, because the next press has to land there whatever
  // stands in that place by then.
  const placeOf = async (button: Locator) => {
    const { x, y, width, height } = (await button.boundingBox())!;
    // In its lower half: there a child comes up.
    return [x + width / 2, y + height * 0.7] as const;
  };
  const incident = page.getByRole('button', { name: 'حادث' });
  await incident.waitFor();
  const place = await placeOf(incident);
  // Between two presses passes as much time as the test says, however slow the machine is.
  await page.clock.install();
  // pauseAt needs a moment ahead of the page's clock, hence the ten seconds. From then on the
  // page's time stands still until runFor or resume moves it.
  const stopClock = async () => page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000));
  await stopClock();
  // Matches only while she is the ticked one, so it finds nothing once a stray press has changed
  // the choice.
  const lina = page.getByRole('radio', { name: 'Lina El Idrissi', checked: true });
  await page.mouse.click(...place);
  await page.clock.runFor(1000);
  await lina.waitFor();
  // No double press any more, but an impatient one.
  const impatiently = async ([x, y]: readonly [number, number]) => {
    // The press comes 350 ms of the page's time after the last step, and 50 ms more let the page
    // react to it.
    await page.clock.runFor(350);
    await page.mouse.click(x, y);
    await page.clock.runFor(50);
  };
  await impatiently(place);
  assert.ok(await lina.isVisible());
  // A drag that begins there is meant for the form.
  const finger = await page.context().newCDPSession(page);
  const [x, y] = place;
  // Touches go through the DevTools session, as a mouse press would not drag the form. Without y
  // the list of points is empty, which is how a touch ends.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x, y }] : [] });
  const { y: before } = (await lina.boundingBox())!;
  await touch('touchStart', y);
  await touch('touchMove', y - 50);
  await touch('touchMove', y - 100);
  await touch('touchEnd');
  // The finger went up by 100 pixels, so the form must have scrolled and her row has a smaller y
  // than before.
  assert.ok((await lina.boundingBox())!.y < before);

  // Four children at their places, one after the other.
  await page.clock.resume();
  await page.goto(`${url}/sieste`);
  const beds = page.getByRole('button', { name: /^تنويم [A-Z]/ });
  await beds.nth(3).waitFor();
  await stopClock();
  const four = (await beds.all()).slice(0, 4);
  const names = await Promise.all(four.map((bed) => bed.getAttribute('aria-label')));
  // The places are measured before the first press. If rows moved up while children fall asleep, a
  // later press would hit another child and the names below would differ.
  for (const at of await Promise.all(four.map(placeOf))) await page.mouse.click(...at);
  const asleep = page.getByRole('button', { name: /^إيقاظ/, disabled: false });
  await asleep.nth(3).waitFor();
  // The label for waking is turned back into the one for putting to bed, so both lists can be
  // compared: the same four children in the same order, and nobody else.
  assert.deepEqual(
    await asleep.evaluateAll((rows) => rows.map((row) => row.ariaLabel!.replace('إيقاظ', 'تنويم'))),
    names,
  );

  // Two are woken: how the first one slept is asked where the second one's button was.
  const [first, second] = await Promise.all((await asleep.all()).slice(0, 2).map(placeOf));
  await page.mouse.click(...first!);
  await impatiently(second!);
  assert.ok(await page.getByText('كيف كانت القيلولة؟').isVisible());
});

test('no press hits the payment or the lunch that has just moved up from under another one', async (t) => {
  const adam = await childNamed('Adam');
  // With those of the demo school there are more than two payments.
  await backend.db.exec(
    `insert into public.payments (school_id, invoice_id, family_id, amount_mad, method, status, payment_date)
     select school_id, id, family_id, 1, 'especes', 'en_attente', current_date
     from public.invoices i
     where status not in ('paye', 'annule') and not exists (select from public.payments where invoice_id = i.id)
     order by id limit 2;
     insert into public.meal_reservations (school_id, student_id, family_id, date, reserved_by, price, status)
     select s.school_id, s.id, f.id, date '${today}' + days, f.parent_user_id, 30, 'en_attente'
     from public.students s join public.families f on f.id = s.family_id, generate_series(8, 10) days
     where s.id = '${adam}'`,
  );
  // Both lists run through the same check. The three lunches inserted for days 8 to 10 from now
  // make sure that a third button exists to wait for.
  for (const [as, path, name] of [
    ['directrice@ecole.test', '/facturation-declarations', /^Confirmer/],
    ['parent@ecole.test', `/cantine-reservation?studentId=${adam}`, /^Annuler/],
  ] as const) {
    const page = await open(t, { as, path });
    const buttons = page.getByRole('button', { name });
    await buttons.nth(2).waitFor();
    const rows = await buttons.count();
    // Held as the element itself, since nth(1) would mean another row as soon as the first one is
    // gone.
    const second = await buttons.nth(1).elementHandle();
    // In the page itself: between the two a slow machine would let the time run out.
    const hit = second!.evaluate(async (button) => {
      const { x, y } = button.getBoundingClientRect();
      // Looks once per frame until the button has left its old place, then asks what lies 20
      // pixels inside the old corner.
      while (button.getBoundingClientRect().y === y) await new Promise(requestAnimationFrame);
      return document.elementFromPoint(x + 20, y + 20)!.closest('[role=button]')?.textContent;
    });
    // The watching above is already under way and is awaited only afterwards, because this click
    // is what makes the rows move.
    await buttons.first().click();
    // undefined means that the point lies in no button just after the move, so a second press
    // there would hit nothing.
    assert.equal(await hit, undefined);
    // Whoever has seen the list goes on.
    await buttons.first().click();
    // Shows that both clicks took effect: with three rows at first, index 1 is gone only when one
    // row is left.
    await buttons.nth(rows - 2).waitFor({ state: 'detached' });
  }
});

test("a parent finds the own children's day by its address, and nothing else", async (t) => {
  const { data: entries } = await direction
    .from('pe_daily_records')
    .select('id, is_staff_only, student:students(first_name, last_name)')
    .eq('date', today)
    .not('record_type', 'in', '(checkin,checkout)')
    .throwOnError();
  const isOwn = ({ student }: (typeof entries)[number]) =>
    ['Lina', 'Adam'].includes(student.first_name);
  const nameOf = ({ student }: (typeof entries)[number]) =>
    `${student.first_name} ${student.last_name}`;
  // The direction's view gives the measure for the parent's page. It includes what the first test
  // wrote for Lina, so the number is counted and not fixed.
  const own = entries.filter(isOwn);

  const page = await open(t, { as: 'parent@ecole.test', path: '/journal' });
  await page.getByText(`Aujourd'hui · ${own.length} entrées`).waitFor();
  const rows = await page.getByRole('button').filter({ hasText: ' · ' }).allInnerTexts();
  assert.equal(rows.length, own.length);
  // Compared with an empty list and not by a count, so that a failure prints the rows that do not
  // belong there.
  assert.deepEqual(
    rows.filter((row) => !/· (Lina|Adam) El Idrissi/.test(row)),
    [],
  );

  await page.goto(`${url}/journal-detail?id=${own[0]!.id}`);
  await page.getByText(nameOf(own[0]!)).waitFor();
  assert.equal(await page.getByRole('button', { name: 'Supprimer' }).count(), 0);

  // Takes an entry that does exist, but for another child: its address must show the parent no
  // data.
  await page.goto(`${url}/journal-detail?id=${entries.find((entry) => !isOwn(entry))!.id}`);
  await page.getByText('Aucune donnée').waitFor();
});
