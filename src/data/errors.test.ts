import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

import { speak } from '@/i18n';

import { errorText } from './errors';

afterEach(() => speak('fr'));

test('every refusal of the backend is worded in both languages', async () => {
  const folder = join(__dirname, '../../supabase/migrations');
  const sql = readdirSync(folder).map((file) => readFileSync(join(folder, file), 'utf8'));
  const refusals = sql.join().matchAll(/(?:refuse\(\s*|raise exception )'([A-Z][A-Z_]+)[':]/g);
  const codes = [...new Set([...refusals].map(([, code]) => code))];
  expect(codes.length).toBeGreaterThan(50);
  for (const language of ['fr', 'ar'] as const) {
    await speak(language);
    expect(codes.filter((code) => errorText(`${code}: ?`) === '?')).toEqual([]);
  }
});

test("a screen's own words come first", () => {
  const refused = 'ACCESS_DENIED: Action non autorisée';
  expect(errorText(refused, 'enfant.archiveErr_')).toBe('Réservé à la direction.');
  expect(errorText(refused)).toBe('Action non autorisée');
});
