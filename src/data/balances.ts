import { supabase } from './client';
import { type Answered, mapped, ok, record, type Result, wrap } from './result';

/** Added in centimes: binary fractions would leave a rest of a fully paid sum. */
export const sumOf = (amounts: (number | null)[]) =>
  amounts.reduce<number>((total, amount) => total + Math.round((amount ?? 0) * 100), 0) / 100;

export type BillingBalance = { total_invoiced: number; total_paid: number; balance: number };

const balanceOf = (
  invoices: { total_mad: number }[],
  payments: { amount_mad: number }[],
): BillingBalance => {
  const total_invoiced = sumOf(invoices.map(({ total_mad }) => total_mad));
  const total_paid = sumOf(payments.map(({ amount_mad }) => amount_mad));
  return {
    total_invoiced,
    total_paid,
    balance: Math.max(0, sumOf([total_invoiced, -total_paid])),
  };
};

export async function fetchFamilyBalance(
  schoolId: string,
  familyId: string,
): Promise<Result<BillingBalance>> {
  const [invoices, payments] = await Promise.all([
    wrap(
      supabase
        .from('invoices')
        .select('total_mad')
        .eq('school_id', schoolId)
        .eq('family_id', familyId)
        .neq('status', 'annule'),
    ),
    wrap(
      supabase
        .from('payments')
        .select('amount_mad')
        .eq('school_id', schoolId)
        .eq('family_id', familyId)
        .eq('status', 'confirme'),
    ),
  ]);
  if (invoices.error !== null) return invoices;
  if (payments.error !== null) return payments;
  return ok(balanceOf(invoices.data, payments.data));
}

/** Of the child's own invoices, whoever paid them. */
export const fetchStudentBalance = (
  schoolId: string,
  studentId: string,
): Promise<Result<BillingBalance>> =>
  mapped(
    wrap(
      supabase
        .from('invoices')
        .select('total_mad, payments(amount_mad)')
        .eq('school_id', schoolId)
        .eq('student_id', studentId)
        .eq('payments.status', 'confirme')
        .neq('status', 'annule'),
    ),
    (invoices) =>
      balanceOf(
        invoices,
        invoices.flatMap(({ payments }) => payments),
      ),
  );

export const fetchFamiliesWithBalance = (schoolId: string) =>
  wrap(supabase.rpc('get_families_with_balance', { p_school_id: schoolId }));
export type FamilyWithBalance = Answered<typeof fetchFamiliesWithBalance>[number];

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
