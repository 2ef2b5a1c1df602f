/*
 * Checks one rule on many forms: whoever saves later must not overwrite what somebody else changed
 * in the meantime. A table describes each form by its path, the presses that lead to it, one
 * change for each phone, and what the database must hold afterwards. One loop runs them all with
 * the same two browsers: both open the form, then one saves after the other. A new form needs only
 * a new entry in the table.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

import type { Page } from 'playwright-core';

import { startApp } from './support.ts';

const { backend, url, open } = await startApp();

const lina = '70000000-0000-4000-8000-000000000001';
const member = '40000000-0000-4000-8000-000000000005';
/**
 * The publication needs two photos, and the name of the draft year is needed to find its button.
 * Both are read here because the table below uses them as it is built.
 */
const { rows } = await backend.db.query<{ id: string; child: string; year: string }>(
  `select id, student_id as child, (select name from public.school_years where status = 'draft') as year
   from public.pe_daily_records where cardinality(photo_urls) = 2 limit 1`,
);
const { id: publication, child, year } = rows[0]!;

/**
 * The names that a button for saving can have. Signs in front of the word, such as an icon, are
 * skipped, and anything may follow, so that "Publier 2 photos" matches too.
 */
const SAVE = /^\W*(Enregistrer|OK|Publier \d)/;

/** A field and the text for it, or something to press. */
type Step = [string, string?];

/**
 * One entry of the table. The texts in row and the keys in stored go into the SQL as they are, so
 * they may be any expression, but must come from this file.
 */
type Form = {
  path: string;
  /** What leads to the form. */
  press?: string[];
  /** The field that the form gives the cursor, a moment after it came. */
  cursor?: string;
  /** What one phone does in it, and the other, which opened it too and saves it later. */
  first: Step;
  /**
   * Without it the second phone saves the form untouched, which must not bring the old values
   * back.
   */
  second?: Step;
  /**
   * What follows "from" in the query, with the condition that leaves a single row.
   */
  row: string;
  /** What its columns hold in the end. */
  stored: Record<string, unknown>;
};

/**
 * The forms run in this order on the same data, and nothing is reset in between. An entry has to
 * find the names that the earlier ones left: the group PS A, for example, is called Les Abeilles
 * once its own entry is done. In the lists of allergies both phones add to what is stored:
 * Arachides, Lait from one and Œufs, Arachides from the other make three entries, not four.
 */
