/*
 * Tests the sheet where a parent declares a payment, with storage and the file chooser mocked.
 * Each test starts from an open sheet for an invoice with 500.5 left to declare, then presses the
 * real labels. Together they check what is sent, what survives a refusal and which refusal is
 * handed to the parent component instead of being shown.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import { declarePayment, uploadPaymentReceipt } from '@/data/payments';
import { failed, ok } from '@/data/result';
import { choosePdf } from '@/device/documents';
import { useAuth } from '@/session/useAuth';

import { DeclareSheet } from './DeclareSheet';

jest.mock('@/data/payments');
jest.mock('@/device/documents');

const declare = jest.mocked(declarePayment);
const upload = jest.mocked(uploadPaymentReceipt);
const document = jest.mocked(choosePdf);
const onDeclared = jest.fn();
const onRefused = jest.fn();

/**
 * The largest size accepted: one byte more is refused, exactly this size passes.
 */
const TEN_MB = 10 * 1024 * 1024;
const pdf = (size: number) => ({ uri: 'file:///recu.pdf', name: 'recu.pdf', size });
const press = (label: string) => fireEvent.press(screen.getByLabelText(label));

beforeEach(async () => {
  jest.clearAllMocks();
  // Success is the default; a test that needs a refusal queues it for one call, after which this
  // applies again.
  declare.mockResolvedValue(ok({}) as never);
  useAuth.setState({ profile: { id: 'parent', school_id: 'school' } as never });
  await render(
    <DeclareSheet
      visible
      onClose={() => {}}
      invoice={{ id: 'i', family_id: 'f' }}
      undeclared={500.5}
      onDeclared={onDeclared}
      onRefused={onRefused}
      reload={async () => {}}
    />,
  );
});

test('it proposes what remains, and sends a sum of a French keyboard whole', async () => {
  const amount = screen.getByLabelText('Montant');
  expect(amount.props.value).toBe('500.5');
  // An emptied amount must not be sent, nor fall back to the proposed sum.
  await fireEvent.changeText(amount, '');
  await press('Confirmer');
  expect(declare).not.toHaveBeenCalled();

  // The decimal comma must be read as a point: 150,50 becomes 150.5, not 150 or 15050.
  await fireEvent.changeText(amount, '150,50');
  await fireEvent.press(screen.getByText('Chèque'));
  await fireEvent.changeText(screen.getByLabelText('N° chèque'), ' 77 ');
  await fireEvent.changeText(screen.getByLabelText('Notes'), '  ');
  await press('Confirmer');
  // Comparing the whole list of calls also proves that only one was made. The reference is trimmed
  // from ' 77 ' to '77', and notes of spaces only become null.
  expect(declare.mock.calls).toEqual([
    [
      {
        id: expect.any(String),
        invoice_id: 'i',
        family_id: 'f',
        school_id: 'school',
        amount_mad: 150.5,
        method: 'cheque',
        reference: '77',
        notes: null,
        declared_by: 'parent',
        receipt_url: null,
      },
    ],
  ]);
  expect(onDeclared).toHaveBeenCalledTimes(1);
});

test('a refusal is told with everything kept, and a second try sends no second receipt', async () => {
  // The first file is over the limit and is refused with a message; the second is kept as the
  // receipt.
  document.mockResolvedValueOnce(pdf(TEN_MB + 1)).mockResolvedValueOnce(pdf(TEN_MB));
  await press('PDF');
  screen.getByText('Fichier trop volumineux (max 10 MB)');
  await press('PDF');

  // The first upload fails, so no declaration may follow without its receipt. The second one
  // succeeds and gives the address to send.
  upload.mockResolvedValueOnce(failed('Failed to fetch')).mockResolvedValueOnce(ok('address'));
  await press('Confirmer');
  screen.getByText('Hors connexion');
  expect(declare).not.toHaveBeenCalled();

  // Here the receipt is already uploaded and only the declaration is refused, so the sheet must
  // keep the file and show an alert.
  declare.mockResolvedValueOnce(failed('AMOUNT_EXCEEDS_REMAINING: x'));
  await press('Confirmer');
  screen.getByRole('alert');
  screen.getByText('recu.pdf');
  expect(onDeclared).not.toHaveBeenCalled();

  await press('Confirmer');
  // Three confirmations but two uploads, one failed and one successful: the last try reuses the
  // stored address.
  expect(upload).toHaveBeenCalledTimes(2);
  expect(declare).toHaveBeenLastCalledWith(expect.objectContaining({ receipt_url: 'address' }));
  expect(onDeclared).toHaveBeenCalledTimes(1);
});

test('a school that takes no declarations any more says how to pay instead', async () => {
  // Unlike the other refusals, this one cannot be solved by trying again in the sheet, so it goes
  // to onRefused and no alert is shown.
  declare.mockResolvedValueOnce(failed('DECLARATION_DISABLED: x'));
  await press('Confirmer');
  expect(onRefused).toHaveBeenCalledTimes(1);
  expect(screen.queryByRole('alert')).toBeNull();
});
