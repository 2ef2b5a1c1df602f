import {
  type Contract,
  fetchContractById,
  type ImageConsent,
  isOpen,
  isSigned,
  rebuildContract,
  recordPaperSignature,
  recordSignature,
  setContractPdf,
  signContractFile,
  storeContractFile,
  updateContract,
} from '@/data/contracts';
import { failed, mapped, ok, type Result } from '@/data/result';
import { openExternalUrl } from '@/device/links';
import { newId } from '@/device/newId';
import { printToPdf, sharePdf } from '@/device/print';
import { nameOf } from '@/i18n/names';
import { withSystemUi } from '@/session/appLock';
import { isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';

import { generateContractHTML } from './contractDocument';

/** Prints the contract as it stands, stores the file and answers its path. */
export async function generateContractPdf(
  contractId: string,
  signed = false,
): Promise<Result<string>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  const printed = await printToPdf(generateContractHTML(contract)).then(ok, (problem) =>
    failed((problem as Error).message || 'Failed to render PDF'),
  );
  if (printed.error !== null) return printed;

  const level = contract.content_snapshot.class?.level_name ?? 'contrat';
  const name = `contrat_${signed ? 'signe_' : ''}${level.replace(/[^\w-]/g, '_')}`;
  const stored = await storeContractFile(contract, `${name}_${Date.now()}`, printed.data);
  if (stored.error !== null) return stored;
  return mapped(setContractPdf(contractId, stored.data, signed), () => stored.data);
}

/** A link to the contract's present PDF, for ten minutes. The PDF is made when there is none. */
export async function getContractPdfSignedUrl(contractId: string): Promise<Result<string>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  const signed = isSigned(contract);
  const stored = signed ? contract.signed_pdf_url : contract.pdf_url;
  const path = stored ? ok(stored) : await generateContractPdf(contractId, signed);
  return path.error === null ? signContractFile(path.data) : path;
}

/**
 * Shows the contract outside the app. A parent's phone may have stored any PDF, so the school's print
 * the contract itself; only one that was signed on paper is a file.
 */
export async function openContractPdf(contractId: string): Promise<Result<unknown>> {
  if (!isParent(useAuth.getState().profile?.role_name ?? '')) {
    const { data: contract, error } = await fetchContractById(contractId);
    if (error !== null) return failed(error);
    if (contract.status !== 'signe_papier') {
      const name = `Contrat ${nameOf(contract.content_snapshot.student)}`;
      await withSystemUi(() => sharePdf(generateContractHTML(contract), name));
      return ok(null);
    }
  }
  const link = await getContractPdfSignedUrl(contractId);
  if (link.error === null) await openExternalUrl(link.data);
  return link;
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

/** The signature stands also without its PDF, which is then made when it is first opened. */
export async function signContract(
  contract: Contract,
  signedBy: string,
  imageConsent: ImageConsent,
) {
  const signature = await recordSignature(contract, signedBy, imageConsent);
  if (signature.error !== null) return signature;
  const pdf = await generateContractPdf(contract.id, true).catch(() => failed('pdf error'));
  return ok({ ...signature.data, pdf_ready: pdf.error === null });
}

/** Stores the scan of a contract that was signed on paper; under the same id it is the same scan. */
export async function uploadSignedContract(
  contractId: string,
  uri: string,
  uploadedBy: string,
  id = newId(),
): Promise<Result<null>> {
  const { data: contract, error } = await fetchContractById(contractId);
  if (error !== null) return failed(error);
  const name = `contrat_signe_papier_${id}`;
  // Recorded by a first try whose answer got lost: what is signed takes no other file.
  if (contract.signed_pdf_url?.endsWith(`/${name}.pdf`)) return ok(null);
  const stored = await storeContractFile(contract, name, uri);
  if (stored.error !== null) return stored;
  return recordPaperSignature(contractId, stored.data, uploadedBy);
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
  return withPdf(await rebuildContract(contract), contractId);
}
