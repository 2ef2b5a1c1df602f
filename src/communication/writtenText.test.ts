/*
 * Checks the reading direction of a written text and the cutting of a line into plain pieces and
 * links.
 */
import { linksIn, readsFromRight } from './writtenText';

test.each([
  ['Bonjour عيد', false],
  ['🎉 عيد مبارك Bonjour', true],
  ['2027 : السنة', true],
  ['À bientôt', false],
])('%s reads from the right: %s', (text, right) => {
  // The fallback is the opposite of what is expected, so a right answer can only come from the
  // letters.
  expect(readsFromRight(text, !right)).toBe(right);
});

test('a text without letters reads like the app', () => {
  expect(readsFromRight('10:30 👍', true)).toBe(true);
});

test('addresses open, without the punctuation after them', () => {
  expect(linksIn('للتفاصيل: https://ecole.ma/fete?a=1&b=2. (voir www.ecole.ma)')).toEqual([
    { text: 'للتفاصيل: ' },
    { text: 'https://ecole.ma/fete?a=1&b=2', link: 'https://ecole.ma/fete?a=1&b=2' },
    { text: '. (voir ' },
    { text: 'www.ecole.ma', link: 'https://www.ecole.ma' },
    { text: ')' },
  ]);
  expect(linksIn('Sans adresse.')).toEqual([{ text: 'Sans adresse.' }]);
});
