/*
 * Checks the invoice arithmetic and the labels that go with it, against figures worked out by
 * hand. One fixed price list feeds the invoice cases, and small builders make the reductions, so
 * that a case only states what differs. The expected lines show rounded amounts, while the totals
 * show what is left unrounded.
 */
import {
  billingDuration,
  calcReductionAmount,
  computeInvoiceTotal,
  formatPeriodRange,
} from './invoiceComputation';

type Input = Parameters<typeof computeInvoiceTotal>[0];
type Reduction = Input['activeReductions'][number];

/**
 * Gratuit has no price to bill and Autre has a frequency that is neither annual nor monthly, so
 * both must yield no line.
 */
const FEES: [id: string, frequency: string, price: number][] = [
  ['Inscription', 'annuel', 1000],
  ['Assurance', 'annuel', 200],
  ['Scolarité', 'mensuel', 1500],
  ['Cantine', 'mensuel', 500],
  ['Sortie', 'annuel', 300],
  ['Photo', 'annuel', 300],
  ['Livre', 'annuel', 300],
  ['Gratuit', 'annuel', 0],
  ['Autre', 'unique', 100],
  ['Bus', 'mensuel', 99.5],
];

const fixed = (id: string, value: number, ...applies_to: string[]): Reduction => ({
  id,
  type: 'fixe',
  value,
  cumul_rule: 'cumul',
  applies_to,
});
/**
 * Only the type differs from a fixed one, so it also adds up with the others unless best changes
 * its rule.
 */
const percent = (id: string, value: number, ...applies_to: string[]): Reduction => ({
  ...fixed(id, value, ...applies_to),
  type: 'pourcentage',
});
const best = (reduction: Reduction): Reduction => ({ ...reduction, cumul_rule: 'meilleure_seule' });

/**
 * Each fee also has a price of 9999 at another level, listed first: a lookup that forgot the level
 * would pick it and spoil the sums.
 */
const compute = (selectedFees: string[], durMonths: number, activeReductions: Reduction[]) =>
  computeInvoiceTotal({
    selectedFees,
    feeTypes: FEES.map(([id, frequency]) => ({ id, name: id, frequency })),
    levelFees: FEES.flatMap(([fee_type_id, , amount_mad]) => [
      { fee_type_id, level_id: 'GS', amount_mad: 9999 },
      { fee_type_id, level_id: 'PS', amount_mad },
    ]),
    levelId: 'PS',
    durMonths,
    activeReductions,
  });

test('a term with four reductions, two of which only count as the better one', () => {
  const invoice = compute(['Scolarité', 'Inscription', 'Cantine', 'Assurance'], 3, [
    fixed('R1', 300),
    percent('R2', 10, 'Scolarité'),
    best(percent('R3', 5)),
    best(fixed('R4', 100, 'Cantine')),
  ]);
  // For Scolarité, R1 gives 300 × 1500 / 2000 = 225 a month, R2 gives 150 and R3 75, so 450 × 3 =
  // 1350. For Cantine, R1 gives 75 and the better of R3 (25) and R4 (100) counts, so 175 × 3 =
  // 525. Annual lines come first although Scolarité was chosen first.
  expect(
    invoice.lines.map((line) => [
      line.description,
      line.amount_mad,
      line.reduction_amount,
      line.reduction_id,
    ]),
  ).toEqual([
    ['Inscription', 1000, 300, 'R1'],
    ['Assurance', 200, 60, 'R1'],
    ['Scolarité × 3', 4500, 1350, 'R1'],
    ['Cantine × 3', 1500, 525, 'R1'],
  ]);
  expect(invoice).toMatchObject({
    totalBeforeReduction: 7200,
    totalReduction: 2235,
    total: 4965,
    breakdown: {
      annualTotal: 1200,
      monthlyTotal: 6000,
      annualReduction: 360,
      monthlyReduction: 1875,
    },
  });
});

// Each row gives the fees, the months, the reductions, then the amount and reduction of each line,
// and the total. In the capped row, 60 % of 200 is 120, and 150 more would make 270, so the line
// stops at 200.
test.each<[what: string, string[], number, Reduction[], lines: number[][], total: number]>([
  ['nothing chosen', [], 3, [fixed('R', 100)], [], 0],
  ['fees without a price, a type or a known frequency', ['Gratuit', 'Rien', 'Autre'], 1, [], [], 0],
  [
    'thirds of a fixed reduction, each rounded',
    ['Sortie', 'Photo', 'Livre'],
    1,
    [fixed('R', 100)],
    [
      [300, 33],
      [300, 33],
      [300, 33],
    ],
    801,
  ],
  [
    'never more than the fee',
    ['Assurance'],
    1,
    [percent('R1', 60), fixed('R2', 150)],
    [[200, 200]],
    0,
  ],
  ['a fixed reduction counts every month', ['Cantine'], 3, [fixed('R', 50)], [[1500, 150]], 1350],
  [
    'the total keeps the centimes that the line rounds away',
    ['Bus'],
    1,
    [percent('R', 10)],
    [[100, 10]],
    89.5,
  ],
  [
    'a fee chosen twice counts twice',
    ['Sortie', 'Sortie'],
    1,
    [fixed('R', 100)],
    [
      [300, 50],
      [300, 50],
    ],
    500,
  ],
])('%s', (_what, fees, months, reductions, lines, total) => {
  const invoice = compute(fees, months, reductions);
  expect(invoice.lines.map((line) => [line.amount_mad, line.reduction_amount])).toEqual(lines);
  expect(invoice.total).toBe(total);
});

// One month of a one-month year is annual because the whole year is tested first. A year length of
// 0 switches that test off.
test.each([
  [12, 12, 'annuel'],
  [1, 1, 'annuel'],
  [1, 10, 'mensuel'],
  [3, 0, 'trimestriel'],
  [5, 10, 'semestriel'],
  [6, 10, 'custom'],
])('%i months of a year of %i are "%s"', (months, yearMonths, duration) => {
  expect(billingDuration(months, yearMonths)).toBe(duration);
});

test('a reduction of one sum: a fixed one stops there, a percentage does not', () => {
  expect(calcReductionAmount(200, { type: 'fixe', value: 500 })).toBe(200);
  expect(calcReductionAmount(200, { type: 'pourcentage', value: 150 })).toBe(300);
});

// The months may come unsorted, and the last day follows the calendar, as 29 February 2024 shows.
// Arabic turns the arrow round.
test.each([
  [[], 'fr', ''],
  [['2026-02'], 'fr', 'Février 2026'],
  [['2025-11', '2025-09', '2025-10'], 'fr', '1 sept. 2025 → 30 nov. 2025'],
  [['2024-01', '2024-02'], 'fr', '1 janv. 2024 → 29 févr. 2024'],
  [['2026-07'], 'ar', 'يوليوز 2026'],
  [['2025-12', '2026-08'], 'ar-MA', '1 دجنبر 2025 ← 31 غشت 2026'],
])('%j in %s', (periods, language, label) => {
  expect(formatPeriodRange(periods, language)).toBe(label);
});
