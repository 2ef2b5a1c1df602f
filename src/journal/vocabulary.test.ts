/*
 * Checks the one-line texts, titles, icons, tones and choices that the journal vocabulary derives
 * from stored records. Most expectations are literal French strings, so a changed translation
 * fails here as well as changed logic. The large table feeds partial records through
 * `describeJournalRecord`, and the smaller tests call the helpers beneath it directly, with codes
 * in older spellings, free text and null. The language is shared state: the last test switches it
 * to Arabic and has to put French back.
 */
import type { DailyRecord } from '@/data/journal';
import { speak, t } from '@/i18n';
import { T } from '@/theme/tokens';

import {
  describeJournalRecord,
  describeMealDetail,
  formatMinutes,
  journalChoices,
  journalDetailLine,
  journalDisplayType,
  journalIcon,
  journalLabel,
  journalTitle,
  journalTone,
  journalToneColor,
  mealCourses,
  napMinutes,
} from './vocabulary';

/**
 * Fields left out are undefined at run time, not null as in a stored row, so the cases cover both
 * kinds of absence.
 */
const row = (values: Partial<DailyRecord>) => values as DailyRecord;
/**
 * The 90 minutes between these times read "1h30". Cases spread this object and override a single
 * time to get a running nap or one across midnight.
 */
const nap = { record_type: 'nap', nap_start: '13:00:00', nap_end: '14:30:00' };

// The pairs cover choices that are easy to break: an amount goes before the milk but a level after
// it, a detail such as "120 ML" is dropped, and known codes lose their capital behind another part
// while free text keeps it. The running nap without a date counts as today's, whereas the one with
// a past date loses "En cours". From 23:50 to 00:20 no length can be told, so the line is empty.
test.each<[Partial<DailyRecord>, string]>([
  [
    {
      record_type: 'meal',
      meal_type: 'biberon_infantile',
      quantity: '150ml',
      meal_detail: 'bien',
      observation: null,
    },
    '150ml · Lait infantile · bien bu',
  ],
  [{ record_type: 'meal', meal_type: 'biberon', meal_detail: 'maternel' }, 'Lait maternel'],
  [{ record_type: 'meal', meal_type: 'biberon_mixte', quantity: 'tout-bu' }, 'Mixte · bien bu'],
  [{ record_type: 'meal', meal_type: 'mixte', meal_detail: '120 ML' }, 'Mixte'],
  [
    { record_type: 'meal', meal_type: 'dejeuner', meal_detail: 'bien/bien/refuse' },
    'Déjeuner · bien mangé, dessert : refusé',
  ],
  [{ record_type: 'meal', meal_type: 'gouter', meal_detail: 'moyen' }, 'Goûter · moyen'],
  [
    { record_type: 'meal', meal_type: 'gouter', meal_detail: 'Deux fois de la compote' },
    'Goûter · Deux fois de la compote',
  ],
  [{ record_type: 'meal', quantity: 'refuse' }, 'Refusé'],
  [{ record_type: 'nap', nap_start: '13:05:00' }, 'Début à 13:05 · En cours'],
  [{ record_type: 'nap', nap_start: '13:05:00', date: '2026-03-02' }, 'Début à 13:05'],
  [{ ...nap, nap_quality: 'paisible', observation: ' ' }, '1h30 · paisible'],
  [{ record_type: 'nap', nap_end: '14:30:00', nap_quality: 'agite' }, 'Agité'],
  [{ ...nap, nap_start: '23:50', nap_end: '00:20' }, ''],
  [
    { record_type: 'diaper', diaper_type: 'sale', observation: 'creme' },
    'Couche sale · crème appliquée',
  ],
  [
    { record_type: 'diaper', diaper_type: 'propre', observation: 'Rougeurs' },
    'Couche propre · Rougeurs',
  ],
  [{ record_type: 'mood', mood: 'Fatigué', observation: 'A mal dormi' }, 'Fatigué · A mal dormi'],
  [{ record_type: 'mood', mood: 'Rêveur' }, 'Rêveur'],
  [
    { record_type: 'activity', activity_domain: 'eveil-musical', activity_description: 'Djembé' },
    'Éveil musical · Djembé',
  ],
  [{ record_type: 'photo', photo_caption: ' Au jardin ' }, 'Au jardin'],
  [{ record_type: 'incident', incident_type: 'Chute', observation: 'Genou' }, 'Chute · Genou'],
  [{ record_type: 'checkin', time: '08:15:00' }, 'Arrivé à 08:15'],
  [{ record_type: 'checkout', time: '17:30:00', observation: 'papa' }, 'Parti à 17:30 · Papa'],
  [{ record_type: 'checkout', observation: 'Salma B.' }, 'Salma B.'],
  [{ record_type: 'checkout', time: '08:00:00', observation: 'ABSENT_JOUR' }, 'Absent'],
])('%j reads "%s"', (values, line) => {
  expect(describeJournalRecord(row(values), t)).toBe(line);
});

