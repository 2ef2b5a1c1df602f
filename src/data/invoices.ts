/*
 * Creates, cancels and reads invoices in Supabase, and derives from the rows what is late, what is
 * unpaid and which months are already billed. Queries are built here, run through helpers that
 * turn them into results, and often reshaped by mapped before the caller sees them. Cancelling
 * only changes a status, so lists, counts and sums have to filter on status to leave such invoices
 * out. Long school-wide reads go page by page and need a stable order; lateness is computed after
 * loading, by overdue.
 */
import { nameOf } from '@/i18n/names';

import { sumOf } from './balances';
import { supabase } from './client';
import type { Tables } from './database.types';
import { localDay } from './day';
import { isOffline } from './errors';
import { orStands } from './once';
import {
  allPages,
  type Answered,
  changed,
  counted,
  failed,
  mapped,
  ok,
  parameters,
  type Result,
  wrap,
} from './result';

/**
 * Embedded selects: the child and family come nested in the invoice's row, so no second request is
 * needed for their names.
 */
const CHILD = 'students(id, first_name, last_name, classes(name))';
const FAMILY = 'families(id, father_name, mother_name, phone_primary)';

const CANCELLED = 'annule';
/**
 * Includes the late ones. Use it for all that is still owed, and NOT_LATE where late invoices are
 * left out.
 */
const UNPAID = ['en_attente', 'partiel', 'en_retard'];
/** Late ones are not among them. */
const NOT_LATE = ['en_attente', 'partiel'];

export type InvoiceStatus = 'en_attente' | 'partiel' | 'en_retard' | 'paye' | 'annule';

/**
 * The reduction and the covered months may be left out, for a line that has neither.
 */
export type NewInvoiceLine = Pick<
  Tables<'invoice_lines'>,
  'fee_type_id' | 'description' | 'amount_mad'
> &
  Partial<Pick<Tables<'invoice_lines'>, 'reduction_id' | 'reduction_amount' | 'covered_periods'>>;

/** The backend numbers it and refuses a second one of the same child and month. */
export const createInvoice = (invoice: {
  id?: string;
  school_id: string;
  school_year_id: string;
  family_id: string;
  student_id?: string | null;
  total_mad: number;
  due_date?: string | null;
  notes?: string | null;
  period?: string | null;
  lines: NewInvoiceLine[];
}) => wrap(supabase.rpc('rpc_create_invoice', parameters(invoice)));

/**
 * The backend refuses one with confirmed payments. `shown` is what the person decided on: another
 * booking may have come to the invoice since, and would be given away with it.
 */
export async function cancelInvoice(invoiceId: string, shown: { total_mad: number } | undefined) {
  // A function, because filters pile up on a Supabase query: each use needs a fresh one to add its
  // own condition to.
  const invoice = () => supabase.from('invoices').select('id').eq('id', invoiceId);
  // With shown given, the total is part of the match, so the update touches the row only while the
  // total is still the one that was decided on. Without it the id alone decides.
  const cancelled = await orStands(
    changed(
      supabase
        .from('invoices')
        .update({
          status: CANCELLED,
          do_not_regenerate: true,
          updated_at: new Date().toISOString(),
        })
        .match({ id: invoiceId, ...shown })
        .select('id'),
    ),
    invoice().eq('status', CANCELLED),
  );
  // The check below is only worth making when a total was given and the failure was not a lost
  // connection, which would stop the next request as well.
  if (!shown || cancelled.error === null || isOffline(cancelled.error)) return cancelled;
  // Finds out why nothing was cancelled. If 500 was shown and the invoice now stands at 800, this
  // finds the row and the answer becomes TOTAL_CHANGED; if it finds none, or fails itself, the
  // first error stands.
  const { data: others } = await invoice().neq('total_mad', shown.total_mad);
  return others?.length ? failed('TOTAL_CHANGED: Le total de cette facture a changé') : cancelled;
}

