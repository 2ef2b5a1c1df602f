/*
 * Pins which typed texts count as a sum: comma and point both mark decimals, while zero, a sign, a
 * unit or a third decimal give null.
 */
import { readAmount } from './amounts';

test.each([
  ['1500', 1500],
  ['1 500', 1500],
  ['150.5', 150.5],
  ['150,50', 150.5],
  ['150,', 150],
  ['0.01', 0.01],
])('a parent who types "%s" declares %d MAD', (typed, amount) => {
  expect(readAmount(typed)).toBe(amount);
});

test.each(['', '0', '0,00', ',5', '-20', '1.500.000', '12,345', '150 MAD', '1e3'])(
  '"%s" is no sum',
  (typed) => {
    expect(readAmount(typed)).toBeNull();
  },
);
