/*
 * Stores enrolment dossiers and student withdrawals, and enrols children through database
 * procedures. A dossier is created as a row, then moves from status to status through
 * `updateEnrollmentDossier`, which submission, correction and refusal share. Validation goes
 * through a procedure instead, with or without a first invoice, and so do withdrawals and their
 * cancellation. The lists and counts are built from small unfinished queries, to which each reader
 * adds its own filter and order before the request leaves.
 */
import { supabase } from './client';
import type { TablesInsert, TablesUpdate } from './database.types';
import { contentTypeOf, safeFileName } from './files';
import type { NewInvoiceLine } from './invoices';
import { insertOnce, orStands, standing } from './once';
import { type Answered, changed, counted, done, parameters, record, wrap } from './result';
import { uploadSigned } from './signedFiles';

/**
 * Text fields of the staff form that may each be absent or null.
 */
type Text =
  | 'family_id'
  | 'father_name'
  | 'mother_name'
  | 'phone_primary'
  | 'phone_secondary'
  | 'email'
  | 'address'
  | 'city'
  | 'birth_date'
  | 'gender'
  | 'photo_url'
  | 'invoice_period'
  | 'invoice_due_date'
  | 'emergency_contact'
  | 'emergency_phone'
  | 'emergency_relation';

/**
 * What staff fill in to enrol a child without a dossier. The whole object goes through
 * `parameters` into one procedure call, so a field added or renamed here also changes what is
 * sent.
 */
export type StaffEnrollmentForm = {
  /** The child's. */
  id?: string;
  school_id: string;
  /** The child joins the family `family_id`; otherwise a new one is made. */
  use_existing: boolean;
  class_id: string;
  first_name: string;
  last_name: string;
  pe_profile?: { alimentation?: string; hygiene?: string; sieste?: boolean };
  student_status?: 'actif' | 'paiement_requis';
  invoice_lines?: NewInvoiceLine[];
  invoice_total?: number;
  /** Fee types. */
  services?: string[];
  health?: {
    allergies?: string[] | null;
    blood_type?: string | null;
    doctor_name?: string | null;
    doctor_phone?: string | null;
    insurance_company?: string | null;
    insurance_number?: string | null;
    current_treatment?: string | null;
    has_pai?: boolean;
    pai_details?: string | null;
  } | null;
  documents?: {
    carnet_sante?: string | null;
    carte_identite?: string | null;
    certificat_naissance?: string | null;
    photo_enfant?: string | null;
    autres?: string[];
  } | null;
} & Partial<Record<Text, string | null>>;

/** What is absent takes the procedure's own defaults. */
export const createStudentEnrollment = (form: StaffEnrollmentForm) =>
  record<{ family_id: string; invoice_id: string | null }>(
    supabase.rpc('create_student_enrollment', parameters(form)),
  );

/**
 * The phone's clock as a UTC instant, which dates both the changes and the submissions.
 */
const now = () => new Date().toISOString();

/** One row; a reader without the right finds none. */
export const fetchDossierById = (dossierId: string) =>
  wrap(supabase.from('enrollment_dossiers').select().eq('id', dossierId).single());
export type EnrollmentDossier = Answered<typeof fetchDossierById>;

export const createEnrollmentDossier = (row: TablesInsert<'enrollment_dossiers'>) =>
  insertOnce('enrollment_dossiers', row);

/**
 * `updated_at` comes after the spread, so a value passed by the caller is overwritten. `select()`
 * makes the update answer the rows it touched: without it, an id that matches no row would look
 * the same as a success.
 */
export const updateEnrollmentDossier = (
  dossierId: string,
  values: TablesUpdate<'enrollment_dossiers'>,
) =>
  changed(
    supabase
      .from('enrollment_dossiers')
      .update({ ...values, updated_at: now() })
      .eq('id', dossierId)
      .select(),
  );

/**
 * Submitting again after a correction sets a new `submitted_at`, which moves the dossier behind
 * those already waiting in `fetchPendingDossiers`. The earlier `correction_message` is not touched
 * here.
 */
export const submitDossier = (dossierId: string) =>
  updateEnrollmentDossier(dossierId, { status: 'soumis', submitted_at: now() });

/** The backend lets the direction decide on files that still wait, and on no others. */
export const requestDossierCorrection = (dossierId: string, message: string) =>
  updateEnrollmentDossier(dossierId, {
    status: 'correction_demandee',
    correction_message: message,
  });

/**
 * Both calls must name the same dossier and the same status: whoever changes 'refuse' in one has
 * to change it in the other.
 */
export const rejectDossier = (dossierId: string) =>
  orStands(
    updateEnrollmentDossier(dossierId, { status: 'refuse' }),
    standing('enrollment_dossiers', dossierId, 'refuse'),
  );

/**
 * Makes the file's child with its services and its first invoice. The backend refuses a file that was
 * changed since it was read, which `updatedAt` tells.
 */
export const validateDossierAndInvoice = (validation: {
  /** The child's. */
  id?: string;
  dossierId: string;
  classId: string;
  validatedBy: string;
  services: string[];
  invoiceLines: NewInvoiceLine[];
  totalMad: number;
  period: string;
  dueDate: string;
  notes?: string | null;
  /**
   * Null becomes undefined, which JSON leaves out, so the procedure then receives no
   * `p_updated_at` at all.
   */
  updatedAt: string | null;
}) =>
  record<{ invoice_id: string | null }>(
    supabase.rpc('rpc_validate_dossier_and_invoice', {
      p_dossier_id: validation.dossierId,
      p_class_id: validation.classId,
      p_validated_by: validation.validatedBy,
      p_services: validation.services,
      p_invoice_lines: validation.invoiceLines,
      p_total_mad: validation.totalMad,
      p_period: validation.period,
      p_due_date: validation.dueDate,
      p_invoice_notes: validation.notes ?? undefined,
      p_id: validation.id,
      p_updated_at: validation.updatedAt ?? undefined,
    }),
  );