/**
 * With a limit this is one request for the newest invoices; with null, undefined or 0 it loads all
 * pages. Cancelled invoices are filtered out first, so asking for the status annule gives an empty
 * list.
 */
export function fetchInvoices(
  schoolId: string,
  status?: InvoiceStatus | null,
  limit?: number | null,
  excludedStatus?: InvoiceStatus | null,
) {
  // Both ends of range are inclusive, hence limit - 1 below. The order by id settles equal
  // creation times; without it a row could appear on two pages or on none. The exact count is only
  // asked for when paging.
  const page = (from: number, to: number) => {
    let rows = supabase
      .from('invoices')
      .select(`*, ${FAMILY}, ${CHILD}`, { count: limit ? undefined : 'exact' })
      .eq('school_id', schoolId)
      .neq('status', CANCELLED)
      .order('created_at', { ascending: false })
      .order('id')
      .range(from, to);
    if (status) rows = rows.eq('status', status);
    return excludedStatus ? rows.neq('status', excludedStatus) : rows;
  };
  return limit ? wrap(page(0, limit - 1)) : allPages(page);
}
export type InvoiceRow = Answered<typeof fetchInvoices>[number];

/** How many there are of each status, and their sum; cancelled ones are left out. */
export const fetchInvoiceTotals = (schoolId: string) =>
  wrap(supabase.rpc('get_invoice_totals', parameters({ school_id: schoolId })));
export type InvoiceTotal = Answered<typeof fetchInvoiceTotals>[number];

/**
 * A null status means no filter on status; it is then left out of the request.
 */
export type InvoiceFilter = {
  status: InvoiceStatus | null;
  query: string;
  /** "overdue" begins with the most urgent ones. */
  sort: 'recent' | 'overdue' | 'amount';
};

/** A page of the school's invoices, behind the last one shown. */
export const fetchInvoicePage = (
  schoolId: string,
  { status, query, sort }: InvoiceFilter,
  limit: number,
  last?: { id: string },
) =>
  wrap(
    supabase.rpc('list_invoices', {
      p_school_id: schoolId,
      p_limit: limit,
      p_after: last?.id,
      p_status: status ?? undefined,
      p_query: query.trim(),
      p_sort: sort,
    }),
  );
export type ListedInvoice = Answered<typeof fetchInvoicePage>[number];

/**
 * Unlike the lists, this also finds a cancelled invoice. An unknown id is an error, because single
 * demands exactly one row.
 */
export const fetchInvoiceById = (invoiceId: string) =>
  wrap(
    supabase
      .from('invoices')
      .select(`*, ${FAMILY}, ${CHILD}, invoice_lines(*), payments(*)`)
      .eq('id', invoiceId)
      .order('booking_day', { referencedTable: 'invoice_lines' })
      .order('created_at', { referencedTable: 'invoice_lines' })
      // As they were confirmed: the last one listed is the last one to be taken back.
      .order('updated_at', { referencedTable: 'payments' })
      .single(),
  );
export type InvoiceDetail = Answered<typeof fetchInvoiceById>;

/**
 * Carries the lines with their covered months but no payments, and comes in one request without
 * paging.
 */
export const fetchInvoicesByFamily = (schoolId: string, familyId: string) =>
  wrap(
    supabase
      .from('invoices')
      .select(
        `*, students(id, first_name, last_name),
         invoice_lines(id, invoice_id, description, amount_mad, reduction_amount, covered_periods,
                       fee_type_id)`,
      )
      .eq('school_id', schoolId)
      .eq('family_id', familyId)
      .neq('status', CANCELLED)
      .order('created_at', { ascending: false }),
  );

/**
 * A family's invoices, or one child's of them, with the months that each bills: all of the school
 * year, and as many of the newest as asked for.
 */
export const fetchYearInvoices = (
  schoolId: string,
  familyId: string,
  newest: number,
  studentId?: string,
) =>
  mapped(
    wrap(
      supabase.rpc('list_family_invoices', {
        p_school_id: schoolId,
        p_family_id: familyId,
        p_limit: newest,
        p_student_id: studentId,
      }),
    ),
    (invoices) =>
      invoices.map(({ first_name, last_name, ...invoice }) => ({
        ...invoice,
        // Some invoices are of no single child.
        students: (first_name as string | null) === null ? null : { first_name, last_name },
      })),
  );
