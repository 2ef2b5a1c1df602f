import { addMonths, format, parseISO } from 'date-fns';

import { sumOf } from '@/data/balances';
import type { FeeType, LevelFee, Reduction } from '@/data/fees';
import {
  type BillingDuration,
  billingDuration,
  covers,
  formatPeriodRange,
  type PeriodLengths,
  reductionEligible,
  reductionOf,
} from '@/data/invoiceComputation';
import type { NewInvoiceLine } from '@/data/invoices';
import type { Student } from '@/data/students';

/** What a child's invoice is worked out from. Months are written "2025-09". */
export type InvoiceBasis = {
  child: Pick<Student, 'day_mode'> & { class: { level: { name: string } } };
  feeTypes: readonly Pick<FeeType, 'id' | 'name' | 'frequency'>[];
  levelFees: readonly Pick<LevelFee, 'fee_type_id' | 'amount_mad' | 'amount_mad_demi' | 'levels'>[];
  /** The active ones. */
  reductions: readonly Reduction[];
  /** Of the school year, in their order. */
  months: readonly string[];
  lengths: PeriodLengths;
  /** The child's months that are invoiced already, by fee type. */
  invoiced: Readonly<Record<string, readonly string[]>>;
};

export type InvoiceChoice = {
  /** In the order in which they were chosen. */
  services: readonly string[];
  months: readonly string[];
  reductions: readonly string[];
  /** The duration for which reductions were last chosen by themselves. */
  settledFor: BillingDuration | null;
};

export type ServiceOption = {
  id: string;
  description: string;
  name: string;
  frequency: string;
  /** Of one month, when it is monthly. */
  amount: number;
  alreadyPaid: boolean;
};

/** What the school offers the child, at the price of its level. */
export const serviceOptions = ({ child, feeTypes, levelFees, invoiced }: InvoiceBasis) =>
  feeTypes
    .map(({ id, name, frequency }): ServiceOption => {
      const price = levelFees.find(
        (fee) => fee.fee_type_id === id && fee.levels.name === child.class.level.name,
      );
      const halfDay =
        frequency === 'mensuel' && child.day_mode === 'demi' ? (price?.amount_mad_demi ?? 0) : 0;
      return {
        id,
        name,
        frequency,
        description: halfDay > 0 ? `${name} (demi-journée)` : name,
        amount: halfDay > 0 ? halfDay : (price?.amount_mad ?? 0),
        alreadyPaid: frequency === 'annuel' && (invoiced[id] ?? []).length > 0,
      };
    })
    .filter(({ amount }) => amount > 0);

const chosenServices = (basis: InvoiceBasis, { services }: InvoiceChoice) => {
  const options = serviceOptions(basis);
  return services.flatMap((id) => options.find((option) => option.id === id) ?? []);
};

const isMonthly = ({ frequency }: { frequency: string }) => frequency !== 'annuel';

/** The months already invoiced for one of the chosen services. */
export const takenMonths = ({ invoiced }: InvoiceBasis, { services }: InvoiceChoice) =>
  new Set(services.flatMap((id) => invoiced[id] ?? []));

/** The first free months of the school year, which need not follow each other. */
export function firstMonths(basis: InvoiceBasis, choice: InvoiceChoice, count: number) {
  const taken = takenMonths(basis, choice);
  return basis.months.filter((month) => !taken.has(month)).slice(0, count);
}

/** How many months the shortcuts take. */
export const presets = ({ months, lengths }: InvoiceBasis) => ({
  mensuel: 1,
  trimestriel: lengths.trimester_months,
  semestriel: lengths.semester_months,
  annuel: months.length,
});
export type Preset = keyof ReturnType<typeof presets>;

const durationOf = ({ months, lengths }: InvoiceBasis, choice: InvoiceChoice) =>
  billingDuration(
    choice.months.length,
    months.length,
    lengths.trimester_months,
    lengths.semester_months,
  );

export function eligibleReductions(basis: InvoiceBasis, choice: InvoiceChoice) {
  const duration = durationOf(basis, choice);
  return basis.reductions.filter((one) => reductionEligible(one.applies_to_duration, duration));
}

export const appliedReductions = (basis: InvoiceBasis, choice: InvoiceChoice) =>
  eligibleReductions(basis, choice).filter(({ id }) => choice.reductions.includes(id));

/** Those that a family gets by itself, whatever is invoiced. */
export const familyReductions = (reductions: readonly Reduction[], activeChildren: number) =>
  reductions.filter(
    (one) =>
      one.is_auto && one.applies_to_duration === 'tous' && one.min_children <= activeChildren,
  );

