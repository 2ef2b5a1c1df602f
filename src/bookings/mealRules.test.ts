/*
 * Tests the rules for booking lunches: how a week stands, whether a day can be booked, what holds
 * without the server's context, and how an error is worded. The week cases lay a few changed
 * fields over one shared context, turn it into rules with mealRules and hand these to weekOf.
 * Dates are year-first strings, so comparing them as text puts them in order.
 */
import type { CantineBookingContext } from '@/data/canteen';

import { isBookable, mealErrorText, mealRules, weekOf } from './mealRules';

/**
 * Nothing here stands in the way of the week of 14 June: it is open, late enough and inside the
 * year, so a case shows the effect of the fields it changes.
 */
const context: CantineBookingContext = {
  lunch_subscriber: false,
  subscriptions: [],
  day_enabled: true,
  week_enabled: true,
  day_price: 30,
  week_price: 130,
  auto_confirm: true,
  billing_visible: true,
  open_days: [1, 2, 3, 4, 5],
  min_parent_date: '2027-06-08',
  deadline: '24h',
  student_active: true,
  year_start: '2026-09-01',
  year_end: '2027-06-23',
  week_bookings: [],
};
/**
 * Confirmed, unpaid and starting on the Monday. Where a case empties the days, the Monday itself
 * is compared with min_parent_date.
 */
const week = {
  id: 'w',
  week_start: '2027-06-14',
  status: 'confirmee',
  days: ['2027-06-14', '2027-06-15'],
  price: 120,
  invoice_id: 'i',
  invoice_status: 'en_attente',
} as const;
const MONDAY = '2027-06-14';

/**
 * The end of the title, the changed fields, the days already booked and the expected state.
 * Whatever the last object leaves out is not checked.
 */
type Case = [
  string,
  Partial<CantineBookingContext>,
  string[],
  string,
  { days?: number; cancellable?: boolean }?,
];
// The order of the checks shows where two reasons meet: an existing booking wins even with no open
// day, and 'delai' wins over a lunch already held on the 17th. A request still waiting can be
// cancelled even though its week is before min_parent_date.
test.each<Case>([
  ['is free', {}, [], 'libre', { days: 5, cancellable: false }],
  ['counts an open Saturday', { open_days: [1, 6] }, [], 'libre', { days: 2 }],
  ['ends with the year', { year_end: '2027-06-15' }, [], 'libre', { days: 2 }],
  ['lies outside the year', { year_end: '2027-06-11' }, [MONDAY], 'fermee', { days: 0 }],
  ['has no open day', { open_days: [] }, [], 'fermee'],
  ['comes too soon', { min_parent_date: '2027-06-15' }, ['2027-06-17'], 'delai'],
  ['holds a lunch already', {}, ['2027-06-17'], 'conflit'],
  [
    'is booked',
    { week_bookings: [{ ...week, days: [...week.days] }], open_days: [] },
    [MONDAY],
    'confirmee',
    { cancellable: true },
  ],
  [
    'is paid',
    { week_bookings: [{ ...week, days: [], invoice_status: 'paye' }] },
    [],
    'confirmee',
    { cancellable: false },
  ],
  [
    'has begun',
    { week_bookings: [{ ...week, days: [] }], min_parent_date: '2027-06-15' },
    [],
    'confirmee',
    { cancellable: false },
  ],
  [
    'is asked for',
    { week_bookings: [{ ...week, days: [], status: 'en_attente' }], min_parent_date: '2027-07-01' },
    [],
    'en_attente',
    { cancellable: true },
  ],
])('a week that %s', (_, changes, booked, state, { days, cancellable } = {}) => {
  const shown = weekOf(mealRules({ ...context, ...changes }, null, false), MONDAY, booked);
  expect(shown.state).toBe(state);
  if (days !== undefined) expect(shown.days).toHaveLength(days);
  if (cancellable !== undefined) expect(shown.cancellable).toBe(cancellable);
});

test('a day is booked once, on an open day and in time', () => {
  const rules = mealRules(context, null, false);
  // The 7th is too early, the 9th is taken and the 12th is a Saturday; the 8th passes because the
  // earliest date itself is allowed.
  const bookable = ['2027-06-07', '2027-06-08', '2027-06-09', '2027-06-12'].filter((day) =>
    isBookable(rules, day, ['2027-06-09']),
  );
  expect(bookable).toEqual(['2027-06-08']);
});

test('without the server’s account the settings tell of single days only', () => {
  const settings = {
    cantine_occasionnel_prix: 25,
    cantine_reservation_deadline: '24h',
    cantine_auto_confirm: false,
    cantine_menu_mode: 'tableau',
    cantine_occasional_enabled: true,
  };
  const picked = (rules: ReturnType<typeof mealRules>) => [
    rules.dayEnabled,
    rules.weekEnabled,
    rules.dayPrice,
    rules.autoConfirm,
  ];
  expect(picked(mealRules(null, settings, false))).toEqual([true, false, 25, false]);
  // A lunch subscriber can book nothing, yet the price is still told.
  expect(picked(mealRules(null, settings, true))).toEqual([false, false, 25, false]);
  expect(picked(mealRules(null, null, false))).toEqual([true, false, null, true]);
  // A price of nothing is a price.
  expect(picked(mealRules({ ...context, day_price: 0 }, settings, false))[2]).toBe(0);
});

// An empty message gets the general text without being looked up.
test.each([
  ['DEADLINE: trop tard', 'Le délai de réservation est dépassé pour cette semaine.'],
  ['', 'Erreur lors de la réservation'],
])('%p reads %p', (message, text) => expect(mealErrorText(message)).toBe(text));
