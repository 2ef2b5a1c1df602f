/*
 * Checks that errors reach a person as readable text in French and Arabic. `written` collects the
 * codes and sentences from the source files themselves, and the tests pass them through
 * `errorText`, so there is no list to keep by hand. The last tests pin single messages and the
 * order in which wordings are tried.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

import { speak, t } from '@/i18n';

import { errorText } from './errors';

// The language is shared by all tests; without this, one that ends in Arabic would change what the
// next reads.
afterEach(() => speak('fr'));

const ROOT = join(__dirname, '../..');

/** What the pattern captures in the files of a folder, once each. */
function written(folder: string, pattern: RegExp) {
  // Takes "errors.ts" but not "errors.test.ts", in subfolders too.
  const files = readdirSync(join(ROOT, folder), { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.(sql|ts)$/.test(file))
    .map((file) => readFileSync(join(ROOT, folder, file), 'utf8'));
  return [...new Set([...files.join('\n').matchAll(pattern)].map(([, text]) => text!))];
}

test('every refusal of the backend is worded in both languages', async () => {
  const codes = [
    ...written('supabase/migrations', /(?:refuse\(\s*|raise exception )'([A-Z][A-Z_]+)[':]/g),
    ...written('supabase/functions', /(?:Refusal\(|answer\({ error: )'([^':]+)/g),
  ];
  // Guards the patterns: if they stopped matching, the empty list would pass every check below.
  expect(codes.length).toBeGreaterThan(60);
  for (const language of ['fr', 'ar'] as const) {
    await speak(language);
    expect(codes.filter((code) => errorText(`${code}: ?`).endsWith('?'))).toEqual([]);
  }
});

test('what data functions say themselves is worded too, in French the contracts as they stand', async () => {
  const contracts = written('src/contracts', /failed\('([^']+)'\)/g);
  expect(contracts).toContain('Contrat déjà signé ou annulé');
  expect(contracts.filter((sentence) => errorText(sentence) !== sentence)).toEqual([]);
  const sentences = [...written('src/data', /failed\('([^']+)'\)/g), ...contracts];
  await speak('ar');
  // In Arabic, a French sentence without an entry in `KNOWN` turns into the general error; only
  // 'pdf error' may do so.
  expect(sentences.filter((sentence) => errorText(sentence) === t('common.error'))).toEqual([
    'pdf error',
  ]);
});

// "out of range for type" is found in `KNOWN` before `ENGINE` is tried; the date's "out of range:"
// reaches `ENGINE`.
test.each([
  ['numeric field overflow', 'Ce nombre est trop grand'],
  ['value "99999999999" is out of range for type integer', 'Ce nombre est trop grand'],
  ['date/time field value out of range: "2026-02-30"', 'Erreur'],
  ['The connection to the database timed out', 'Erreur'],
  ['Database client error. Retrying the connection.', 'Erreur'],
  [
    'For security purposes, you can only request this after 55 seconds.',
    'Trop de tentatives : réessayez dans quelques minutes',
  ],
])('the backend says "%s", a person reads "%s"', (message, read) =>
  expect(errorText(message)).toBe(read),
);

test("a screen's own words come first", () => {
  const refused = 'ACCESS_DENIED: Action non autorisée';
  expect(errorText(refused, 'enfant.archiveErr_')).toBe('Réservé à la direction.');
  expect(errorText(refused)).toBe('Action non autorisée');
});

test('a file that was not taken is told by its name', () => {
  const told = `${t('journal.erreurSauvegarde')} (signature.pdf)`;
  expect(errorText(told)).toBe(told);
});
