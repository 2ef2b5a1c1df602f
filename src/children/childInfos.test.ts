/*
 * Checks that accents, capitals and extra blanks don't matter, while blanks alone match nothing.
 */
import { isNamedSo } from './childInfos';

test.each([
  ['  aïcha ', 'Aïcha', true],
  ['AICHA', 'Aïcha', true],
  ['fatima  zahra', 'Fatima Zahra', true],
  ['Aich', 'Aïcha', false],
  ['   ', ' ', false],
])('"%s" typed for "%s"', (typed, firstName, same) => {
  expect(isNamedSo(typed, firstName)).toBe(same);
});
