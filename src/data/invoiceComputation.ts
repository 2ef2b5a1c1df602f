/*
 * Works out what a child's invoice costs and how its billed months are named. Chosen fees are
 * split into an annual group, billed once, and a monthly group, billed for a number of months;
 * each group prices its fees, takes the reductions off line by line and adds itself up, and the
 * two are then joined. Because fixed reductions are shared out within a group, the two groups
 * never influence each other. The rest classifies a billing length, tests and applies single
 * reductions, and formats periods.
 */
import { format, lastDayOfMonth, parseISO } from 'date-fns';
import { arMA } from 'date-fns/locale/ar-MA';
import { fr } from 'date-fns/locale/fr';

import { i18n } from '@/i18n';

import type { Tables } from './database.types';
import type { Answered } from './result';
import { configGroup } from './schoolConfig';

export type BillingDuration = 'mensuel' | 'trimestriel' | 'semestriel' | 'annuel' | 'custom';

type Priced = { id: string; amount: number };
type Fee = Priced & { name: string };
type ActiveReduction = Pick<
  Tables<'reductions'>,
  'id' | 'type' | 'value' | 'cumul_rule' | 'applies_to'
>;
type ComputedLine = {
  fee_type_id: string;
  description: string;
  amount_mad: number;
  reduction_amount: number;
  reduction_id: string | null;
  frequency: 'annuel' | 'mensuel';
};
export type InvoiceComputation = {
  lines: ComputedLine[];
  totalBeforeReduction: number;
  totalReduction: number;
  total: number;
  breakdown: {
    monthlyTotal: number;
    annualTotal: number;
    monthlyReduction: number;
    annualReduction: number;
  };
};

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);

/**
 * An empty applies_to means that the reduction covers every fee.
 */
export const covers = (reduction: Pick<ActiveReduction, 'applies_to'>, feeId: string) =>
  reduction.applies_to.length === 0 || reduction.applies_to.includes(feeId);

/** What the reductions that cover a fee take off it, among the fees that are billed together. */
export function reductionOf(
  fee: Priced,
  together: readonly Priced[],
  reductions: readonly ActiveReduction[],
): number {
  // One share per reduction, in the same order, since sharesOf looks up the rule of each share by
  // its index. The caller passes only reductions that cover the fee.
  const shares = reductions.map((reduction) => {
    if (reduction.type === 'pourcentage') return (fee.amount * reduction.value) / 100;
    // A fixed reduction is spread over the fees that it covers.
    const base = sum(
      together.filter(({ id }) => covers(reduction, id)).map(({ amount }) => amount),
    );
    // With 300 off fees of 1000 and 200, the base is 1200 and the shares are 250 and 50. The fee
    // itself must be in together with an amount above 0, or the base could be 0.
    return (reduction.value * fee.amount) / base;
  });
  const sharesOf = (rule: string) => shares.filter((_, i) => reductions[i]!.cumul_rule === rule);
  // Shares that add up are summed, and of the others only the largest is added. The 0 keeps
  // Math.max from giving -Infinity when there are none.
  return sum(sharesOf('cumul')) + Math.max(0, ...sharesOf('meilleure_seule'));
}

