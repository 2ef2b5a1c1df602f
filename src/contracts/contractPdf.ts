import { supabase } from '@/data/client';
import {
  type Contract,
  fetchContractById,
  type ImageConsent,
  isOpen,
  isSigned,
  updateContract,
} from '@/data/contracts';
import { done, failed, mapped, ok, record, type Result, wrap } from '@/data/result';
import { uploadFromUri } from '@/data/uploadFromUri';
import { printToPdf } from '@/device/print';

import { generateContractHTML } from './contractDocument';

const LINK_S = 600;

const files = () => supabase.storage.from('contracts');
const messageOf = (error: unknown) => (error instanceof Error ? error.message : '');

function upload({ school_id, student_id }: Contract, name: string, uri: string) {
  const path = `${school_id}/${student_id}/${name}_${Date.now()}.pdf`;
  return uploadFromUri('contracts', path, uri, 'application/pdf').catch((error) =>
    failed(messageOf(error) || 'Failed to upload PDF'),
  );
}

/** Prints the contract as it stands, stores the file and answers its path. */
export async function generateContractPdf(
  contractId: string,
  signed = false,
): Promise<Result<string>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  const printed = await printToPdf(generateContractHTML(contract)).then(ok, (problem) =>
    failed(messageOf(problem) || 'Failed to render PDF'),
  );
  if (printed.error !== null) return printed;

  const level = contract.content_snapshot.class?.level_name ?? 'contrat';
  const name = `contrat_${signed ? 'signe_' : ''}${level.replace(/[^\w-]/g, '_')}`;
  const stored = await upload(contract, name, printed.data);
  if (stored.error !== null) return stored;
  return mapped(
    done(
      supabase.rpc('rpc_set_contract_pdf_url', {
        p_contract_id: contractId,
        p_pdf_url: stored.data,
        p_signed: signed,
      }),
    ),
    () => stored.data,
  );
}

/** A link to the contract's present PDF, for ten minutes. The PDF is made when there is none. */
export async function getContractPdfSignedUrl(contractId: string): Promise<Result<string>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  const signed = isSigned(contract);
  const stored = signed ? contract.signed_pdf_url : contract.pdf_url;
  const path = stored ? ok(stored) : await generateContractPdf(contractId, signed);
  if (path.error !== null) return path;
  return mapped(wrap(files().createSignedUrl(path.data, LINK_S)), ({ signedUrl }) => signedUrl);
}

/** The backend tells the family. */
export async function sendContractToParent(contractId: string): Promise<Result<null>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  if (!isOpen(contract)) return failed('Contrat déjà signé ou annulé');
  if (!contract.pdf_url) {
    const pdf = await generateContractPdf(contractId);
    if (pdf.error !== null) return pdf;
  }
  return updateContract(contractId, { status: 'envoye', sent_at: new Date().toISOString() });
}

/**
 * Signs what was read: the backend refuses when the contract was rebuilt since. The signature stands
 * also without its PDF, which is then made when it is first opened.
 */
export async function signContract(
  { id, content_snapshot }: Contract,
  signedBy: string,
  imageConsent: ImageConsent,
) {
  const signature = await record<{ signature_code: string; signed_at: string }>(
    supabase.rpc('rpc_sign_contract', {
      p_contract_id: id,
      p_signed_by: signedBy,
      p_auth_method: 'session_active',
      p_image_consent: imageConsent,
      p_generated_at: content_snapshot.generated_at,
    }),
  );
  if (signature.error !== null) return signature;
  const pdf = await generateContractPdf(id, true).catch(() => failed('pdf error'));
  return ok({ ...signature.data, pdf_ready: pdf.error === null });
}

/** Stores the scan of a contract that was signed on paper. */
export async function uploadSignedContract(
  contractId: string,
  uri: string,
  uploadedBy: string,
): Promise<Result<null>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  const stored = await upload(contract, 'contrat_signe_papier', uri);
  if (stored.error !== null) return stored;
  return done(
    supabase.rpc('rpc_upload_signed_contract', {
      p_contract_id: contractId,
      p_signed_pdf_url: stored.data,
      p_uploaded_by_staff: uploadedBy,
    }),
  );
}

const withPdf = async (change: Result<null>, contractId: string): Promise<Result<null>> =>
  change.error === null ? mapped(generateContractPdf(contractId), () => null) : change;

/** Offers a cancelled or refused contract anew, without its signature. */
export async function reactivateContract(contractId: string): Promise<Result<null>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  if (contract.status !== 'annule' && contract.status !== 'refuse')
    return failed('Seul un contrat annulé ou refusé peut être régénéré');
  const reopened = await updateContract(contractId, {
    status: 'genere',
    signed_at: null,
    signed_by: null,
    signature_code: null,
    signed_pdf_url: null,
    signature_auth_method: null,
    refused_at: null,
    refusal_reason: null,
    sent_at: null,
  });
  return withPdf(reopened, contractId);
}

/** Rebuilds the contract from the school's present texts and details. */
export async function regenerateContract(contractId: string): Promise<Result<null>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  if (isSigned(contract)) return failed('Contrat déjà signé, régénération interdite');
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
  const rebuilt = await updateContract(contractId, { content_snapshot: snapshot.data! });
  return withPdf(rebuilt, contractId);
}
