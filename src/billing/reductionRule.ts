import type { Reduction } from '@/data/fees';
import type { PeriodLengths } from '@/data/invoiceComputation';

import { readAmount } from './amounts';

export const REDUCTION_ICONS = [
  'pricetag-outline',
  'trending-down',
  'cash-outline',
  'gift-outline',
  'people-outline',
  'heart-outline',
  'star-outline',
  'ribbon-outline',
  'shield-checkmark-outline',
  'school-outline',
  'nutrition-outline',
  'bus-outline',
] as const;

export type ReductionType = 'pourcentage' | 'fixe';
export type CumulRule = 'cumul' | 'meilleure_seule';
type ReductionDuration = 'tous' | 'mensuel' | 'trimestriel' | 'semestriel' | 'annuel';

/** A rule as it is written in its form. */
export type ReductionForm = {
  name: string;
  type: ReductionType;
  value: string;
  is_auto: boolean;
  min_children: string;
  cumul_rule: CumulRule;
  applies_to_duration: ReductionDuration;
  icon: string;
  applies_to: readonly string[];
};

/** Without a rule, the form of a new one. */
export function reductionForm(rule: Reduction | null, feeTypeIds: readonly string[]) {
  const form: ReductionForm = {
    name: rule?.name ?? '',
    type: (rule?.type as ReductionType) ?? 'pourcentage',
    value: rule ? String(rule.value) : '',
    is_auto: rule?.is_auto ?? false,
    min_children: String(rule?.min_children ?? 1),
    cumul_rule: (rule?.cumul_rule as CumulRule) ?? 'cumul',
    applies_to_duration: (rule?.applies_to_duration as ReductionDuration) ?? 'tous',
    icon: rule?.icon ?? REDUCTION_ICONS[0],
    // A rule for no fee in particular covers them all.
    applies_to: rule?.applies_to.length ? rule.applies_to : feeTypeIds,
  };
  return form;
}

/** What is written for a form; null when its value cannot be a reduction. */
export function reductionOfForm(form: ReductionForm) {
  const value = readAmount(form.value);
  if (value === null || (form.type === 'pourcentage' && value > 100)) return null;
  return {
    ...form,
    name: form.name.trim(),
    value,
    min_children: Number(form.min_children) || 1,
    applies_to: [...form.applies_to],
  };
}

/** Null when a semester would not be longer than a trimester. */
export function readLengths(trimester: string, semester: string): PeriodLengths | null {
  const lengths = { trimester_months: Number(trimester), semester_months: Number(semester) };
  const valid = lengths.trimester_months >= 2 && lengths.semester_months > lengths.trimester_months;
  return valid ? lengths : null;
}

export const digitsOf = (text: string) => text.replace(/\D/g, '').slice(0, 2);
