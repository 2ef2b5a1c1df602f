/*
 * Checks how a family's open invoices are split between pending enrolments and the rest, and how
 * the days overdue are carried over.
 */
import { parentBilling } from './parentBilling';

const child = (id: string, status = 'actif') => ({ id, first_name: id, status });
const invoice = (id: string, student_id: string) => ({
  id,
  student_id,
  invoice_number: id,
  total_mad: 1500,
  period: '2027-01',
});

test('the invoice that opens an enrolment is told apart from what else is unpaid', () => {
  const { enrolments, unpaid, maxDaysOverdue } = parentBilling(
    [child('Adam', 'paiement_requis'), child('Lina'), child('Rayan', 'paiement_requis')],
    [invoice('opens Adam', 'Adam'), invoice('older', 'Adam'), invoice('other', 'Lina')],
    [{ id: 'older', days_overdue: 12 }],
    null,
  );
  // Adam has two invoices, and the first in the list becomes the enrolment's. Rayan awaits payment
  // too but has no invoice, so no enrolment appears.
  expect(enrolments.map(({ invoice_id }) => invoice_id)).toEqual(['opens Adam']);
  expect(unpaid.map(({ id, days_overdue }) => [id, days_overdue])).toEqual([
    ['older', 12],
    ['other', 0],
  ]);
  expect(maxDaysOverdue).toBe(12);
});
