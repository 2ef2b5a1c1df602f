/*
 * Checks the words in which a stored record is shown, using the app's own translations. The first
 * table compares the title and all lines after date and time; the second covers the wording of the
 * day alone.
 */
import { subDays } from 'date-fns';

import { localDay } from '@/data/day';
import type { DailyRecord } from '@/data/journal';
import { t } from '@/i18n';

import { entryDetails } from './entryDetails';

/**
 * The values come last, so a row may replace the fixed day. The cast covers the columns left out,
 * which are undefined here.
 */
const details = (values: Partial<DailyRecord>) =>
  entryDetails({ date: '2026-02-03', time: '12:10:00', ...values } as DailyRecord, t);
/**
 * The first two rows, date and time, are skipped as they are the same throughout. Rows and meal
 * lines become three items and texts two, so ['Note', 'Rougeurs'] also proves that the note came
 * as a text and not as a row.
 */
const asText = ({ rows, meal, texts }: ReturnType<typeof entryDetails>) => [
  ...rows.slice(2).map(({ label, value, tone }) => [label, value, tone ?? '']),
  ...meal.map(({ label, value, tone }) => [label, value, tone ?? '']),
  ...texts.map(({ title, text }) => [title, text]),
];

test.each<[Partial<DailyRecord>, string, string[][]]>([
  [
    {
      record_type: 'meal',
      meal_type: 'biberon_infantile',
      quantity: '150ml',
      meal_detail: 'bien',
    },
    'Biberon',
    [
      ['Quantité', '150ml', ''],
      ['Type de lait', 'Lait infantile', ''],
      ['Comment il a bu', 'Bien bu', 'good'],
    ],
  ],
  [
    { record_type: 'meal', meal_type: 'dejeuner', meal_detail: 'bien/moyen/refuse' },
    'Déjeuner',
    [
      ['Entrée', 'Bien mangé', 'good'],
      ['Plat', 'Moyen', 'medium'],
      ['Dessert', 'Refusé', 'bad'],
    ],
  ],
  [
    { record_type: 'meal', meal_type: 'gouter', meal_detail: 'peu' },
    'Goûter',
    [['Goûter', 'Peu', 'medium']],
  ],
  [
    { record_type: 'diaper', diaper_type: 'sale', observation: 'creme' },
    'Change',
    [
      ['Type', 'Couche sale', ''],
      ['Produit', 'Crème appliquée', ''],
    ],
  ],
  [
    { record_type: 'diaper', diaper_type: 'sale', observation: 'Rougeurs' },
    'Change',
    [
      ['Type', 'Couche sale', ''],
      ['Note', 'Rougeurs'],
    ],
  ],
  [{ record_type: 'checkout', observation: 'papa' }, 'Départ', [['Récupéré par', 'Papa', '']]],
  [
    { record_type: 'checkout', observation: 'ABSENT_JOUR' },
    'Départ',
    [['Observation', 'Absent', '']],
  ],
  [
    { record_type: 'incident', observation: 'Chute', incident_action: 'Glace' },
    'Incident',
    [
      ['Observation', 'Chute'],
      ['Action prise', 'Glace'],
    ],
  ],
])('%j is shown as "%s"', (values, title, parts) => {
  const shown = details(values);
  expect(shown.title).toBe(title);
  expect(asText(shown)).toEqual(parts);
});

// The first two days are worked out at load, so they hold on whatever date the test runs.
// 'bientôt' is no date and must come back unchanged.
test.each([
  [localDay(), "Aujourd'hui"],
  [localDay(subDays(new Date(), 1)), 'Hier'],
  ['2026-02-03', '3 févr. 2026'],
  ['bientôt', 'bientôt'],
])('the day %s reads "%s"', (date, text) => {
  // The date is the first row whatever the type of record.
  expect(details({ record_type: 'mood', date }).rows[0]!.value).toBe(text);
});
