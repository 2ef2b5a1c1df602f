/*
 * Tests the search engine and the stored recent choices against the app's own index and its French
 * and Arabic titles. The search cases build an engine for one role, run a query through it and
 * compare the ids that come back. The last test works on device storage, where each step builds on
 * what the step before it left there.
 */
import { storage } from '@/device/storage';
import { ar } from '@/i18n/ar';
import { fr } from '@/i18n/fr';
import { mayOpen } from '@/shell/access';

import { clearRecents, getRecents, pushRecent } from './recents';
import { buildSearchEngine, normalize, runSearch, searchSections } from './searchEngine';
import { SEARCH_INDEX, SEARCH_SUGGESTIONS, type SearchEntry, type SearchRole } from './searchIndex';

const titles = { fr: fr.search.items, ar: ar.search.items };

const engineOf = (role: SearchRole, language: 'fr' | 'ar' = 'fr') =>
  buildSearchEngine(role, (key: SearchEntry['titleKey']) => {
    // Cuts the prefix off the key, so that the titles come straight from the language files
    // without i18next running.
    const name = key.slice('search.items.'.length) as keyof typeof fr.search.items;
    return titles[language][name];
  });

const idsOf = (items: { entry: SearchEntry }[]) => items.map((item) => item.entry.id);
const find = (role: SearchRole, query: string, language?: 'fr' | 'ar') =>
  idsOf(runSearch(engineOf(role, language), query));

test.each<[SearchRole, string]>([
  ['director', 'directrice'],
  ['staff', 'enseignant'],
  ['parent', 'parent'],
])('search leads %s only where they may go, and suggests some of it', (role, name) => {
  const { items } = engineOf(role);
  // `mayOpen` is asked about the last segment of the route only.
  const closed = items.filter(({ entry }) => !mayOpen(name, entry.route.split('/').at(-1)!));
  expect(idsOf(closed)).toEqual([]);
  const ids = idsOf([...items]);
  expect(ids).toEqual(expect.arrayContaining([...SEARCH_SUGGESTIONS[role]]));
  expect(new Set(ids).size).toBe(ids.length);
});

test.each([
  ['  Réductions  DE\tprix ', 'reductions de prix'],
  ['إعلانات', 'اعلانات'],
  ['مَدْرَسَة', 'مدرسه'],
  ['مستشفى', 'مستشفي'],
  ['شؤون رئيسية', 'شوون رييسيه'],
  [undefined, ''],
])('%s is compared as %s', (text, expected) => {
  expect(normalize(text)).toBe(expected);
});

// These rows use the French titles, so the Arabic queries have to match through the keywords.
// "facutre" has two letters swapped and is found only because the matcher is fuzzy.
test.each<[SearchRole, string, string]>([
  ['director', 'reductions', 'reductions'],
  ['director', 'Réductions', 'reductions'],
  ['director', 'facutre', 'facturation-nouvelle'],
  ['director', 'rib', 'creche-rib'],
  ['director', 'iban', 'creche-rib'],
  ['staff', 'biberon', 'journal-bottle'],
  ['staff', 'checkin', 'pointage'],
  ['staff', 'sieste', 'sieste'],
  ['parent', 'profil', 'profil-parent'],
  ['parent', 'payer', 'parent-factures'],
  ['parent', 'فواتيري', 'parent-factures'],
  ['director', 'اعلانات', 'annonces'],
])('%s typing "%s" finds %s first', (role, query, id) => {
  expect(find(role, query)[0]).toBe(id);
});

test('a role never finds what another one sees, and nonsense finds nothing', () => {
  expect(find('staff', 'facture')).not.toContain('facturation');
  expect(find('parent', 'journal')).not.toContain('journal');
  expect(find('director', 'zzqxw')).toEqual([]);
  // The query is a lone Arabic vowel mark between spaces. `normalize` removes the mark before it
  // trims, which leaves an empty text, and `runSearch` answers that with nothing.
  expect(find('director', ' \u064e ')).toEqual([]);
});

test('parents who see no billing are not led to it', () => {
  const engine = buildSearchEngine('parent', (key) => key, false);
  expect(idsOf(runSearch(engine, 'facture'))).not.toContain('parent-factures');
  // The recent id is not among this engine's items and is dropped. The empty section of recents
  // then disappears, so the first section holds the suggestions, without their first entry, which
  // is the billing one.
  const [first] = searchSections(engine, 'parent', '', ['parent-factures']);
  expect(idsOf(first!.data)).toEqual(SEARCH_SUGGESTIONS.parent.slice(1));
});

test('an Arabic title is found without its hamza', () => {
  const engine = engineOf('director', 'ar');
  // Picks whichever title has a hamza on an alif, so the test does not depend on one particular
  // entry.
  const hamza = engine.items.find((item) => /[أإ]/.test(item.title))!;
  const typed = hamza.title.replace(/[أإ]/g, 'ا');
  expect(runSearch(engine, typed)[0]).toBe(hamza);
});

test('results stand in groups, that of the best result first', () => {
  const engine = engineOf('director');
  const results = runSearch(engine, 'cantine');
  const sections = searchSections(engine, 'director', 'cantine', ['parents']);
  expect(sections[0]!.key).toBe(results[0]!.entry.group);
  expect(sections.flatMap((section) => section.data)).toHaveLength(results.length);
  for (const { key, data } of sections) {
    expect(data).toEqual(results.filter((item) => item.entry.group === key));
  }
});

// Recents and suggestions share 7 rows. Two recents leave 7 - 2 = 5 rows for the six suggestions;
// one recent that is itself a suggestion leaves 6 - 1 = 5. Ids that the director's engine does not
// know take up no row. Eight recents are all shown, and the room for suggestions stops at 0
// instead of becoming -1.
test.each([
  [[], 0, 6],
  [['facturation-nouvelle'], 1, 5],
  [['garde', 'langue'], 2, 5],
  [['garde', 'not-there-any-more', 'parent-factures'], 1, 6],
  [[...SEARCH_SUGGESTIONS.director], 6, 0],
  [SEARCH_INDEX.slice(8, 16).map((entry) => entry.id), 8, 0],
])('before typing, with the recents %j', (recents, recentRows, suggestedRows) => {
  const sections = searchSections(engineOf('director'), 'director', '  ', recents);
  const rows = (key: string) => sections.find((section) => section.key === key)?.data.length ?? 0;
  expect([rows('recents'), rows('suggestions')]).toEqual([recentRows, suggestedRows]);
});

test('the last eight choices are kept for each user, each once', async () => {
  // The second "c" moves to the front instead of being added, so there are still eight ids; "i" is
  // the ninth and pushes out "a", the oldest.
  for (const id of ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'c', 'i']) await pushRecent('u1', id);
  expect(await getRecents('u1')).toEqual(['i', 'c', 'h', 'g', 'f', 'e', 'd', 'b']);
  await pushRecent('', 'x');
  expect(await storage.getItem('search_recents_anon')).toBe('["x"]');
  await clearRecents('u1');
  expect(await getRecents('u1')).toEqual([]);
  await storage.setItem('search_recents_u1', '["a", 1, null]');
  expect(await getRecents('u1')).toEqual(['a']);
  await storage.setItem('search_recents_u1', 'not JSON');
  expect(await getRecents('u1')).toEqual([]);
});