const forms: Record<string, Form> = {
  'a child’s health': {
    path: `/parent-sante?studentId=${lina}`,
    press: ['Modifier'],
    first: ['Allergies (séparées par virgule)', 'Arachides, Lait'],
    second: ['Allergies (séparées par virgule)', 'Œufs, Arachides'],
    row: `health_records where student_id = '${lina}'`,
    stored: { allergies: ['Arachides', 'Lait', 'Œufs'] },
  },
  'a child’s profile': {
    path: `/enfant-edit?section=pe&id=${lina}`,
    first: ['Régime alimentaire', 'Allergie au lait'],
    second: ['Transition'],
    row: `students where id = '${lina}'`,
    stored: {
      "pe_profile ->> 'regime'": 'Allergie au lait',
      "pe_profile ->> 'hygiene'": 'transition',
    },
  },
  'who a child is': {
    path: `/enfant-edit?section=identite&id=${lina}`,
    first: ['PS B'],
    second: ['Nationalité', 'Française'],
    row: `students where id = '${lina}'`,
    stored: {
      '(select name from public.classes where id = class_id)': 'PS B',
      nationality: 'Française',
    },
  },
  'a family': {
    path: `/enfant?id=${lina}`,
    press: ['Infos', 'Modifier la famille'],
    first: ['Téléphone principal', '0600000001'],
    second: ['Contact urgence', 'Tante Samira'],
    row: `families where id = (select family_id from public.students where id = '${lina}')`,
    stored: { phone_primary: '0600000001', emergency_contact: 'Tante Samira' },
  },
  'a member of the staff': {
    path: `/personnel-modifier?staffId=${member}`,
    first: ['Secrétaire'],
    second: ['Prénom', 'Houda'],
    row: `private.accounts where id = '${member}'`,
    stored: {
      '(select name from public.roles where id = role_id)': 'Secrétaire',
      first_name: 'Houda',
    },
  },
  'a childcare slot': {
    path: '/parametres-garde',
    press: ['Garde du soir'],
    first: ['Prix (MAD)', '65'],
    second: ['Capacité', '9'],
    row: "garde_slots where name = 'Garde du soir'",
    stored: { price: 65, capacity: 9 },
  },
  'a group': {
    path: '/personnel-affectations',
    press: ['PS A', 'Modifier'],
    cursor: 'Nom du groupe',
    first: ['Capacité', '21'],
    second: ['Nom du groupe', 'Les Abeilles'],
    row: "classes where name = 'Les Abeilles'",
    stored: { capacity: 21 },
  },
  'a reduction': {
    path: '/parametres-reductions',
    press: ['Fratrie'],
    first: ['Valeur', '15'],
    second: ['Assurance'],
    row: "reductions where name = 'Fratrie'",
    stored: { value: 15, 'cardinality(applies_to)': 2 },
  },
  'a school year': {
    path: '/parametres-annee-scolaire',
    press: [year],
    first: ["Nom de l'année", 'Avec les grands'],
    row: "school_years where status = 'draft'",
    stored: { name: 'Avec les grands' },
  },
  'a photo publication': {
    path: `/journal-form?type=photo&recordId=${publication}&studentId=${child}`,
    first: ['Retirer la photo'],
    second: ['Légende', 'Au piano'],
    row: `pe_daily_records where id = '${publication}'`,
    stored: { photo_urls: null, photo_caption: 'Au piano' },
  },
};

/**
 * Some things to press carry their name as plain text, others only as the name of a button. The
 * last match lies on top.
 */
const find = (page: Page, name: string) =>
  page
    .getByText(name, { exact: true })
    .or(page.getByRole('button', { name, exact: true }))
    .last();

async function enter(page: Page, { path, press = [], cursor }: Form) {
  await page.goto(url + path);
  for (const name of press) await find(page, name).click();
  // The form takes the cursor a moment late. Typing before that could lose it to this field
  // halfway, so the test waits until the field really has it.
  if (cursor) await page.getByLabel(cursor).and(page.locator(':focus')).waitFor();
  await page.getByRole('button', { name: SAVE }).last().waitFor();
}

/**
 * A step with a text fills a field, one without a text is pressed. The default has an empty name
 * and no text, so it does neither and only saves.
 */
async function save(page: Page, [name, text]: Step = ['']) {
  if (text !== undefined) await page.getByLabel(name, { exact: true }).last().fill(text);
  else if (name) await find(page, name).click();
  await page.getByRole('button', { name: SAVE }).last().click();
  // The messages of success end with this sign, whatever their words.
  await page.getByText(/✓$/).first().waitFor();
}

test('of a form that two phones have open, each stores only what was typed there', async (t) => {
  const as = 'directrice@ecole.test';
  const phones = await Promise.all([open(t, { as }), open(t, { as })]);
  for (const [name, form] of Object.entries(forms)) {
    await t.test(name, async () => {
      // Both phones must have loaded the form before either saves; otherwise the second would
      // already start from the first one's change.
      await Promise.all(phones.map((page) => enter(page, form)));
      await save(phones[0], form.first);
      await save(phones[1], form.second);
      // Keys and values of an object come in the same order, so the array built by the database
      // lines up with the expected one: price and capacity give [65, 9].
      const columns = Object.keys(form.stored);
      const { rows } = await backend.db.query<{ found: unknown[] }>(
        `select jsonb_build_array(${columns.join()}) as found from ${form.row}`,
      );
      // Comparing all rows also fails when the condition finds none or more than one.
      assert.deepEqual(rows, [{ found: Object.values(form.stored) }]);
    });
  }
});