export type FamilyInvoice = Answered<typeof fetchYearInvoices>[number];

/**
 * Shared by both invoice queries of fetchLatestBilling, so the open invoice has the same shape as
 * the listed ones.
 */
const OF_FAMILY =
  'id, invoice_number, status, total_mad, created_at, students(first_name, last_name)';

/** A family's newest invoices and payments, and the newest invoice that is still to be paid. */
export async function fetchLatestBilling(
  familyId: string,
  newest: { invoices: number; payments: number },
) {
  // Newest first, and built anew on each call, since the two uses add different status filters and
  // limits.
  const ofFamily = () =>
    supabase
      .from('invoices')
      .select(OF_FAMILY)
      .eq('family_id', familyId)
      .order('created_at', { ascending: false });
  // The open invoice has a query of its own because it may be older than the newest few. If the
  // three latest are paid and the fourth is not, a limit of 3 would miss it.
  const [invoices, open, payments] = await Promise.all([
    wrap(ofFamily().neq('status', CANCELLED).limit(newest.invoices)),
    wrap(ofFamily().in('status', UNPAID).limit(1)),
    wrap(
      supabase
        .from('payments')
        .select('id, payment_date, amount_mad, method')
        .eq('family_id', familyId)
        .eq('status', 'confirme')
        .order('payment_date', { ascending: false })
        .limit(newest.payments),
    ),
  ]);
  // All three have finished by now; the first error in this order is the one passed on. With
  // nothing left to pay, open is undefined.
  if (invoices.error !== null) return invoices;
  if (open.error !== null) return open;
  if (payments.error !== null) return payments;
  return ok({ invoices: invoices.data, open: open.data[0], payments: payments.data });
}

/** A family's invoices and what it has paid. */
export async function fetchFamilyBilling(schoolId: string, familyId: string) {
  // Neither request depends on the other, so they run side by side. Only confirmed payments count
  // as paid.
  const [invoices, payments] = await Promise.all([
    wrap(
      supabase
        .from('invoices')
        .select('*, students(first_name, last_name)')
        .eq('school_id', schoolId)
        .eq('family_id', familyId)
        .neq('status', CANCELLED)
        .order('created_at', { ascending: false }),
    ),
    wrap(
      supabase
        .from('payments')
        .select()
        .eq('school_id', schoolId)
        .eq('family_id', familyId)
        .eq('status', 'confirme')
        .order('payment_date', { ascending: false }),
    ),
  ]);
  if (invoices.error !== null) return invoices;
  if (payments.error !== null) return payments;
  return ok({ invoices: invoices.data, payments: payments.data });
}

/**
 * Goes by the invoice's own period, not by the months its lines cover. A child with several
 * invoices in that month is listed once, and invoices without a child are filtered out in the
 * query, which is what allows the non-null assertion.
 */
export const fetchInvoicedStudentIds = (
  schoolId: string,
  period: string,
): Promise<Result<string[]>> =>
  mapped(
    allPages((from, to) =>
      supabase
        .from('invoices')
        .select('student_id', { count: 'exact' })
        .eq('school_id', schoolId)
        .eq('period', period)
        .neq('status', CANCELLED)
        .not('student_id', 'is', null)
        .order('id')
        .range(from, to),
    ),
    (rows) => [...new Set(rows.map(({ student_id }) => student_id!))],
  );

/**
 * Shared by the two functions below, which read the same rows: one merges all months, the other
 * keeps them apart by fee.
 */
const invoicedMonths = (schoolId: string, studentId: string) =>
  wrap(
    supabase
      .from('invoices')
      .select('period, invoice_lines(fee_type_id, covered_periods)')
      .eq('school_id', schoolId)
      .eq('student_id', studentId)
      .neq('status', CANCELLED)
      .order('created_at'),
  );

