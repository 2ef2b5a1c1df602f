/*
 * Reads and changes school contracts through Supabase, covering the table rows, the PDFs in the
 * contracts bucket and the signing calls. Queries go through the wrappers of ./result, so callers
 * get a Result to check for an error. Plain column changes pass through updateContract, while PDF
 * paths and signatures go through database functions. A PDF has to be stored first, since the
 * functions that record it take only its path. Rebuilding replaces the snapshot, whose
 * generated_at is later sent along when the contract is signed.
 */
import { supabase } from './client';
import type { Tables, TablesUpdate } from './database.types';
import { changed, counted, done, failed, mapped, record, type Result, wrap } from './result';
import { uploadFromUri } from './uploadFromUri';

export type ContractStatus = 'genere' | 'envoye' | 'signe' | 'signe_papier' | 'refuse' | 'annule';
export type ImageConsent = 'accepte' | 'refuse';
export type PaymentModes = Record<'cash' | 'check' | 'transfer' | 'card', boolean>;

type Texts<Name extends string> = Record<Name, string | null>;

/** What the contract shows, as it stood when the backend made it. */
export type ContractSnapshot = {
  generated_at: string;
  student: Texts<
    'first_name' | 'last_name' | 'birth_date' | 'birth_place' | 'gender' | 'nationality'
  >;
  class: Texts<'class_name' | 'level_name'> | null;
  family: Texts<
    | 'father_name'
    | 'father_profession'
    | 'mother_name'
    | 'mother_profession'
    | 'phone_primary'
    | 'phone_secondary'
    | 'email'
    | 'address'
    | 'city'
    | 'emergency_contact'
    | 'emergency_phone'
    | 'emergency_relation'
  >;
  school: Texts<
    | 'name'
    | 'logo_url'
    | 'address'
    | 'city'
    | 'phone'
    | 'email'
    | 'bank_name'
    | 'bank_account_holder'
    | 'bank_rib'
    | 'ice'
    | 'if_fiscal'
    | 'patente'
    | 'rc'
    | 'cnss'
  > & { payment_modes?: PaymentModes };
  /**
   * The version stays a number, unlike the texts beside it, which may be null.
   */
  contract_texts: Texts<'paiement' | 'image' | 'parents' | 'reglement'> & { version: number };
  image_consent: ImageConsent | null;
};

/**
 * The generated row types have status as a plain string and the snapshot as Json. Both are
 * narrowed for the compiler only; nothing checks the values at run time.
 */
export type Contract = Omit<Tables<'contracts'>, 'status' | 'content_snapshot'> & {
  status: ContractStatus;
  content_snapshot: ContractSnapshot;
};
export type ContractOfChild = Contract & {
  students: Pick<Tables<'students'>, 'first_name' | 'last_name' | 'photo_url'> | null;
};

/**
 * Wider than isOpen: a refused contract is still listed and counted as pending, though it can no
 * longer be reminded.
 */
const PENDING = ['genere', 'envoye', 'refuse'];

/** Still to be signed or refused. */
export const isOpen = ({ status }: Pick<Contract, 'status'>) =>
  status === 'genere' || status === 'envoye';
export const isSigned = ({ status }: Pick<Contract, 'status'>) =>
  status === 'signe' || status === 'signe_papier';

const contracts = () => supabase.from('contracts');

/**
 * single() makes a missing row an error, so a successful result holds a contract.
 */
export const fetchContractById = (contractId: string) =>
  wrap(contracts().select().eq('id', contractId).single()) as Promise<Result<Contract>>;

/**
 * maybeSingle() answers null when the child has no contract for that year; more than one matching
 * row is an error.
 */
export const fetchContractByStudent = (studentId: string, schoolYearId: string) =>
  wrap(
    contracts()
      .select()
      .eq('student_id', studentId)
      .eq('school_year_id', schoolYearId)
      .maybeSingle(),
  ) as Promise<Result<Contract | null>>;

/**
 * Returns an unfinished query, newest first, to which callers add their own filters before
 * wrapping it.
 */
const withChild = () =>
  contracts()
    .select('*, students(first_name, last_name, photo_url)')
    .order('created_at', { ascending: false });

export const fetchPendingContractsForParent = (familyId: string) =>
  wrap(withChild().eq('family_id', familyId).in('status', PENDING)) as Promise<
    Result<ContractOfChild[]>
  >;

export const fetchContractsForSchool = (
  schoolId: string,
  { status }: { status?: ContractStatus | ContractStatus[] } = {},
) => {
  const all = withChild().eq('school_id', schoolId);
  // flat() lets one status or a list through the same filter: 'signe' becomes ['signe'], and
  // ['genere', 'envoye'] stays as it is. An empty list is truthy, so it matches no rows instead of
  // lifting the filter.
  return wrap(status ? all.in('status', [status].flat()) : all) as Promise<
    Result<ContractOfChild[]>
  >;
};