test('an entry is shown as its type, a meal of milk as a bottle, anything else as an observation', () => {
  const typeOf = (record_type: string, meal_type: string | null = null) =>
    journalDisplayType({ record_type, meal_type });
  expect(typeOf('meal', 'biberon_mixte')).toBe('bottle');
  // Without the "biberon" prefix, this one is recognised through the milk dictionary.
  expect(typeOf('meal', 'mixte')).toBe('bottle');
  expect(typeOf('meal', 'dejeuner')).toBe('meal');
  // "bottle" is a key of the display table but is never stored as a record type, so it must not be
  // accepted as one.
  expect(typeOf('bottle')).toBe('observation');
  // An inherited property name must not pass for a journal type, which a plain `in` check would
  // allow.
  expect(typeOf('toString')).toBe('observation');
  expect(journalTitle(row({ record_type: 'yoga' }), t)).toBe('Observation');
  expect(journalIcon(row({ record_type: 'diaper' }))).toEqual({
    icon: 'water-outline',
    color: T.teal,
  });
});

test('a nap carries its times in front, a running one its own title', () => {
  expect(journalDetailLine(row({ ...nap, nap_quality: 'paisible' }), t)).toBe(
    '13:00 à 14:30 · 1h30 · paisible',
  );
  // The null end replaces the one from the spread, which leaves a start alone: a running nap.
  expect(journalTitle(row({ ...nap, nap_end: null }), t)).toBe('Début sieste');
  expect(journalTitle(row(nap), t)).toBe('Sieste');
});

// Courses are compared by code, not by label, so "tout-mange" is named apart from "bien" although
// both read "Bien mangé". With three different levels there is no common one, and each course is
// named. One unknown piece, "soupe", leaves the whole text as stored.
test.each([
  ['bien/bien/bien', 'Bien mangé'],
  ['moyen/bien/bien', 'Bien mangé, entrée : moyen'],
  ['bien/moyen/peu', 'Entrée : bien mangé, plat : moyen, dessert : peu'],
  ['bien/tout-mange/bien', 'Bien mangé, plat : bien mangé'],
  ['peu', 'Peu'],
  ['bien/soupe/peu', 'bien/soupe/peu'],
  [null, ''],
])('a meal stored as %s reads "%s"', (detail, text) => {
  expect(describeMealDetail(detail, t)).toBe(text);
});

test('the courses of a lunch carry their tones', () => {
  expect(mealCourses('bien / moyen / refuse', t)).toEqual([
    { label: 'Entrée', value: 'Bien mangé', tone: 'good' },
    { label: 'Plat', value: 'Moyen', tone: 'medium' },
    { label: 'Dessert', value: 'Refusé', tone: 'bad' },
  ]);
  // A single level says nothing about separate courses, so there is no list to show.
  expect(mealCourses('peu', t)).toBeNull();
});

// A bare "biberon" names no milk and reads as nothing, while an unknown milk keeps its stored
// text, prefix included.
test.each([
  ['biberon', ''],
  ['biberon_infantile', 'Lait infantile'],
  ['lait maternel', 'Lait maternel'],
  ['biberon_soja', 'biberon_soja'],
  [null, ''],
])('the milk %s reads "%s"', (milk, text) => {
  expect(journalLabel.milkType(milk, t)).toBe(text);
});

// An unknown or empty code has no tone, yet its colour is the same orange as that of a medium one.
test.each([
  ['level', 'Tout bu', 'good', T.green],
  ['level', 'la plupart', 'medium', T.orange],
  ['level', 'refuse', 'bad', T.red],
  ['napQuality', 'bon', 'good', T.green],
  ['napQuality', 'agite', 'medium', T.orange],
  ['mood', 'grognon', 'medium', T.orange],
  ['mood', '', null, T.orange],
  ['mood', 'rêveur', null, T.orange],
] as const)('the tone of the %s "%s" is %s', (kind, code, tone, color) => {
  expect(journalTone(kind, code)).toBe(tone);
  expect(journalToneColor(tone)).toBe(color);
});

test('lengths', () => {
  expect([0, 59, 60, 125].map(formatMinutes)).toEqual(['0 min', '59 min', '1h00', '2h05']);
  // Zero is a valid length and must stay distinct from null. Seconds may be present on one side
  // only.
  expect(napMinutes('13:00:00', '13:00')).toBe(0);
  // The unreadable hour becomes NaN, which has to end as null and not reach the screen.
  expect(napMinutes('tôt', '13:00')).toBeNull();
  expect(napMinutes(null, '13:00')).toBeNull();
});

test('the options of a field follow the language, and a length keeps its order', async () => {
  // The labels are computed again at each call, so the second call sees the language set in
  // between.
  const labels = () => journalChoices('bottleLevel', t).map(({ label }) => label);
  expect(labels()).toEqual(['Bien bu', 'Moyen', 'Refusé']);
  await speak('ar');
  expect(labels()[2]).toMatch(/^[\u0600-\u06ff ]+$/);
  const nap = { record_type: 'nap', nap_start: '13:00', nap_end: '13:45' } as DailyRecord;
  // The two escapes are Unicode isolates. They keep the number in front of its unit inside a
  // right-to-left line.
  expect(describeJournalRecord(nap, t)).toContain('\u206845 min\u2069');
  await speak('fr');
});
