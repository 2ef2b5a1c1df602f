import { type FamilyWithBalance, sumOf } from '@/data/balances';
import { invoiceFamilyName } from '@/data/invoices';
import { T } from '@/theme/tokens';

/** How families stand with the school. */
export const FAMILY_STATES = {
  a_jour: { label: 'home.aJour', color: T.green },
  partiel: { label: 'home.partiel', color: T.orange },
  impaye: { label: 'home.impaye', color: T.red },
} as const;
export type FamilyState = keyof typeof FAMILY_STATES;

type Balance = Pick<FamilyWithBalance, 'total_invoiced' | 'total_paid' | 'balance'>;

export function familyState({ total_invoiced, total_paid, balance }: Balance): FamilyState {
  if (total_invoiced === 0 || balance <= 0) return 'a_jour';
  return total_paid > 0 ? 'partiel' : 'impaye';
}

export const familyName = (family: Pick<FamilyWithBalance, 'father_name' | 'mother_name'>) =>
  invoiceFamilyName({ families: family, billed_parent_name: null });

/** Who owes most comes first. */
export const byBalance = (a: FamilyWithBalance, b: FamilyWithBalance) =>
  b.balance - a.balance || familyName(a).localeCompare(familyName(b));

/** One family's credit pays no other family's debt. */
export function schoolBalance(families: readonly Balance[]) {
  const invoiced = sumOf(families.map(({ total_invoiced }) => total_invoiced));
  const outstanding = sumOf(families.map(({ balance }) => Math.max(0, balance)));
  const recovered = invoiced > 0 ? Math.round(((invoiced - outstanding) / invoiced) * 100) : 100;
  return { outstanding, recovered };
}
