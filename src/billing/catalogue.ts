/*
 * Starts every request that invoicing needs and hands them back by name, without waiting for one
 * of them. A caller can so await or fail each part on its own, and the keys match those of the
 * result type.
 */
import { type AccessibleClass, fetchActiveSchoolYear, fetchPEClasses } from '@/data/classes';
import { thisMonth } from '@/data/day';
import { isOffline } from '@/data/errors';
import {
  type FeeType,
  fetchFeeTypes,
  fetchLevelFees,
  fetchReductions,
  type LevelFee,
  type Reduction,
} from '@/data/fees';
import { fetchPeriodLengths, type PeriodLengths } from '@/data/invoiceComputation';
import { fetchInvoicedStudentIds } from '@/data/invoices';
import { ok } from '@/data/result';
import { fetchStudents, type Student } from '@/data/students';
import { getSchoolId } from '@/session/useAuth';

/** Whom a school can invoice, and for what. */
export type Catalogue = {
  children: Student[];
  classes: AccessibleClass[];
  /** The children who have an invoice of this month. */
  invoicedIds: string[];
  /** Null for a school without an active one, which cannot invoice. */
  year: { id: string; start_date: string; end_date: string } | null;
  feeTypes: FeeType[];
  levelFees: LevelFee[];
  reductions: Reduction[];
  lengths: PeriodLengths;
};

async function fetchYear(schoolId: string) {
  const year = await fetchActiveSchoolYear(schoolId);
  // A failed year is told as no year, which stops invoicing but not the rest; only an offline
  // error stays an error, so that a lost connection is not taken for a school without an active
  // year.
  return year.error === null || isOffline(year.error) ? year : ok(null);
}

export function fetchCatalogue() {
  const schoolId = getSchoolId();
  return {
    children: fetchStudents(schoolId),
    classes: fetchPEClasses(schoolId),
    invoicedIds: fetchInvoicedStudentIds(schoolId, thisMonth()),
    year: fetchYear(schoolId),
    feeTypes: fetchFeeTypes(schoolId),
    levelFees: fetchLevelFees(schoolId),
    reductions: fetchReductions(schoolId),
    lengths: fetchPeriodLengths(schoolId),
  };
}
