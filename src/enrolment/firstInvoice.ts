import { dueDate } from '@/billing/newInvoice';
import { getSchoolMonths, monthKey } from '@/billing/invoiceMonths';
import {
  type FeeType,
  fetchFeeTypes,
  fetchLevelFees,
  fetchReductions,
  type LevelFee,
  type Reduction,
} from '@/data/fees';
import {
  type BillingDuration,
  computeInvoiceTotal,
  fetchPeriodLengths,
  type PeriodLengths,
  reductionEligible,
} from '@/data/invoiceComputation';
import type { NewInvoiceLine } from '@/data/invoices';
import { mapped } from '@/data/result';
import { fetchSchoolYears } from '@/data/schoolYears';

/** What a school asks for, and in which year. */
export type Prices = {
  feeTypes: FeeType[];
  levelFees: LevelFee[];
  /** The active ones. */
  reductions: Reduction[];
  lengths: PeriodLengths;
  /** Null for a school without an active one, which cannot invoice. */
  year: { start_date: string; end_date: string } | null;
};

export const fetchPrices = (schoolId: string) => ({
  feeTypes: fetchFeeTypes(schoolId),
  levelFees: fetchLevelFees(schoolId),
  reductions: fetchReductions(schoolId),
  lengths: fetchPeriodLengths(schoolId),
  year: mapped(
    fetchSchoolYears(schoolId),
    (years) => years.find(({ status }) => status === 'active') ?? null,
  ),
});

export type Duration = Exclude<BillingDuration, 'custom'>;
export const DURATIONS = {
  mensuel: 'home.mensuel',
  trimestriel: 'home.trimestriel',
  semestriel: 'home.semestriel',
  annuel: 'home.annuel',
} as const satisfies Record<Duration, string>;

/** For an estimate while the school has no active year. */
const USUAL_YEAR = { start_date: '2025-09-01', end_date: '2026-07-15' };

/** Written "2025-09", twelve at most. */
export function yearPeriods({ year }: Pick<Prices, 'year'>) {
  const { start_date, end_date } = year ?? USUAL_YEAR;
  return getSchoolMonths(start_date, end_date).slice(0, 12).map(monthKey);
}

/** How many months are paid at once. */
export const monthsOf = (duration: Duration, prices: Pick<Prices, 'year' | 'lengths'>) =>
  ({
    mensuel: 1,
    trimestriel: prices.lengths.trimester_months,
    semestriel: prices.lengths.semester_months,
    annuel: yearPeriods(prices).length,
  })[duration] || 1;

export const eligibleReductions = ({ reductions }: Prices, duration: Duration) =>
  reductions.filter((one) => reductionEligible(one.applies_to_duration, duration));

export type Billed = {
  /** Fee types, in the order in which they were chosen. */
  services: string[];
  levelId: string | null;
  duration: Duration;
  /** Those chosen, eligible or not. */
  reductions: readonly string[];
};

export function computed({ services, levelId, duration, reductions }: Billed, prices: Prices) {
  const applied = eligibleReductions(prices, duration).filter(({ id }) => reductions.includes(id));
  const sums = computeInvoiceTotal({
    selectedFees: services,
    feeTypes: prices.feeTypes,
    levelFees: prices.levelFees,
    levelId: levelId ?? '',
    durMonths: monthsOf(duration, prices),
    activeReductions: applied,
  });
  return { ...sums, applied };
}

/**
 * What each reduction takes off, the largest first: one that a better one shuts out takes nothing.
 * Together they are the whole reduction.
 */
export function takenOff(billed: Billed, prices: Prices) {
  const off = (reductions: readonly string[]) =>
    computed({ ...billed, reductions }, prices).totalReduction;
  const ranked = computed(billed, prices)
    .applied.map(({ id, name }) => ({ id, name, alone: off([id]) }))
    .sort((one, other) => other.alone - one.alone);
  const ids = ranked.map(({ id }) => id);
  return ranked
    .map(({ id, name }, index) => ({
      id,
      name,
      amount: off(ids.slice(0, index + 1)) - off(ids.slice(0, index)),
    }))
    .filter(({ amount }) => amount > 0);
}

/** The months from this one on, or the year's first ones when it is over. */
function coveredPeriods(duration: Duration, prices: Prices, thisMonth: string) {
  const periods = yearPeriods(prices);
  if (duration === 'annuel') return periods;
  const first = Math.max(
    0,
    periods.findIndex((period) => period >= thisMonth),
  );
  return periods.slice(first, first + monthsOf(duration, prices));
}

/** What a child who joins is billed at once; null when there is nothing to bill. */
export function firstInvoice(billed: Billed, prices: Prices, today: string) {
  const { lines, total } = computed(billed, prices);
  if (!prices.year || lines.length === 0) return null;
  const thisMonth = today.slice(0, 7);
  const covered = coveredPeriods(billed.duration, prices, thisMonth);
  return {
    lines: lines.map(({ frequency, ...line }): NewInvoiceLine => ({
      ...line,
      covered_periods: frequency === 'mensuel' ? covered : [],
    })),
    total,
    period: covered[0] ?? thisMonth,
    dueDate: dueDate([], today),
  };
}
