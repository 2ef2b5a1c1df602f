/*
 * Scores sample passwords and checks in the same rows that a password is acceptable exactly when
 * it scores above 1.
 */
import { isAcceptablePassword, passwordRules, passwordStrength } from './passwordRules';

// 'Abcde1😀' looks like seven signs, but its length is 6 + 2 = 8, as the emoji takes two UTF-16
// units; so it passes the length check.
test.each([
  ['Abcdefg1', 2, 'the four checks and nothing more'],
  ['Abcdefghijk1', 3, 'twelve characters'],
  ['Abcde!g1', 3, 'a punctuation sign'],
  ['Éabcdef1', 1, 'an accented capital is no capital'],
  ['ÉAbcdef1', 3, 'an accented letter is a sign beyond the plain ones'],
  ['Abcdefghijklmnop', 1, 'no digit, whatever the length'],
  ['Abcdef1', 1, 'seven characters'],
  ['Abcde1😀', 3, 'an emoji counts as two characters'],
])('%s has strength %d: %s', (password, strength) => {
  expect(passwordStrength(password)).toBe(strength);
  expect(isAcceptablePassword(password)).toBe(strength > 1);
});

test('each check is told by itself', () => {
  expect(passwordRules('abc1')).toEqual({ len: false, upper: false, lower: true, digit: true });
});