/**
 * A new duration brings its own reductions and drops those of the former one. What is then chosen by
 * hand stands until the duration changes again.
 */
export function settled(basis: InvoiceBasis, choice: InvoiceChoice): InvoiceChoice {
  if (choice.services.length === 0) return { ...choice, settledFor: null };
  const duration = durationOf(basis, choice);
  if (duration === choice.settledFor) return choice;
  const kept = basis.reductions.filter(
    ({ id, applies_to_duration }) =>
      applies_to_duration === duration ||
      (applies_to_duration === 'tous' && choice.reductions.includes(id)),
  );
  return { ...choice, reductions: kept.map(({ id }) => id), settledFor: duration };
}

/** What a link into the form has chosen beforehand. */
export type Preferred = {
  services: readonly string[];
  reductions: readonly string[];
  duration?: string;
};

/** How the form opens for a child whose family has so many active children. */
export function firstChoice(
  basis: InvoiceBasis,
  { services, reductions, duration }: Preferred,
  activeChildren: number,
): InvoiceChoice {
  const open = serviceOptions(basis).filter(({ alreadyPaid }) => !alreadyPaid);
  const choice: InvoiceChoice = {
    services: services.filter((wanted) => open.some(({ id }) => id === wanted)),
    months: [],
    reductions: [
      ...familyReductions(basis.reductions, activeChildren).map(({ id }) => id),
      ...reductions,
    ],
    settledFor: null,
  };
  const months = duration
    ? firstMonths(basis, choice, presets(basis)[duration as Preset] ?? 1)
    : [];
  return settled(basis, { ...choice, months });
}

/** The sums of the form, to the fraction: only the invoice itself is rounded. */
export function wizardTotals(basis: InvoiceBasis, choice: InvoiceChoice) {
  const services = chosenServices(basis, choice);
  const applied = appliedReductions(basis, choice);
  const monthly = services.filter(isMonthly);
  const months = Math.max(1, choice.months.length);

  /** Of one month; yearly fees are never reduced. */
  const reductionOn = (service: ServiceOption) =>
    isMonthly(service)
      ? Math.min(
          service.amount,
          reductionOf(
            service,
            monthly,
            applied.filter((one) => covers(one, service.id)),
          ),
        )
      : 0;
  const lines = services.map((service) => {
    const times = isMonthly(service) ? months : 1;
    return {
      ...service,
      times,
      total: Math.round(service.amount * times * 100) / 100,
      reduction: reductionOn(service) * times,
    };
  });
  const reduction = lines.reduce((sum, line) => sum + line.reduction, 0);
  return { lines, reduction, total: sumOf(lines.map(({ total }) => total)) - reduction };
}

// Half a dirham can arrive as 0.49999999999.
const wholeDirhams = (amount: number) => Math.round(Number(amount.toFixed(6)));

/** The 28th of the first chosen month that is not past, else the next 28th. */
export function dueDate(months: readonly string[], today: string) {
  const due = [...months]
    .sort()
    .map((month) => `${month}-28`)
    .find((day) => day >= today);
  if (due) return due;
  const past = today.slice(8) > '28';
  return `${format(addMonths(parseISO(today), past ? 1 : 0), 'yyyy-MM')}-28`;
}

/** The invoice as it is sent. */
export function invoiceOf(basis: InvoiceBasis, choice: InvoiceChoice, today: string) {
  const applied = appliedReductions(basis, choice);
  const periods = [...choice.months].sort();
  const lines = wizardTotals(basis, choice).lines.map((line) => {
    const reduction_amount = Math.min(line.total, wholeDirhams(line.reduction));
    return {
      fee_type_id: line.id,
      description:
        line.times > 1 ? `${line.description} — ${formatPeriodRange(periods)}` : line.description,
      amount_mad: line.total,
      covered_periods: isMonthly(line) ? periods : [],
      reduction_amount,
      // A line names one reduction only.
      reduction_id:
        line.reduction > 0 ? (applied.find((one) => covers(one, line.id))?.id ?? null) : null,
    } satisfies NewInvoiceLine;
  });
  return {
    period: periods[0] ?? null,
    due_date: dueDate(periods, today),
    total_mad: wholeDirhams(
      sumOf(lines.flatMap(({ amount_mad, reduction_amount }) => [amount_mad, -reduction_amount])),
    ),
    lines,
  };
}
