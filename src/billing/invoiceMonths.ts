import { addMonths, differenceInCalendarMonths, isValid, parseISO, startOfMonth } from 'date-fns';

import { sumOf } from '@/data/balances';
import type { FamilyInvoice, InvoiceStatus } from '@/data/invoices';

/** `month` counts from 0. */
export type SchoolMonth = { month: number; year: number };
type Invoice = Pick<FamilyInvoice, 'status' | 'total_mad' | 'months'>;

const MOST = 24;

/** The months from one day's to the other's. */
export function getSchoolMonths(startDate: string, endDate: string): SchoolMonth[] {
  const [start, end] = [parseISO(startDate), parseISO(endDate)];
  if (!isValid(start) || !isValid(end) || start > end) return [];
  const first = startOfMonth(start);
  const count = Math.min(MOST, differenceInCalendarMonths(end, start) + 1);
  return Array.from({ length: count }, (_, index) => {
    const day = addMonths(first, index);
    return { month: day.getMonth(), year: day.getFullYear() };
  });
}

/** For a school that has not told its year: September to June. */
export function usualSchoolYear(today: Date) {
  const year = today.getFullYear() - (today.getMonth() >= 8 ? 0 : 1);
  return { start_date: `${year}-09-01`, end_date: `${year + 1}-06-30` };
}

export const chunkRows = <T>(list: readonly T[], length = 4): T[][] =>
  Array.from({ length: Math.ceil(list.length / length) }, (_, row) =>
    list.slice(row * length, (row + 1) * length),
  );

/** As periods are written: "2027-01". */
export const monthKey = ({ month, year }: SchoolMonth) =>
  `${year}-${String(month + 1).padStart(2, '0')}`;

/** An invoice counts in full in each month that it bills. */
export function invoicesByMonth<I extends Invoice>(invoices: readonly I[]): Map<string, I[]> {
  const months = new Map<string, I[]>();
  for (const invoice of invoices) {
    for (const month of invoice.months) months.set(month, [...(months.get(month) ?? []), invoice]);
  }
  return months;
}

export const totalOf = (invoices: readonly Pick<Invoice, 'total_mad'>[]) =>
  sumOf(invoices.map(({ total_mad }) => total_mad));

/** One state for all invoices of a month. */
export function monthStatus(invoices: readonly Pick<Invoice, 'status'>[]): InvoiceStatus {
  const has = (wanted: InvoiceStatus) => invoices.some(({ status }) => status === wanted);
  if (invoices.every(({ status }) => status === 'paye')) return 'paye';
  if (has('en_retard')) return 'en_retard';
  return has('partiel') || has('paye') ? 'partiel' : 'en_attente';
}
