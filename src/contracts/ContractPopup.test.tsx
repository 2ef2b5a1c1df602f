/*
 * Plays a parent's way through the contract sheet, with the data calls and the PDF module mocked.
 * Each test opens the same unsigned contract, and the fetch mock then decides how the contract
 * stands after a failed attempt. What counts is what the sheet tells, whether the given answers
 * survive, and whether the caller is notified.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';

import '@/i18n';
import {
  type Contract,
  fetchContractById,
  type ImageConsent,
  refuseContract,
} from '@/data/contracts';
import { failed, ok } from '@/data/result';

import ContractPopup from './ContractPopup';
import { openContractPdf, signContract } from './contractPdf';

jest.mock('./contractPdf');
// The rest of the module stays real, so the sheet judges the status of these contracts by the true
// rules.
jest.mock('@/data/contracts', () => ({
  ...jest.requireActual('@/data/contracts'),
  fetchContractById: jest.fn(),
  refuseContract: jest.fn(),
}));

const sign = jest.mocked(signContract);
const onActionDone = jest.fn();
const contract = {
  id: 'c',
  status: 'envoye',
  content_snapshot: {
    generated_at: 'first',
    student: { first_name: 'Adam', last_name: 'El Idrissi' },
    school: {},
    contract_texts: { paiement: 'Le 5', reglement: 'De 8 h à 18 h' },
    image_consent: null,
  },
} as unknown as Contract;
const snapshot = contract.content_snapshot;
/**
 * Only the time of generation differs, which is enough for the sheet to treat it as another text.
 */
const rebuilt = { ...contract, content_snapshot: { ...snapshot, generated_at: 'second' } };
const signed = (image_consent: ImageConsent) => ({
  ...contract,
  status: 'signe',
  content_snapshot: { ...snapshot, image_consent },
});
const TOO_LATE = 'Ce contrat ne peut plus être signé';

/** The last one: a confirmation lies above the sheet and bears the same label. */
const press = (label: string) => fireEvent.press(screen.getAllByText(label).at(-1)!);
const accept = async () => {
  await press("J'autorise l'utilisation de l'image");
  await press("J'ai lu le règlement intérieur et j'accepte les conditions");
};

beforeEach(async () => {
  jest.clearAllMocks();
  await render(
    <ContractPopup
      visible
      contract={contract}
      currentUserId="parent"
      onActionDone={onActionDone}
      onClose={() => {}}
    />,
  );
});

test('it signs once, after both answers and a confirmation, also while its PDF is made', async () => {
  // This promise never settles, so the PDF stays in the making throughout the test.
  jest.mocked(openContractPdf).mockReturnValue(new Promise(() => {}));
  await press('Télécharger le PDF');
  await press('Signer le contrat');
  expect(screen.queryByText('Signer numériquement ce contrat ?')).toBeNull();
  await accept();
  await press('Signer le contrat');
  // The first press after both answers only opens the confirmation.
  expect(sign).not.toHaveBeenCalled();

  let answer = (_: Awaited<ReturnType<typeof signContract>>) => {};
  // Keeps the resolver outside, so the test decides when the signature is answered.
  sign.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  // Now the last button with this label is the one in the confirmation; the next press meets a
  // sheet that is already signing.
  await press('Signer le contrat');
  await press('Signer le contrat');
  expect(screen.queryByText('Signer numériquement ce contrat ?')).toBeNull();
  await press('Refuser');
  expect(screen.queryByText('Confirmer le refus ? La direction sera alertée.')).toBeNull();
  expect(sign.mock.calls).toEqual([[contract, 'parent', 'accepte']]);
  expect(onActionDone).not.toHaveBeenCalled();

  answer(ok({ signature_code: 'A', signed_at: '2027-01-01', pdf_ready: true }));
  await waitFor(() => expect(onActionDone).toHaveBeenCalledTimes(1));
});

// The columns are the error, the contract as fetched afterwards, the text to be found and the
// state of the checkbox. True means the tick survived, false that a changed text cleared it, and
// undefined that there is no checkbox because the contract is no longer open.
test.each([
  ['CONTRACT_CHANGED: x', rebuilt, 'Le contrat a été modifié : relisez-le avant de signer.', false],
  ['Failed to fetch', contract, 'Hors connexion', true],
  // The signature had arrived, its answer had not.
  ['BAD_STATE: Contrat non signable', signed('accepte'), 'Signé', undefined],
  // The other parent has signed, and wants no photos.
  ['BAD_STATE: Contrat non signable', signed('refuse'), TOO_LATE, undefined],
  ['Failed to fetch', signed('refuse'), TOO_LATE, undefined],
])('after %s it shows how the contract stands', async (error, present, told, stillAccepted) => {
  sign.mockResolvedValue(failed(error));
  jest.mocked(fetchContractById).mockResolvedValue(ok(present as Contract));
  await accept();
  await press('Signer le contrat');
  // The first press asks, this one confirms.
  await press('Signer le contrat');
  expect(await screen.findByText(told)).toBeTruthy();
  expect(screen.queryByRole('checkbox')?.props.accessibilityState.checked).toBe(stillAccepted);
  expect(onActionDone).not.toHaveBeenCalled();
});

// The contract has changed, but not into a refused one, so the error stays and the signed contract
// is shown with it.
test('who refuses what the other parent has signed learns it', async () => {
  jest.mocked(refuseContract).mockResolvedValue(failed('CONTRACT_STATE: x'));
  jest.mocked(fetchContractById).mockResolvedValue(ok(signed('accepte') as Contract));
  await press('Refuser');
  await press('Confirmer');
  await screen.findByText('Contrat déjà signé ou annulé');
  screen.getByText('Signé');
});
