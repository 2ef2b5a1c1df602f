/*
 * Checks that confirming a cancel question acts on what the screen showed when the question was
 * asked. Each case asks on an invoice of 100 with one payment, lets a refetch bring a total of 130
 * and a second payment, then confirms and compares the arguments sent with the earlier values.
 */
import { act, render, screen, userEvent } from '@testing-library/react-native';
import { AppState } from 'react-native';

import '@/i18n';
import { cancelInvoice, fetchInvoiceById } from '@/data/invoices';
import { cancelPayment } from '@/data/payments';
import { ok } from '@/data/result';
import { fetchSchoolInfo } from '@/data/school';
import { useAuth } from '@/session/useAuth';

import { FacturationDetailScreen } from './FacturationDetailScreen';

jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
  useLocalSearchParams: () => ({ invoiceId: 'meals' }),
  useRouter: () => ({}),
}));
jest.mock('@/data/invoices');
jest.mock('@/data/payments');
jest.mock('@/data/school');

/**
 * Payments keep the order of the ids given and are all confirmed, so the last id is the one that
 * counts as last received.
 */
const invoice = (total_mad: number, ...payments: string[]) =>
  ok({
    id: 'meals',
    status: 'en_attente',
    created_at: '2027-01-04T08:00:00Z',
    total_mad,
    invoice_lines: [],
    payments: payments.map((id) => ({ id, status: 'confirme', amount_mad: 10 })),
  }) as never;

test.each([
  ['Annuler la facture', cancelInvoice, ['meals', { total_mad: 100 }]],
  ['Annuler le dernier paiement', cancelPayment, ['cash']],
])('"%s" means what was shown with the question', async (question, send, meant) => {
  // Has to be set before the render, since it records the listeners added while the screen mounts;
  // they are called by hand further down.
  const woken = jest.spyOn(AppState, 'addEventListener');
  useAuth.setState({ profile: { school_id: 's', role_name: 'directrice' } as never });
  jest.mocked(fetchSchoolInfo).mockResolvedValue(ok({}) as never);
  jest.mocked(fetchInvoiceById).mockResolvedValue(invoice(100, 'cash'));
  await render(<FacturationDetailScreen />);
  const press = async (name: string) =>
    userEvent.press(await screen.findByRole('button', { name }));
  await press(question);

  // Meanwhile a lunch and a payment come to it.
  jest.mocked(fetchInvoiceById).mockResolvedValue(invoice(130, 'cash', 'cheque'));
  await act(async () => {
    for (const state of ['background', 'active'] as const)
      woken.mock.calls.forEach(([, changed]) => changed(state));
  });
  // Proves that the new total has arrived; without this the test could pass on stale data.
  expect(screen.getAllByText(/^130/, { includeHiddenElements: true })).not.toHaveLength(0);
  await press('Confirmer');
  expect(send).toHaveBeenCalledWith(...meant);
});
