/*
 * Checks the way from a choice in the form to the invoice that is sent: prices, free months,
 * reductions, rounding and due date. The tests share one `basis` and replace single fields of it.
 * Its ten months, with terms of three and semesters of five, decide which duration a number of
 * chosen months stands for, and so which reductions apply.
 */
import type { Reduction } from '@/data/fees';

import {
  dueDate,
  familyReductions,
  firstMonths,
  type InvoiceBasis,
  type InvoiceChoice,
  invoiceOf,
  serviceOptions,
  settled,
  wizardTotals,
} from './newInvoice';

/**
 * By default 10% chosen by hand, for any duration and any service; each test names only what
 * differs.
 */
const reduction = (id: string, fields: Partial<Reduction>): Reduction => ({
  id,
  school_id: 'school',
  name: id,
  type: 'pourcentage',
  value: 10,
  is_auto: false,
  is_active: true,
  cumul_rule: 'cumul',
  icon: null,
  applies_to: [],
  applies_to_duration: 'tous',
  min_children: 1,
  created_at: '',
  ...fields,
});

/**
 * The service priced at 0 must not be offered at all.
 */
const FEES: [id: string, frequency: string, price: number, halfDay?: number][] = [
  ['École', 'mensuel', 1500, 900],
  ['Repas', 'mensuel', 500],
  ['Bus', 'mensuel', 99.9],
  ['Dossier', 'annuel', 1000],
  ['Assurance', 'annuel', 200],
  ['Gratuit', 'mensuel', 0],
];

/**
 * Each fee has a price for another level too, placed first: a lookup that forgot the level would
 * find 9999.
 */
const basis: InvoiceBasis = {
  child: { day_mode: null, class: { level: { name: 'PS' } } },
  feeTypes: [...FEES.map(([id, frequency]) => ({ id, name: id, frequency }))],
  levelFees: FEES.flatMap(([fee_type_id, , amount_mad, amount_mad_demi = null]) => [
    { fee_type_id, amount_mad: 9999, amount_mad_demi: null, levels: { name: 'GS' } },
    { fee_type_id, amount_mad, amount_mad_demi, levels: { name: 'PS' } },
  ]),
  reductions: [
    reduction('A', {}),
    reduction('B', {
      type: 'fixe',
      value: 150,
      cumul_rule: 'meilleure_seule',
      applies_to: ['École', 'Repas'],
      applies_to_duration: 'trimestriel',
    }),
    reduction('C', { value: 5, cumul_rule: 'meilleure_seule', applies_to: ['École'] }),
    reduction('D', { value: 100, applies_to_duration: 'annuel' }),
  ],
  months: [9, 10, 11, 12, 1, 2, 3, 4, 5, 6].map(
    (month) => `${month > 8 ? 2025 : 2026}-${String(month).padStart(2, '0')}`,
  ),
  lengths: { trimester_months: 3, semester_months: 5 },
  invoiced: {},
};

const choose = (choice: Partial<InvoiceChoice>): InvoiceChoice => ({
  services: [],
  months: [],
  reductions: [],
  settledFor: null,
  ...choice,
});
/**
 * Out of order, so a sorted period and range show that `invoiceOf` sorts the months itself.
 */
const AUTUMN = ['2025-11', '2025-09', '2025-10'];

test('a term with three reductions, two of which only count as the better one', () => {
  const choice = choose({
    services: ['École', 'Repas', 'Dossier'],
    months: AUTUMN,
    reductions: ['A', 'B', 'C', 'D'],
  });
  // Per month A takes 150 off École and 50 off Repas. B's 150 is shared by price, 112.5 and 37.5,
  // and beats C's 75 on École. That is 262.5 + 87.5 = 350, or 1050 for three months, out of 7000.
  // D is for whole years and does not count.
  expect(wizardTotals(basis, choice)).toMatchObject({ reduction: 1050, total: 5950 });

  const covered = ['2025-09', '2025-10', '2025-11'];
  const span = '1 sept. 2025 → 30 nov. 2025';
  // Each line names A alone, the first applied reduction that covers it, though B lowers the
  // amount as well.
  expect(invoiceOf(basis, choice, '2025-09-28')).toEqual({
    period: '2025-09',
    due_date: '2025-09-28',
    // The lines' reductions are whole dirhams: 787.5 and 262.5 are both rounded up.
    total_mad: 5949,
    lines: [
      ['École', `École — ${span}`, 4500, 788, 'A', covered],
      ['Repas', `Repas — ${span}`, 1500, 263, 'A', covered],
      ['Dossier', 'Dossier', 1000, 0, null, []],
    ].map(
      ([
        fee_type_id,
        description,
        amount_mad,
        reduction_amount,
        reduction_id,
        covered_periods,
      ]) => ({
        fee_type_id,
        description,
        amount_mad,
        reduction_amount,
        reduction_id,
        covered_periods,
      }),
    ),
  });
});

