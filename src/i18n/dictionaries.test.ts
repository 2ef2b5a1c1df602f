/*
 * Compares the French and Arabic dictionaries by flattened key. It catches what the types cannot
 * see: blank texts and placeholders that differ between twins.
 */
import { ar } from './ar';
import { flatten } from './flatten';
import { fr } from './fr';

const french = flatten(fr);
const arabic = flatten(ar);

const FORM = /_(zero|one|two|few|many|other)$/;
/**
 * The set and the sort make repeats and word order irrelevant. A text without placeholders gives
 * `null`, which becomes an empty list.
 */
const placeholders = (text: string) => [...new Set(text.match(/{{\w+}}/g))].sort();

/** The French text that an Arabic one translates: Arabic has more plural forms. */
const twin = (key: string) =>
  french[key] ?? french[key.replace(FORM, '_other')] ?? french[key.replace(FORM, '')] ?? '';

test('no text is empty', () => {
  const empty = Object.entries({ ...french, ...arabic }).filter(([, text]) => !text.trim());
  expect(empty).toEqual([]);
  // Lists French keys that have no Arabic text. The reverse is allowed, since Arabic has more
  // forms.
  expect(Object.keys(french).filter((key) => !arabic[key])).toEqual([]);
});

test('an Arabic text has the placeholders of its French twin; zero, one and two may be said in words', () => {
  const differing = Object.entries(arabic).filter(([key, text]) => {
    const given = placeholders(text);
    const expected = placeholders(twin(key));
    // `sentCount_two` says "two" in words, so `{{count}}` is dropped from what is expected; any
    // other missing placeholder still fails.
    const inWords = /_(zero|one|two)$/.test(key) && !given.includes('{{count}}');
    return String(given) !== String(expected.filter((name) => !inWords || name !== '{{count}}'));
  });
  expect(differing).toEqual([]);
});
