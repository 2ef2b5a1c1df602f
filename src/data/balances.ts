import { supabase } from './client';
import { type Answered, parameters, record, wrap } from './result';

/** Added in centimes: binary fractions would leave a rest of a fully paid sum. */
export const sumOf = (amounts: (number | null)[]) =>
  amounts.reduce<number>((total, amount) => total + Math.round((amount ?? 0) * 100), 0) / 100;

const balanceOf = (whose: { family_id: string } | { student_id: string }, schoolId: string) =>
  wrap(supabase.rpc('get_billing_balance', parameters({ school_id: schoolId, ...whose })).single());

export const fetchFamilyBalance = (schoolId: string, familyId: string) =>
  balanceOf({ family_id: familyId }, schoolId);
export type BillingBalance = Answered<typeof fetchFamilyBalance>;

/** Of the child's own invoices, whoever paid them. */
export const fetchStudentBalance = (schoolId: string, studentId: string) =>
  balanceOf({ student_id: studentId }, schoolId);

export const fetchFamiliesWithBalance = (schoolId: string) =>
  wrap(supabase.rpc('get_families_with_balance', { p_school_id: schoolId }));

/** How many families stand each way with the school, and their sums. */
export const fetchFamilyTotals = (schoolId: string) =>
  wrap(supabase.rpc('get_family_totals', parameters({ school_id: schoolId })));
export type FamilyTotal = Answered<typeof fetchFamilyTotals>[number];

/** A page of the school's families, behind the last one shown: who owes most comes first. */
export const fetchFamilyPage = (
  schoolId: string,
  { state, query }: { state: string | null; query: string },
  limit: number,
  last?: { id: string },
) =>
  wrap(
    supabase.rpc('list_families', {
      p_school_id: schoolId,
      p_limit: limit,
      p_after: last?.id,
      p_state: state ?? undefined,
      p_query: query.trim(),
    }),
  );
export type ListedFamily = Answered<typeof fetchFamilyPage>[number];

export type DirectorKpis = Record<
  | 'totalStudents'
  | 'presentToday'
  | 'presenceRate'
  | 'totalInvoiced'
  | 'totalPaid'
  | 'unpaid'
  | 'incidents',
  number
>;

export const fetchDirectorKPIs = (schoolId: string, day: string) =>
  record<DirectorKpis>(supabase.rpc('get_director_kpis', { p_school_id: schoolId, p_date: day }));
