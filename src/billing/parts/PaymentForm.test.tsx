import { act, fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import type { InvoiceDetail } from '@/data/invoices';
import { createPaymentRecord } from '@/data/payments';
import { failed } from '@/data/result';
import { useAuth } from '@/session/useAuth';

import { PaymentForm } from './PaymentForm';

jest.mock('@/data/payments');

const invoice = { id: 'i', status: 'envoye', total_mad: 500, payments: [], invoice_lines: [] };

test.each([
  ['the day of the press, on a page left open overnight', null, '2027-01-05'],
  ['the day that was chosen', '2027-01-02', '2027-01-02'],
])('money is noted on %s', async (_, date, noted) => {
  jest.useFakeTimers({ now: new Date(2027, 0, 4, 18) });
  useAuth.setState({ profile: { id: 'u', school_id: 's' } as never });
  jest.mocked(createPaymentRecord).mockResolvedValue(failed('Failed to fetch'));
  await render(
    <PaymentForm
      invoice={invoice as unknown as InvoiceDetail}
      bank={null}
      details={{ method: 'especes', date, reference: '', notes: '' }}
      onChange={() => {}}
      recorded={false}
      onRecorded={() => {}}
      reload={async () => {}}
    />,
  );
  jest.setSystemTime(new Date(2027, 0, 5, 8));
  await act(() => jest.advanceTimersByTimeAsync(20_000));
  await fireEvent.press(screen.getByText(/^Confirmer/));
  expect(createPaymentRecord).toHaveBeenLastCalledWith(
    expect.objectContaining({ payment_date: noted }),
  );
  jest.useRealTimers();
});
