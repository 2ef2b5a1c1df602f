/*
 * Maps a family's state to its label and colour, and adds the totals given up to one balance for
 * the school.
 */
import { type FamilyTotal, sumOf } from '@/data/balances';
import { T } from '@/theme/tokens';

/** How families stand with the school; which way is the backend's to tell. */
export const FAMILY_STATES = {
  a_jour: { label: 'home.aJour', color: T.green },
  partiel: { label: 'home.partiel', color: T.orange },
  impaye: { label: 'home.impaye', color: T.red },
} as const;
export type FamilyState = keyof typeof FAMILY_STATES;

export const stateLook = (state: string) => FAMILY_STATES[state as FamilyState];

/**
 * With nothing invoiced the share is 100, which also keeps the division off zero; otherwise it is
 * rounded to a whole percent.
 */
export function schoolBalance(totals: readonly Omit<FamilyTotal, 'state'>[]) {
  const invoiced = sumOf(totals.map(({ total_invoiced }) => total_invoiced));
  const outstanding = sumOf(totals.map((total) => total.outstanding));
  return {
    families: totals.reduce((sum, { families }) => sum + families, 0),
    outstanding,
    recovered: invoiced > 0 ? Math.round(((invoiced - outstanding) / invoiced) * 100) : 100,
  };
}