/**
 * Validation without billing: no lines, total, period or due date are sent, and the answer's
 * `invoice_id` is typed as null. A null `updatedAt` is left out of the request here too.
 */
export const validateDossier = (
  dossierId: string,
  classId: string,
  validatedBy: string,
  services: string[],
  id: string | undefined,
  updatedAt: string | null,
) =>
  record<{ invoice_id: null }>(
    supabase.rpc('validate_dossier', {
      p_dossier_id: dossierId,
      p_class_id: classId,
      p_validated_by: validatedBy,
      p_services: services,
      p_id: id,
      p_updated_at: updatedAt ?? undefined,
    }),
  );

/** Answers the signed address that the file keeps. */
export const uploadDossierDocument = (
  schoolId: string,
  folderKey: string,
  base64: string,
  fileName: string,
) =>
  uploadSigned(
    'documents',
    `${schoolId}/enrollment/${folderKey}/${safeFileName(fileName)}`,
    base64,
    contentTypeOf(fileName, 'image/jpeg'),
  );

/**
 * Shared by the pending list and `fetchPendingDossiersCount` so that both agree. A dossier sent
 * back for correction still counts as waiting.
 */
const WAITING = ['soumis', 'en_verification', 'correction_demandee'];

/**
 * Not sent yet: a Supabase query leaves when it is awaited, so callers can still add to it. The
 * embedded family does not filter, so a dossier without one stays in the list with `families`
 * null.
 */
const ofSchool = (schoolId: string) =>
  supabase
    .from('enrollment_dossiers')
    .select('*, families(father_name, mother_name)')
    .eq('school_id', schoolId);

/**
 * One family's dossiers in every status, newest first, without the parents' names that `ofSchool`
 * adds.
 */
export const fetchMyDossiers = (schoolId: string, familyId: string) =>
  wrap(
    supabase
      .from('enrollment_dossiers')
      .select()
      .eq('school_id', schoolId)
      .eq('family_id', familyId)
      .order('created_at', { ascending: false }),
  );

export const fetchAllDossiers = (schoolId: string) =>
  wrap(ofSchool(schoolId).order('created_at', { ascending: false }));

/**
 * Oldest submission first: one of 3 March stands before one of 5 March. Postgres puts rows without
 * `submitted_at` last in this order.
 */
export const fetchPendingDossiers = (schoolId: string) =>
  wrap(ofSchool(schoolId).in('status', WAITING).order('submitted_at'));

/**
 * Recent means last changed, not last created: an old dossier that `updateEnrollmentDossier` has
 * just touched comes first.
 */
export const fetchRecentDossiers = (schoolId: string, limit = 10) =>
  wrap(
    supabase
      .from('enrollment_dossiers')
      .select('id, child_first_name, child_last_name, status, submitted_at, validated_at')
      .eq('school_id', schoolId)
      .order('updated_at', { ascending: false })
      .limit(limit),
  );

/**
 * `head: true` asks for the exact count alone, so no rows travel however many dossiers there are.
 */
const countOf = (schoolId: string) =>
  supabase
    .from('enrollment_dossiers')
    .select('id', { count: 'exact', head: true })
    .eq('school_id', schoolId);

/** The backend's own answer, with its `count`. */
export const countPendingDossiers = (schoolId: string) => countOf(schoolId).eq('status', 'soumis');

/**
 * Counts all three waiting statuses, whereas `countPendingDossiers` counts 'soumis' alone. With 4
 * submitted and 2 sent back for correction, this gives 6 and the other 4.
 */
export const fetchPendingDossiersCount = (schoolId: string) =>
  counted(countOf(schoolId).in('status', WAITING));

export const withdrawStudent = (withdrawal: {
  id?: string;
  studentId: string;
  schoolId: string;
  reason: string;
  /**
   * Null or absent, it is sent as an empty text, while an absent `id` is left out of the request.
   */
  reasonDetails?: string | null;
  effectiveDate: string;
  withdrawnBy: string;
}) =>
  done(
    supabase.rpc('withdraw_student', {
      p_student_id: withdrawal.studentId,
      p_school_id: withdrawal.schoolId,
      p_reason: withdrawal.reason,
      p_reason_details: withdrawal.reasonDetails ?? '',
      p_effective_date: withdrawal.effectiveDate,
      p_withdrawn_by: withdrawal.withdrawnBy,
      p_id: withdrawal.id,
    }),
  );

/**
 * Ordered by when the withdrawal was recorded, not by its effective date: one entered today for
 * last month comes first.
 */
export const fetchWithdrawalHistory = (schoolId: string) =>
  wrap(
    supabase
      .from('student_withdrawals')
      .select('*, students(first_name, last_name)')
      .eq('school_id', schoolId)
      .order('created_at', { ascending: false }),
  );

/**
 * Takes the id of the withdrawal's own row, not the child's.
 */
export const cancelWithdrawal = (withdrawalId: string) =>
  done(supabase.rpc('cancel_withdrawal', { p_withdrawal_id: withdrawalId }));
