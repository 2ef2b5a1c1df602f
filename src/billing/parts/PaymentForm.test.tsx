/*
 * Tests the payment form through what a user reads, types and presses, with the saving of payments
 * mocked. A small wrapper holds the form's details in state, as a real parent would, and mounts
 * the toasts so that messages can be found on screen. The cases cover the proposed amount, double
 * presses, a lost answer, refusals and the date of a page left open. They run in French, so the
 * labels must match that translation.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';

import '@/i18n';
import type { InvoiceDetail } from '@/data/invoices';
import { createPaymentRecord } from '@/data/payments';
import { failed, ok } from '@/data/result';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import { type PaymentDetails, PaymentForm } from './PaymentForm';

// Mocked as a whole, so no payment leaves the test and createPaymentRecord gives undefined until a
// test queues an answer.
jest.mock('@/data/payments');

const create = jest.mocked(createPaymentRecord);
const onRecorded = jest.fn();
const reload = jest.fn();

const payment = (id: string, status: string, amount_mad: number) => ({
  id,
  status,
  amount_mad,
  method: 'especes',
  payment_date: '2027-01-02',
  received_by: 'director',
});
/**
 * Only the confirmed payment counts against the total: 1000.1 less 300.2 leaves 699.9. Plain
 * subtraction in JavaScript gives 699.9000000000001, so these numbers fail without rounding. The
 * 200 still pending is shown but not deducted.
 */
const invoice = {
  id: 'i',
  family_id: 'f',
  invoice_number: 'F-1',
  total_mad: 1000.1,
  status: 'partiel',
  families: { father_name: 'Alami', mother_name: null },
  invoice_lines: [],
  payments: [payment('a', 'confirme', 300.2), payment('b', 'en_attente', 200)],
} as unknown as InvoiceDetail;

/**
 * Merges each partial change into the details, without which typed values would be lost. The notes
 * start as a single space to check that blank text is not sent.
 */
function Form({ date = '2027-01-15' }: { date?: string | null }) {
  const [details, setDetails] = useState<PaymentDetails>({
    method: 'especes',
    date,
    reference: '',
    notes: ' ',
  });
  return (
    <>
      <PaymentForm
        invoice={invoice}
        bank={null}
        details={details}
        onChange={(part) => setDetails({ ...details, ...part })}
        recorded={false}
        onRecorded={onRecorded}
        reload={reload}
      />
      <Toasts />
    </>
  );
}

/**
 * Matches only the start of the label, so what follows the word does not matter.
 */
const confirm = () => fireEvent.press(screen.getByRole('button', { name: /^Confirmer/ }));

// The profile is set before the form is rendered, because the payment is expected to carry its
// school and its director.
beforeEach(async () => {
  jest.clearAllMocks();
  useAuth.setState({ profile: { id: 'director', school_id: 'school' } as never });
  await render(<Form />);
});

test('what remains is proposed to the centime, more is refused, and two presses pay once', async () => {
  const amount = screen.getByLabelText('Montant (MAD)');
  expect(amount.props.value).toBe('699.9');
  // Just 0.1 above what remains, so the limit is tested closely.
  await fireEvent.changeText(amount, '700');
  await confirm();
  screen.getByText('Montant > 699.9 MAD');
  expect(create).not.toHaveBeenCalled();

  // What the parent has declared may be this very money.
  screen.getByText('Paiements en attente');
  screen.getByText(/200\sMAD/);

  // A decimal comma is typed on purpose; 150.5 has to be sent.
  await fireEvent.changeText(amount, '150,50');
  await fireEvent.press(screen.getByText('Chèque'));
  await fireEvent.changeText(screen.getByLabelText('N° chèque'), ' 77 ');
  // Keeps the resolver of a promise left open, so the test decides when the answer comes.
  let answer = (_: unknown) => {};
  create.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)) as never);
  // Both presses fall before the answer, and the single call expected below proves that the second
  // was ignored.
  await confirm();
  await confirm();
  await act(async () => answer(ok(payment('c', 'confirme', 150.5))));
  // The reference has lost its spaces and the blank notes have become undefined. The id is made by
  // the form, so only its type is checked.
  expect(create.mock.calls).toEqual([
    [
      {
        id: expect.any(String),
        invoice_id: 'i',
        family_id: 'f',
        school_id: 'school',
        amount_mad: 150.5,
        method: 'cheque',
        reference: '77',
        notes: undefined,
        received_by: 'director',
        payment_date: '2027-01-15',
      },
    ],
  ]);
  expect(onRecorded.mock.calls).toEqual([[150.5]]);
});

test('a payment whose answer got lost is the same one at the next press', async () => {
  create.mockResolvedValueOnce(failed('NO_ANSWER'));
  await confirm();
  // With no answer it is unknown whether the payment was stored, so the form must neither report
  // success nor reload.
  expect([onRecorded, reload].map((told) => told.mock.calls)).toEqual([[], []]);
  create.mockResolvedValueOnce(ok(payment('c', 'confirme', 699.9)) as never);
  await confirm();
  expect(onRecorded.mock.calls).toEqual([[699.9]]);
  // The retry has to carry the id of the first attempt, so that the two can be recognised as one
  // payment.
  const [lost, again] = create.mock.calls.map(([{ id }]) => id);
  expect(again).toBe(lost);
});

// Each row pairs a refusal with the message it must lead to. The typed 500 has to survive, and one
// reload brings in what the invoice has received since.
test.each([
  ['ALREADY_SENT: …', /Une première version est déjà enregistrée/],
  ['AMOUNT_EXCEEDS_REMAINING: …', /Le montant dépasse le reste à payer/],
])('a refusal shows what the invoice has received: %s', async (refusal, told) => {
  create.mockResolvedValueOnce(failed(refusal));
  await fireEvent.changeText(screen.getByLabelText('Montant (MAD)'), '500');
  await confirm();
  screen.getByText(told);
  expect(screen.getByLabelText('Montant (MAD)').props.value).toBe('500');
  expect(reload).toHaveBeenCalledTimes(1);
  expect(onRecorded).not.toHaveBeenCalled();
});

// A null date stands for the day of the press, not the day the form was opened.
test('on a page left open overnight, money is noted on the day of the press', async () => {
  // Months count from 0, so this is 4 January at 18:00 local time. The form is rendered again
  // under the fake clock, with no date given.
  jest.useFakeTimers({ now: new Date(2027, 0, 4, 18) });
  await render(<Form date={null} />);
  create.mockResolvedValueOnce(failed('NO_ANSWER'));
  // Moving the clock fires no timers by itself; the 20 seconds after it let those of the form run
  // at the new date.
  jest.setSystemTime(new Date(2027, 0, 5, 8));
  await act(() => jest.advanceTimersByTimeAsync(20_000));
  await confirm();
  expect(create).toHaveBeenCalledWith(expect.objectContaining({ payment_date: '2027-01-05' }));
  jest.useRealTimers();
});