export const fetchInvoicedPeriods = (
  schoolId: string,
  studentId: string,
): Promise<Result<string[]>> =>
  mapped(invoicedMonths(schoolId, studentId), (invoices) => {
    // An invoice without a period adds nothing, since flatMap drops the empty list.
    const own = invoices.flatMap(({ period }) => period ?? []);
    const covered = invoices.flatMap(({ invoice_lines }) =>
      invoice_lines.flatMap(({ covered_periods }) => covered_periods),
    );
    // An invoice of 2025-09 with a line covering 2025-09 and 2025-10 gives these two months, each
    // once. They come in order of first appearance, not sorted.
    return [...new Set([...own, ...covered])];
  });

/** The months of each fee that a child's invoices already cover. */
export const fetchInvoicedPeriodsByFeeType = (
  schoolId: string,
  studentId: string,
): Promise<Result<Record<string, string[]>>> =>
  mapped(invoicedMonths(schoolId, studentId), (invoices) => {
    const months: Record<string, string[]> = {};
    for (const { fee_type_id, covered_periods } of invoices.flatMap((i) => i.invoice_lines)) {
      // A line without a fee type has no key to be filed under, so its months are left out here,
      // though fetchInvoicedPeriods does count them.
      if (!fee_type_id) continue;
      // Several invoices may bill the same fee, so its months are merged with those found so far
      // and repeats fall away.
      months[fee_type_id] = [...new Set([...(months[fee_type_id] ?? []), ...covered_periods])];
    }
    return months;
  });

/**
 * Answers a plain number instead of a result, and 0 when the call brings no data.
 */
export const checkExistingInvoices = async (schoolId: string, studentId: string, period: string) =>
  (
    await wrap(
      supabase.rpc('check_existing_invoices', {
        p_school_id: schoolId,
        p_student_id: studentId,
        p_period: period,
      }),
    )
  ).data ?? 0;

/**
 * Asks for the count alone: with head set, no rows are sent.
 */
const countOf = () => supabase.from('invoices').select('id', { count: 'exact', head: true });

/**
 * Late invoices count here, unlike in the school's count below.
 */
export const fetchUnpaidInvoicesCount = (familyId: string) =>
  counted(countOf().eq('family_id', familyId).in('status', UNPAID));

export const fetchSchoolUnpaidInvoicesCount = (schoolId: string) =>
  counted(countOf().eq('school_id', schoolId).in('status', NOT_LATE));

/**
 * Adds up whole invoice totals, with no payments taken off: a partly paid invoice of 1000 adds
 * 1000. Late invoices are not in the sum.
 */
export const fetchTotalUnpaidAmount = (schoolId: string) =>
  mapped(
    allPages((from, to) =>
      supabase
        .from('invoices')
        .select('total_mad', { count: 'exact' })
        .eq('school_id', schoolId)
        .in('status', NOT_LATE)
        .order('id')
        .range(from, to),
    ),
    (rows) => sumOf(rows.map(({ total_mad }) => total_mad)),
  );

const DAY_MS = 86_400_000;

/**
 * The least that overdue needs to know of an invoice. Whatever other fields a row has are passed
 * through, except payments.
 */
type Due = {
  due_date: string | null;
  total_mad: number;
  payments: Pick<Tables<'payments'>, 'amount_mad' | 'status'>[];
};

/** What is past its day, the longest first, with the days since and what remains to pay. */
export const overdue = <T extends Due>(invoices: T[], now = Date.now()) =>
  invoices
    .map(({ payments, ...invoice }) => {
      // Confirmed payments turn negative so that one sum gives the rest: 1000 and -600 leave 400.
      // Others count as 0, and an overpaid invoice is held at 0 below. A due date is read as
      // midnight UTC, and only full days count; a missing one gives NaN, which the filter drops.
      const paid = payments.map((p) => (p.status === 'confirme' ? -p.amount_mad : 0));
      return {
        ...invoice,
        days_overdue: Math.floor((now - Date.parse(invoice.due_date!)) / DAY_MS),
        remaining_mad: Math.max(0, sumOf([invoice.total_mad, ...paid])),
      };
    })
    .filter(({ days_overdue }) => days_overdue > 0)
    .sort((a, b) => b.days_overdue - a.days_overdue);

