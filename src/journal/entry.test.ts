/*
 * Pins down how form values become stored columns, and which strings count as an entry type. Each
 * table row names a type, the values that differ from NEW_ENTRY and the exact columns expected, so
 * a changed default shows up here just as a changed mapping does.
 */
import { columnsOf, type Entry, isEntryType, NEW_ENTRY } from './entry';
import type { EntryType } from './vocabulary';

/**
 * Three paths give the photo row both a cover and a list; with a single path the list is left out,
 * as the last test shows.
 */
const PATHS = ['cover.jpg', 'b.jpg', 'c.jpg'];

test.each<[EntryType, Partial<Entry>, object]>([
  [
    'bottle',
    {},
    {
      record_type: 'meal',
      meal_type: 'biberon_infantile',
      quantity: '150ml',
      meal_detail: 'bien',
      observation: null,
    },
  ],
  [
    'meal',
    { courses: ['bien', 'peu', 'refuse'], text: ' Sans sel' },
    {
      record_type: 'meal',
      meal_type: 'dejeuner',
      meal_detail: 'bien/peu/refuse',
      observation: ' Sans sel',
    },
  ],
  [
    'meal',
    { meal: 'gouter', eaten: 'moyen' },
    { record_type: 'meal', meal_type: 'gouter', meal_detail: 'moyen', observation: null },
  ],
  ['nap', {}, { record_type: 'nap', nap_start: '13:05', observation: null }],
  [
    'nap',
    { nap: 'end', napQuality: 'agite' },
    { record_type: 'nap', nap_end: '13:05', nap_quality: 'agite', observation: null },
  ],
  [
    'diaper',
    { diaper: 'selles', product: 'creme' },
    { record_type: 'diaper', diaper_type: 'selles', observation: 'creme' },
  ],
  [
    'diaper',
    { product: 'creme', text: 'Rougeurs' },
    { record_type: 'diaper', diaper_type: 'propre', observation: 'Rougeurs' },
  ],
  ['mood', { mood: 'triste' }, { record_type: 'mood', mood: 'triste', observation: null }],
  [
    'activity',
    { text: 'Djembé' },
    { record_type: 'activity', activity_domain: 'motricite', activity_description: 'Djembé' },
  ],
  [
    'observation',
    { text: 'Parle peu', forParents: false },
    {
      record_type: 'observation',
      activity_domain: 'developpement',
      observation: 'Parle peu',
      is_staff_only: true,
    },
  ],
  [
    'photo',
    {},
    { record_type: 'photo', photo_url: 'cover.jpg', photo_urls: PATHS, photo_caption: null },
  ],
  [
    'incident',
    { text: 'Chute', place: 'Cour' },
    {
      record_type: 'incident',
      observation: 'Chute',
      incident_location: 'Cour',
      incident_action: null,
      notify_parent: true,
    },
  ],
])('a %s with %j is stored', (type, values, columns) => {
  // The overrides come last in the spread, so a row with {} tests the defaults. toEqual passes
  // over undefined keys but not null ones, which is why the rows spell out observation: null.
  expect(columnsOf(type, { ...NEW_ENTRY, ...values }, '13:05', PATHS)).toEqual(columns);
});

test('a single photo has no list, and what is no entry is refused', () => {
  expect(columnsOf('photo', NEW_ENTRY, '13:05', ['one.jpg'])).toMatchObject({
    photo_url: 'one.jpg',
    photo_urls: undefined,
  });
  // 'toString' exists on every plain object, so a guard built on an object lookup could let it
  // through; a search in the list does not.
  expect(['bottle', 'checkin', 'toString'].map(isEntryType)).toEqual([true, false, false]);
});
