/*
 * Pins the school's totals over several groups of families: 2000 invoiced with 500 outstanding is
 * 75 % recovered, and nothing invoiced counts as 100 %.
 */
import { schoolBalance } from './familyBalances';

test('the recovered share is what is no longer owed of all that was invoiced', () => {
  const total = (families: number, total_invoiced: number, outstanding: number) => ({
    families,
    total_invoiced,
    outstanding,
  });
  expect(schoolBalance([total(2, 1000.1, 0), total(1, 999.9, 500)])).toEqual({
    families: 3,
    outstanding: 500,
    recovered: 75,
  });
  expect(schoolBalance([])).toEqual({ families: 0, outstanding: 0, recovered: 100 });
});