// The 28th of December is past on the 29th, so the due date moves into the next year.
test('yearly fees alone have no month and no reduction', () => {
  const choice = choose({ services: ['Assurance'], reductions: ['A'] });
  expect(invoiceOf(basis, choice, '2025-12-29')).toMatchObject({
    period: null,
    due_date: '2026-01-28',
    total_mad: 200,
    lines: [{ description: 'Assurance', reduction_amount: 0, covered_periods: [] }],
  });
});

// Twice 70% is cut to the price of 99.9. Rounded to whole dirhams that would be 100, more than the
// line costs, so `invoiceOf` caps it again at the line's total.
test('reductions take no more than the price, also when it has centimes', () => {
  const free = {
    ...basis,
    reductions: [reduction('A', { value: 70 }), reduction('E', { value: 70 })],
  };
  const choice = choose({ services: ['Bus'], months: ['2025-09'], reductions: ['A', 'E'] });
  expect(wizardTotals(free, choice).total).toBe(0);
  expect(invoiceOf(free, choice, '2025-09-01')).toMatchObject({
    total_mad: 0,
    lines: [{ amount_mad: 99.9, reduction_amount: 99.9 }],
  });
  // `toBe` compares exactly, so 3 × 99.9 has to arrive rounded to centimes.
  expect(invoiceOf(free, { ...choice, months: AUTUMN }, '2025-09-01').lines[0]?.amount_mad).toBe(
    299.7,
  );
});

test('services cost what the level pays, half a day less, and are paid once a year', () => {
  const prices = (over: Partial<InvoiceBasis>) =>
    serviceOptions({ ...basis, ...over }).map((one) => [
      one.description,
      one.amount,
      one.alreadyPaid,
    ]);
  // Only a yearly fee counts as already paid: École has an invoiced month too, but can be billed
  // for others. An empty list means not invoiced.
  expect(prices({ invoiced: { Dossier: ['2025-09'], Assurance: [], École: ['2025-09'] } })).toEqual(
    [
      ['École', 1500, false],
      ['Repas', 500, false],
      ['Bus', 99.9, false],
      ['Dossier', 1000, true],
      ['Assurance', 200, false],
    ],
  );
  // Repas has no half-day price, so it keeps its full price and plain name.
  const half = { day_mode: 'demi', class: { level: { name: 'PS' } } };
  expect(prices({ child: half }).slice(0, 2)).toEqual([
    ['École (demi-journée)', 900, false],
    ['Repas', 500, false],
  ]);
});

// École alone skips October; with Repas, September is taken too, so November comes first. Asking
// for ten months gives the nine that are free.
test('a shortcut takes the first months that no chosen service has been invoiced for', () => {
  const some = { ...basis, invoiced: { École: ['2025-10'], Repas: ['2025-09'] } };
  const months = (services: string[], count: number) =>
    firstMonths(some, choose({ services }), count);
  expect(months(['École'], 3)).toEqual(['2025-09', '2025-11', '2025-12']);
  expect(months(['École', 'Repas'], 1)).toEqual(['2025-11']);
  expect(months(['École'], 10)).toHaveLength(9);
});

// `settledFor` carries the state from step to step, so each choice must be built on the one
// before.
test('a duration brings its reductions once and drops those of the former one', () => {
  const alone = settled(basis, choose({ reductions: ['A'] }));
  expect(alone.reductions).toEqual(['A']);

  // Three months bring B; A stays because it suits any duration.
  const term = settled(basis, { ...alone, services: ['École'], months: AUTUMN });
  expect(term.reductions).toEqual(['A', 'B']);

  // Another service leaves the duration as it was, so the choice made by hand stands and A and B
  // do not come back.
  const byHand = settled(basis, { ...term, reductions: ['C'], services: ['École', 'Repas'] });
  expect(byHand.reductions).toEqual(['C']);

  // The whole year brings D and keeps C, which suits any duration.
  const year = settled(basis, { ...byHand, months: basis.months });
  expect(year.reductions).toEqual(['C', 'D']);
});

// The others fall out for needing three children, for being tied to whole years, and for not being
// automatic.
test('a family gets by itself what is meant for its number of children', () => {
  const all = [
    reduction('Fratrie', { is_auto: true, min_children: 2 }),
    reduction('Grande fratrie', { is_auto: true, min_children: 3 }),
    reduction('Année', { is_auto: true, applies_to_duration: 'annuel' }),
    reduction('Personnel', {}),
  ];
  expect(familyReductions(all, 2).map(({ id }) => id)).toEqual(['Fratrie']);
});

// The 28th itself still counts as not past. From 31 January, `addMonths` stops at the end of
// February instead of running into March, so no month is skipped.
test.each([
  [['2025-10', '2025-09'], '2025-09-28', '2025-09-28'],
  [['2025-10', '2025-09'], '2025-09-29', '2025-10-28'],
  [['2025-09'], '2026-01-31', '2026-02-28'],
  [[], '2025-12-28', '2025-12-28'],
  [[], '2025-12-29', '2026-01-28'],
])('%j, invoiced on %s, is due on %s', (months, today, due) => {
  expect(dueDate(months, today)).toBe(due);
});
