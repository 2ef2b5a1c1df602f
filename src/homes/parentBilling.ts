/*
 * Works out what a family owes from its children, open invoices, overdue list and the school's
 * reminder settings. Children awaiting payment are handled first, each claiming one invoice as its
 * enrolment; whatever no enrolment has claimed is listed as unpaid.
 */
import type { fetchUnpaidInvoices } from '@/data/invoices';
import type { ReminderConfig } from '@/data/reminders';
import type { Answered } from '@/data/result';
import type { Student } from '@/data/students';

/** A child whose enrolment waits for its payment. */
export type PendingEnrolment = {
  student_id: string;
  student_first_name: string;
  invoice_id: string;
  total_mad: number;
};

type UnpaidInvoice = {
  id: string;
  invoice_number: string | null;
  total_mad: number;
  days_overdue: number;
  period: string | null;
};

/** What a family owes, as far as its home tells. */
export type ParentBilling = {
  /** The school shows money to its parents. */
  visible: boolean;
  /**
   * The to-do line obeys this for unpaid invoices alone; pending enrolments show regardless.
   */
  bannerEnabled: boolean;
  enrolments: PendingEnrolment[];
  unpaid: UnpaidInvoice[];
  /** 0 when nothing is late. */
  maxDaysOverdue: number;
};

type Child = Pick<Student, 'id' | 'first_name' | 'status'>;
type Invoice = Pick<
  Answered<typeof fetchUnpaidInvoices>['invoices'][number],
  'id' | 'student_id' | 'invoice_number' | 'total_mad' | 'period'
>;
type Overdue = { id: string; days_overdue: number };

export const awaitsPayment = ({ status }: Pick<Student, 'status'>) => status === 'paiement_requis';

export function parentBilling(
  children: readonly Child[],
  /** What is still to be paid, the newest first. */
  invoices: readonly Invoice[],
  overdue: readonly Overdue[],
  config: Partial<ReminderConfig> | null,
): ParentBilling {
  const enrolments = children.filter(awaitsPayment).flatMap((child) => {
    // The first match wins, so the newest-first order decides which invoice stands for the
    // enrolment. A child without an invoice yields an empty array, which flatMap drops.
    const invoice = invoices.find(({ student_id }) => student_id === child.id);
    return invoice
      ? {
          student_id: child.id,
          student_first_name: child.first_name,
          invoice_id: invoice.id,
          total_mad: invoice.total_mad,
        }
      : [];
  });
  const daysOf = new Map(overdue.map(({ id, days_overdue }) => [id, days_overdue]));
  // Without a config both switches are on. An invoice claimed by an enrolment is left out of
  // unpaid, yet maxDaysOverdue spans the whole overdue list. The leading 0 keeps Math.max from
  // returning -Infinity when that list is empty.
  return {
    visible: config?.parent_billing_visible ?? true,
    bannerEnabled: config?.reminder_banner_enabled ?? true,
    enrolments,
    unpaid: invoices
      .filter(({ id }) => !enrolments.some(({ invoice_id }) => invoice_id === id))
      .map(({ id, invoice_number, total_mad, period }) => ({
        id,
        invoice_number,
        total_mad,
        period,
        days_overdue: daysOf.get(id) ?? 0,
      })),
    maxDaysOverdue: Math.max(0, ...daysOf.values()),
  };
}