/**
 * head: true asks for the exact count without transferring the rows.
 */
export const countPendingContractsForSchool = (schoolId: string) =>
  counted(
    contracts()
      .select('id', { count: 'exact', head: true })
      .eq('school_id', schoolId)
      .in('status', PENDING),
  );

const now = () => new Date().toISOString();

/** The backend refuses what the contract's state no longer allows. */
export const updateContract = (contractId: string, values: TablesUpdate<'contracts'>) =>
  mapped(changed(contracts().update(values).eq('id', contractId).select('id')), () => null);

/**
 * Without a reason, null is written, which clears any reason stored earlier.
 */
export const refuseContract = (contractId: string, reason: string | null = null) =>
  updateContract(contractId, { status: 'refuse', refused_at: now(), refusal_reason: reason });

export const cancelContract = (contractId: string) =>
  updateContract(contractId, { status: 'annule' });

export const markContractPopupShown = (contractId: string) =>
  updateContract(contractId, { last_popup_shown_at: now() });

/** The backend tells the family. */
export async function sendContractReminder(contractId: string): Promise<Result<null>> {
  // Reads the row afresh, so the status check and the count don't rest on a copy the caller may
  // have held for a while.
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  if (!isOpen(contract)) return failed('Contrat non relançable');
  // A null count is taken as 0, so the first reminder stores 1 and a stored 2 becomes 3.
  return updateContract(contractId, {
    reminder_count: (contract.reminder_count ?? 0) + 1,
    last_reminder_at: now(),
  });
}

/** Stores a PDF and answers its path; `name` tells which of the contract's files it is. */
export const storeContractFile = (
  { school_id, student_id }: Contract,
  name: string,
  uri: string,
): Promise<Result<string>> =>
  uploadFromUri(
    'contracts',
    `${school_id}/${student_id}/${name}.pdf`,
    uri,
    'application/pdf',
  ).catch((reason: Error) => failed(reason.message || 'Failed to upload PDF'));

export const setContractPdf = (contractId: string, path: string, signed: boolean) =>
  done(
    supabase.rpc('rpc_set_contract_pdf_url', {
      p_contract_id: contractId,
      p_pdf_url: path,
      p_signed: signed,
    }),
  );

/**
 * In seconds, so a link works for ten minutes.
 */
const LINK_S = 600;

/**
 * Takes the path inside the bucket, not a URL. Links expire, so keep the path and ask for a new
 * link when needed.
 */
export const signContractFile = (path: string) =>
  mapped(
    wrap(supabase.storage.from('contracts').createSignedUrl(path, LINK_S)),
    ({ signedUrl }) => signedUrl,
  );

/** The backend refuses when the contract was rebuilt since it was read. */
export const recordSignature = (
  { id, content_snapshot }: Contract,
  signedBy: string,
  imageConsent: ImageConsent,
) =>
  record<{ signature_code: string; signed_at: string }>(
    supabase.rpc('rpc_sign_contract', {
      p_contract_id: id,
      p_signed_by: signedBy,
      p_auth_method: 'session_active',
      p_image_consent: imageConsent,
      p_generated_at: content_snapshot.generated_at,
    }),
  );

export const recordPaperSignature = (contractId: string, path: string, uploadedBy: string) =>
  done(
    supabase.rpc('rpc_upload_signed_contract', {
      p_contract_id: contractId,
      p_signed_pdf_url: path,
      p_uploaded_by_staff: uploadedBy,
    }),
  );

/** Gives the contract the school's present texts and details. */
export async function rebuildContract(contract: Contract): Promise<Result<null>> {
  // The snapshot is built from the child's newest invoice of the contract's year. limit(1) still
  // answers a list, so having no invoice arrives as an empty list, not as an error.
  const invoices = await wrap(
    supabase
      .from('invoices')
      .select('id')
      .eq('student_id', contract.student_id)
      .eq('school_year_id', contract.school_year_id)
      .order('created_at', { ascending: false })
      .limit(1),
  );
  if (invoices.error !== null) return invoices;
  const [invoice] = invoices.data;
  if (!invoice) return failed('Aucune facture associée');
  const snapshot = await wrap(
    supabase.rpc('build_contract_snapshot', {
      p_student_id: contract.student_id,
      p_invoice_id: invoice.id,
    }),
  );
  if (snapshot.error !== null) return snapshot;
  // Only the stored row changes. The contract passed in keeps its old generated_at, so fetch it
  // again before calling recordSignature.
  return updateContract(contract.id, { content_snapshot: snapshot.data! });
}