/** The lines and totals of one child's invoice. `durMonths` months are billed of what is monthly. */
export function computeInvoiceTotal(input: {
  selectedFees: string[];
  feeTypes: Pick<Tables<'fee_types'>, 'id' | 'name' | 'frequency'>[];
  levelFees: Pick<Tables<'level_fees'>, 'fee_type_id' | 'level_id' | 'amount_mad'>[];
  levelId: string;
  durMonths: number;
  activeReductions: ActiveReduction[];
}): InvoiceComputation {
  const group = (frequency: 'annuel' | 'mensuel', times: number) => {
    const fees = input.selectedFees.flatMap((feeId): Fee[] => {
      const type = input.feeTypes.find(({ id }) => id === feeId);
      const price = input.levelFees.find(
        (fee) => fee.fee_type_id === feeId && fee.level_id === input.levelId,
      );
      // Fees of the other group, of an unknown type or without a price above 0 are dropped here,
      // which also keeps the base in reductionOf above 0.
      if (type?.frequency !== frequency || !price || price.amount_mad <= 0) return [];
      return [{ id: feeId, name: type.name, amount: price.amount_mad }];
    });
    // The reduction is worked out for one month, multiplied, capped at the line's amount and only
    // then rounded. Several reductions may have contributed, but reduction_id names just the first
    // that covers the fee.
    const lines = fees.map((fee): ComputedLine => {
      const reductions = input.activeReductions.filter((reduction) => covers(reduction, fee.id));
      const amount = fee.amount * times;
      return {
        fee_type_id: fee.id,
        description: frequency === 'mensuel' ? `${fee.name} × ${times}` : fee.name,
        amount_mad: Math.round(amount),
        reduction_amount: Math.round(Math.min(reductionOf(fee, fees, reductions) * times, amount)),
        reduction_id: reductions[0]?.id ?? null,
        frequency,
      };
    });
    // The total adds unrounded amounts and the reduction adds rounded ones, so it matches the
    // lines shown. A fee of 99.5 with 10 % off shows 100 and 10, yet leaves 89.5.
    return {
      lines,
      total: sum(fees.map(({ amount }) => amount * times)),
      reduction: sum(lines.map((line) => line.reduction_amount)),
    };
  };

  const annual = group('annuel', 1);
  const monthly = group('mensuel', input.durMonths);
  const totalBeforeReduction = annual.total + monthly.total;
  const totalReduction = annual.reduction + monthly.reduction;
  return {
    lines: [...annual.lines, ...monthly.lines],
    totalBeforeReduction,
    totalReduction,
    total: totalBeforeReduction - totalReduction,
    breakdown: {
      monthlyTotal: monthly.total,
      annualTotal: annual.total,
      monthlyReduction: monthly.reduction,
      annualReduction: annual.reduction,
    },
  };
}

export function billingDuration(
  months: number,
  yearMonths: number,
  trimester = 3,
  semester = 5,
): BillingDuration {
  // The order decides when lengths coincide: a full year wins over a month, a trimester or a
  // semester of the same length.
  if (yearMonths > 0 && months === yearMonths) return 'annuel';
  if (months === 1) return 'mensuel';
  if (months === trimester) return 'trimestriel';
  return months === semester ? 'semestriel' : 'custom';
}

export const reductionEligible = (appliesToDuration: string, duration: BillingDuration) =>
  appliesToDuration === 'tous' || appliesToDuration === duration;

/**
 * For a single sum. Only the fixed kind is capped at the amount; 150 % of 200 gives 300.
 */
export const calcReductionAmount = (
  amount: number,
  { type, value }: Pick<ActiveReduction, 'type' | 'value'>,
) => (type === 'pourcentage' ? (amount * value) / 100 : Math.min(value, amount));

/** "Février 2026" for one billed month, "1 sept. 2025 → 30 nov. 2025" for several. */
export function formatPeriodRange(
  periods: readonly string[] | null | undefined,
  language = i18n.language,
): string {
  if (!periods?.length) return '';
  // Sorting a copy leaves the caller's list alone. Months written as yyyy-MM sort by date as plain
  // text.
  const sorted = [...periods].sort();
  const first = parseISO(sorted[0]!);
  const last = lastDayOfMonth(parseISO(sorted.at(-1)!));
  const arabic = language.startsWith('ar');
  const locale = arabic ? arMA : fr;
  // This counts entries, not distinct months, so the same month given twice is shown as a range
  // from its first to its last day.
  if (sorted.length === 1) {
    const month = format(first, 'LLLL yyyy', { locale });
    return month[0]!.toUpperCase() + month.slice(1);
  }
  const day = (date: Date) => format(date, arabic ? 'd LLLL yyyy' : 'd LLL yyyy', { locale });
  return `${day(first)} ${arabic ? '←' : '→'} ${day(last)}`;
}

/** How many months a trimester and a semester bill. */
export const [fetchPeriodLengths, updatePeriodLengths] = configGroup(
  'trimester_months',
  'semester_months',
);
export type PeriodLengths = Answered<typeof fetchPeriodLengths>;
