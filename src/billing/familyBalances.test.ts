import { familyState, schoolBalance } from './familyBalances';

const family = (total_invoiced: number, total_paid: number) => ({
  total_invoiced,
  total_paid,
  balance: total_invoiced - total_paid,
});

test.each([
  [0, 0, 'a_jour'],
  [1000, 1000, 'a_jour'],
  [1000, 1200, 'a_jour'],
  [1000, 1, 'partiel'],
  [1000, 0, 'impaye'],
])('invoiced %i and paid %i: %s', (invoiced, paid, state) => {
  expect(familyState(family(invoiced, paid))).toBe(state);
});

test("one family's credit pays no other family's debt", () => {
  expect(schoolBalance([family(1000, 1500), family(1000, 500)])).toEqual({
    outstanding: 500,
    recovered: 75,
  });
  expect(schoolBalance([])).toEqual({ outstanding: 0, recovered: 100 });
});
