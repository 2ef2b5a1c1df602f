/*
 * Plays the life of a contract through real requests to the backend, signing in by turns as a
 * parent and as the direction. Only the device is replaced: printing, sharing, opening links and
 * sending files. Both ways of opening a contract, a shared page or a link to a stored file, end in
 * the variable `shown`, which contentOf hands to the assertions. Each test works on the contract
 * of a different family, and its steps build on each other, so their order matters.
 */
import {
  cancelContract,
  type Contract,
  countPendingContractsForSchool,
  fetchContractByStudent,
  fetchPendingContractsForParent,
  refuseContract,
  sendContractReminder,
  setContractPdf,
  storeContractFile,
} from '@/data/contracts';
import { fetchActiveSchoolYear } from '@/data/classes';
import type { Result } from '@/data/result';
import { openExternalUrl } from '@/device/links';
import { newId } from '@/device/newId';
import { printToPdf, sharePdf } from '@/device/print';
import { getSchoolId, getUserId, signIn, useAuth } from '@/session/useAuth';

import {
  openContractPdf,
  reactivateContract,
  regenerateContract,
  sendContractToParent,
  signContract,
  uploadSignedContract,
} from './contractPdf';

jest.mock('@/device/links');
jest.mock('@/device/print', () => ({ printToPdf: jest.fn(), sharePdf: jest.fn() }));
// Uploads for real, but with the uri written into the body. A stored file can thus be told by its
// text: "%PDF-1.7 signed", "%PDF-1.7 scan" and so on.
jest.mock('@/device/fileTransfer', () => ({
  async sendFile(url: string, uri: string, headers: Record<string, string>) {
    const reply = await fetch(url, { method: 'POST', headers, body: `%PDF-1.7 ${uri}` });
    return { status: reply.status, body: await reply.text() };
  },
}));

const enter = (who: string) => signIn(`${who}@ecole.test`, 'Ecole2027');

/**
 * Fails the test at once when a request answers with an error, so the steps after it can rely on
 * the data.
 */
async function read<T>(request: Promise<Result<T>>) {
  const { data, error } = await request;
  expect(error).toBeNull();
  return data as T;
}

/** Of the family's first child with a contract to sign. */
const pending = async () =>
  (await read(fetchPendingContractsForParent(useAuth.getState().profile!.family_id!)))[0]!;

/**
 * Reads the contract anew, since the object a test holds keeps the state it had when it was
 * fetched.
 */
async function present({ student_id }: Contract) {
  const year = await read(fetchActiveSchoolYear(getSchoolId()));
  return (await read(fetchContractByStudent(student_id, year.id)))!;
}
/** What the phone shows when it opens the contract. */
async function contentOf(contract: Contract) {
  // Emptied first, or an opening that shows nothing would pass with the content of the one before.
  shown = '';
  await read(openContractPdf(contract.id));
  return shown;
}
let shown: string;

beforeEach(() => {
  jest.mocked(sharePdf).mockImplementation(async (html) => void (shown = html));
  jest.mocked(openExternalUrl).mockImplementation(async (address) => {
    shown = await (await fetch(address as string)).text();
    return true;
  });
  // Tells the two prints apart by the heading that the page carries for an electronic signature.
  jest
    .mocked(printToPdf)
    .mockImplementation(async (html) =>
      html.includes('Contrat signé électroniquement') ? 'signed' : 'unsigned',
    );
});

test('a parent signs what was read, and the signature stands without its PDF', async () => {
  await enter('parent');
  const contract = await pending();
  expect(await contentOf(contract)).toContain('unsigned');

  await enter('directrice');
  // Rebuilding changes the contract behind the parent's back, so the copy read earlier is out of
  // date and signing it must fail without touching the status.
  await read(regenerateContract(contract.id));
  await enter('parent');
  const late = await signContract(contract, getUserId(), 'refuse');
  expect(late.error).toContain('CONTRACT_CHANGED');
  expect(await present(contract)).toMatchObject({ status: 'envoye', signed_at: null });

  // Fails a single print, the one inside signContract. The signature is kept, and signed_pdf_url
  // stays null.
  jest.mocked(printToPdf).mockRejectedValueOnce(new Error('No printer'));
  const signed = await read(signContract(await pending(), getUserId(), 'refuse'));
  expect(signed).toMatchObject({ pdf_ready: false, signature_code: expect.any(String) });
  expect(await present(contract)).toMatchObject({
    status: 'signe',
    signed_pdf_url: null,
    content_snapshot: { image_consent: 'refuse' },
  });
  // Opening makes the missing PDF now. The leading space matters: "unsigned" contains "signed" as
  // well, but not after a space.
  expect(await contentOf(contract)).toContain(' signed');
  expect((await refuseContract(contract.id)).error).toContain('déjà signé');

  await enter('directrice');
  expect((await sendContractToParent(contract.id)).error).toContain('déjà signé');
  expect((await regenerateContract(contract.id)).error).toContain('interdite');
  // Once signed, a contract has to be cancelled before it can be offered anew, and reactivating
  // clears the signature.
  await read(cancelContract(contract.id));
  await read(reactivateContract(contract.id));
  expect(await present(contract)).toMatchObject({ status: 'genere', signature_code: null });
  await read(sendContractToParent(contract.id));
});

test('a refused contract is offered anew, recalled and signed on paper', async () => {
  await enter('famille22');
  const contract = await pending();
  await read(refuseContract(contract.id));
  expect(await pending()).toMatchObject({ id: contract.id, status: 'refuse' });

  await enter('directrice');
  // Counted while the contract is refused. The last line expects one fewer, so a refused contract
  // counts as pending and one signed on paper does not.
  const waiting = await read(countPendingContractsForSchool(getSchoolId()));
  expect((await sendContractReminder(contract.id)).error).toBe('Contrat non relançable');
  await read(reactivateContract(contract.id));
  await read(sendContractReminder(contract.id));
  expect(await present(contract)).toMatchObject({ status: 'genere', reminder_count: 1 });

  // Both uploads share this id and so the file name, by which the second is recognised as already
  // recorded and answered with success.
  const scan = newId();
  await read(uploadSignedContract(contract.id, 'scan', getUserId(), scan));
  // Sent again after a lost answer.
  await read(uploadSignedContract(contract.id, 'scan', getUserId(), scan));
  expect(await present(contract)).toMatchObject({ status: 'signe_papier' });
  expect(await contentOf(contract)).toContain('scan');
  expect(await read(countPendingContractsForSchool(getSchoolId()))).toBe(waiting - 1);
});

test('the direction opens the school’s own text, whatever file a parent names', async () => {
  await enter('famille18');
  const contract = await pending();
  // Stores a file under a name like those the app gives and records it as the contract's PDF. The
  // parent then does see that file.
  const forge = async (signed: boolean) => {
    const name = `contrat_${signed ? 'signe_' : ''}PS_1`;
    const file = await read(storeContractFile(contract, name, 'forged'));
    await read(setContractPdf(contract.id, file, signed));
    expect(await contentOf(contract)).toContain('forged');
  };
  await forge(false);
  await enter('directrice');
  expect(await contentOf(contract)).toContain('Contrat en attente de signature');

  await enter('famille18');
  // Without a print signed_pdf_url stays empty, which leaves it for forge to fill.
  jest.mocked(printToPdf).mockRejectedValueOnce(new Error('No printer'));
  await read(signContract(contract, getUserId(), 'refuse'));
  await forge(true);
  await enter('directrice');
  // The direction gets a page built from the contract's own data, so the recorded file plays no
  // part.
  expect(await contentOf(contract)).toContain('Contrat signé électroniquement');
});
