/*
 * Checks which invoices count as late, what remains to pay on them, and which name an invoice is
 * shown under.
 */
import { invoiceFamilyName, overdue } from './invoices';

test('an invoice is late from the day after its due date, and only received money counts', () => {
  const now = Date.parse('2026-03-10T09:00:00Z');
  const invoice = (due_date: string, total_mad: number, ...paid: [number, string][]) => ({
    due_date,
    total_mad,
    payments: paid.map(([amount_mad, status]) => ({ amount_mad, status })),
  });
  // Nine hours after the start of its due day the second invoice is 0 days late and drops out.
  // Payments of 1100 on 1000 leave 0, not -100, and the pending and cancelled payments take
  // nothing off 1000.1.
  expect(
    overdue(
      [
        invoice('2026-03-09', 1000, [600, 'confirme'], [500, 'confirme']),
        invoice('2026-03-10', 1000),
        invoice('2026-02-28', 1000.1, [300.2, 'confirme'], [400, 'en_attente'], [90, 'annule']),
      ],
      now,
    ),
  ).toEqual([
    { due_date: '2026-02-28', total_mad: 1000.1, days_overdue: 10, remaining_mad: 699.9 },
    { due_date: '2026-03-09', total_mad: 1000, days_overdue: 1, remaining_mad: 0 },
  ]);
});

test('an invoice without a family still has a name', () => {
  expect(invoiceFamilyName({ billed_parent_name: null })).toBe('—');
  expect(
    invoiceFamilyName({
      billed_parent_name: 'Alaoui',
      families: { father_name: null, mother_name: 'Sanaa Alaoui' },
    }),
  ).toBe('Sanaa Alaoui');
});
