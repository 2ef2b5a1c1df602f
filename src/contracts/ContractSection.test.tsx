/*
 * Renders the section beside the toast host and presses the reminder button while the family's
 * account changes from 'bloque' to 'actif' between presses. The account lookup and two contract
 * calls are mocked while the rest of the contracts module stays real, so the gate under test is
 * the section's own. The blocked case has to come first, while the reminder's call count is still
 * zero.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import { type Contract, fetchContractById, sendContractReminder } from '@/data/contracts';
import { fetchFamilyAccount } from '@/data/families';
import { ok } from '@/data/result';
import { Toasts } from '@/ui';

import { ContractSection } from './ContractSection';

jest.mock('@/data/families');
jest.mock('@/data/contracts', () => ({
  ...jest.requireActual('@/data/contracts'),
  fetchContractById: jest.fn(),
  sendContractReminder: jest.fn(),
}));

const contract = { id: 'c', status: 'envoye', family_id: 'f' } as Contract;

test('parents who cannot sign in are not reminded, and one reads so', async () => {
  jest.mocked(fetchContractById).mockResolvedValue(ok(contract));
  jest.mocked(sendContractReminder).mockResolvedValue(ok(null));
  await render(
    <>
      <ContractSection
        contract={contract}
        onChange={() => {}}
        onSign={() => {}}
        onUploadPaper={() => {}}
      />
      <Toasts />
    </>,
  );
  const remind = async (status: string) => {
    jest.mocked(fetchFamilyAccount).mockResolvedValue(ok({ status, email: null }));
    await fireEvent.press(screen.getByText('Relancer le parent'));
  };
  await remind('bloque');
  await screen.findByText("Aucun compte parent n'a pu être prévenu");
  expect(sendContractReminder).not.toHaveBeenCalled();
  await remind('actif');
  await screen.findByText('Rappel envoyé au parent');
  expect(sendContractReminder).toHaveBeenCalledTimes(1);

  // Nothing can be confirmed that would then not be done.
  jest.mocked(sendContractReminder).mockReturnValue(new Promise(() => {}));
  // This reminder's promise never settles, so it stays the running action and every row except
  // 'open' loses its press handler; pressing cancel then raises no question.
  await remind('actif');
  await fireEvent.press(screen.getByText('Annuler le contrat'));
  expect(screen.queryByText('Non')).toBeNull();
});