/**
 * The query leaves out only invoices without a due date, so those not yet due are loaded too and
 * then dropped by overdue.
 */
export const fetchOverdueInvoices = (schoolId: string) =>
  mapped(
    allPages((from, to) =>
      supabase
        .from('invoices')
        .select(
          `*, families(id, father_name, mother_name, phone_primary, phone_secondary, email),
           students(id, first_name, last_name), payments(amount_mad, status)`,
          { count: 'exact' },
        )
        .eq('school_id', schoolId)
        .in('status', UNPAID)
        .not('due_date', 'is', null)
        .order('due_date')
        .order('id')
        .range(from, to),
    ),
    (rows) => overdue(rows),
  );

/** The same with what a reminder needs of them: after a bad month there are hundreds. */
export const fetchInvoicesToRemind = (schoolId: string) =>
  mapped(
    allPages((from, to) =>
      supabase
        .from('invoices')
        .select(
          `id, family_id, invoice_number, status, total_mad, due_date, billed_parent_name,
           billed_child_name, students(first_name, last_name), payments(amount_mad, status),
           families(father_name, mother_name, phone_primary, phone_secondary, email)`,
          { count: 'exact' },
        )
        .eq('school_id', schoolId)
        .in('status', UNPAID)
        .lt('due_date', localDay())
        .order('due_date')
        .order('id')
        .range(from, to),
    ),
    (rows) => overdue(rows),
  );
/**
 * Has days_overdue and remaining_mad, but no payments, since overdue takes them out of each row.
 */
export type OverdueInvoice = Answered<typeof fetchInvoicesToRemind>[number];

/**
 * One family's invoices come in a single request, without the paging of the school-wide reads.
 */
export const fetchParentOverdueInvoices = (familyId: string) =>
  mapped(
    wrap(
      supabase
        .from('invoices')
        .select('*, payments(amount_mad, status)')
        .eq('family_id', familyId)
        .in('status', UNPAID)
        .not('due_date', 'is', null)
        .order('due_date'),
    ),
    (rows) => overdue(rows),
  );

/** What a family has still to pay, newest first, and what of it is late, the longest first. */
export const fetchUnpaidInvoices = (familyId: string) =>
  mapped(
    wrap(
      supabase
        .from('invoices')
        .select(
          `id, student_id, invoice_number, total_mad, period, due_date,
           payments(amount_mad, status)`,
        )
        .eq('family_id', familyId)
        .in('status', UNPAID)
        .order('created_at', { ascending: false }),
    ),
    (invoices) => ({
      invoices,
      late: overdue(invoices.filter(({ due_date }) => due_date !== null)),
    }),
  );

type Named = Pick<Tables<'invoices'>, 'billed_parent_name' | 'billed_child_name'>;

/**
 * The linked family's names come before the name stored on the invoice. Only null or undefined
 * moves on to the next, so an empty string would be kept.
 */
export const invoiceFamilyName = (
  invoice: Pick<Named, 'billed_parent_name'> & {
    families?: Pick<Tables<'families'>, 'father_name' | 'mother_name'> | null;
  },
) =>
  invoice.families?.father_name ??
  invoice.families?.mother_name ??
  invoice.billed_parent_name ??
  '—';

/**
 * The linked child wins over the name stored on the invoice. With neither, the answer is an empty
 * string, not the dash used for families.
 */
export const invoiceStudentName = (
  invoice: Pick<Named, 'billed_child_name'> & {
    students?: Pick<Tables<'students'>, 'first_name' | 'last_name'> | null;
  },
) => (invoice.students ? nameOf(invoice.students) : (invoice.billed_child_name ?? ''));
