/*
 * Checks what a child who joins is billed at once: which months the first invoice covers, when it
 * is due, what it adds up to, and how the total splits over several reductions. One fixed price
 * list and one request that varies by duration feed the cases, and a case that needs other prices
 * spreads a changed copy of them. The present day is passed in as text, so the results do not
 * depend on the clock.
 */
import type { FeeType, LevelFee, Reduction } from '@/data/fees';

import { type Duration, firstInvoice, type Prices, takenOff } from './firstInvoice';

/**
 * The year runs from September to July, eleven months. The reduction applies to the school fee and
 * to the yearly duration alone.
 */
const prices: Prices = {
  feeTypes: [
    { id: 'insurance', name: 'Assurance', frequency: 'annuel', is_custom: false },
    { id: 'school', name: 'Scolarité', frequency: 'mensuel', is_custom: false },
  ] as FeeType[],
  levelFees: [
    { level_id: 'ps', fee_type_id: 'insurance', amount_mad: 200 },
    { level_id: 'ps', fee_type_id: 'school', amount_mad: 1500 },
  ] as LevelFee[],
  reductions: [
    {
      id: 'year',
      type: 'pourcentage',
      value: 10,
      cumul_rule: 'cumul',
      applies_to: ['school'],
      applies_to_duration: 'annuel',
    },
  ] as Reduction[],
  lengths: { trimester_months: 3, semester_months: 5 },
  year: { start_date: '2025-09-01', end_date: '2026-07-15' },
};

/**
 * The yearly reduction is asked for whatever the duration, so a shorter one also shows that an
 * ineligible choice is dropped.
 */
const billed = (duration: Duration) => ({
  services: ['school', 'insurance'],
  levelId: 'ps',
  duration,
  reductions: ['year'],
});

// A day up to the 28th is due on the 28th of its own month, a later one on the 28th of the next. A
// quarter begun in June keeps two months, as the year ends in July. Once the year is over no month
// matches, and the cover starts again from September.
test.each<[string, Duration, string, string[], string]>([
  ['a month', 'mensuel', '2025-10-28', ['2025-10'], '2025-10-28'],
  ['after the 28th', 'trimestriel', '2025-12-31', ['2025-12', '2026-01', '2026-02'], '2026-01-28'],
  ['the end of the year', 'trimestriel', '2026-06-03', ['2026-06', '2026-07'], '2026-06-28'],
  ['before the year', 'mensuel', '2025-08-10', ['2025-09'], '2025-08-28'],
  ['after the year', 'mensuel', '2026-08-10', ['2025-09'], '2026-08-28'],
])('covers the months from the present one on: %s', (_, duration, today, covered, dueDate) => {
  const invoice = firstInvoice(billed(duration), prices, today)!;
  expect(invoice).toMatchObject({ period: covered[0], dueDate });
  // Insurance comes first although school was chosen first, and being yearly it covers no month.
  expect(invoice.lines.map((line) => line.covered_periods)).toEqual([[], covered]);
});

test('a whole year is billed from its first month, with the reductions of that duration alone', () => {
  const year = firstInvoice(billed('annuel'), prices, '2026-02-01')!;
  // 11 months at 1500 make 16500, and 10% of that is 1650.
  expect(year.lines[1]).toMatchObject({ amount_mad: 16500, reduction_amount: 1650 });
  // 200 + 16500 - 1650 = 15050. February does not shorten the year: the period stays September.
  expect(year).toMatchObject({ period: '2025-09', total: 15050 });
  // One month and the insurance, 1500 + 200, with nothing taken off.
  expect(firstInvoice(billed('mensuel'), prices, '2026-02-01')!.total).toBe(1700);
});

test('there is nothing to bill without a school year or a price', () => {
  expect(firstInvoice(billed('mensuel'), { ...prices, year: null }, '2026-02-01')).toBeNull();
  // No fee has a price at this level, so there are no lines.
  expect(firstInvoice({ ...billed('mensuel'), levelId: 'gs' }, prices, '2026-02-01')).toBeNull();
});

test('each reduction takes off what the others leave it, and all add up', () => {
  const reduction = (id: string, value: number, cumul_rule: string) =>
    ({
      id,
      name: id,
      type: 'pourcentage',
      value,
      cumul_rule,
      applies_to: ['school'],
      applies_to_duration: 'tous',
    }) as unknown as Reduction;
  // Alone they take 75, 450 and 150, so the order tried is staff, welcome, sibling.
  const reductions = [
    reduction('sibling', 5, 'meilleure_seule'),
    reduction('staff', 30, 'meilleure_seule'),
    reduction('welcome', 10, 'cumul'),
  ];
  const all = { ...billed('mensuel'), reductions: reductions.map(({ id }) => id) };
  const taken = takenOff(all, { ...prices, reductions });
  // The running reduction goes 0, 450, 600, 600. The sibling one adds nothing beside the better
  // staff one and drops out, while welcome counts 10% of the full 1500, not of what staff leaves.
  expect(taken.map(({ id, amount }) => [id, amount])).toEqual([
    ['staff', 450],
    ['welcome', 150],
  ]);
  expect(firstInvoice(all, { ...prices, reductions }, '2026-02-01')!.total).toBe(1700 - 600);
});
