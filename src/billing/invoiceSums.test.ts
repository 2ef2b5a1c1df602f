/*
 * Checks what is paid, pending and still owed on an invoice, and which actions these sums and the
 * status leave to each role.
 */
import { invoiceActions, invoiceSums } from './invoiceSums';

const invoice = (status: string, total_mad: number, ...payments: [string, number][]) => ({
  status,
  total_mad,
  payments: payments.map(([status, amount_mad]) => ({ status, amount_mad })),
});

// In the first case 1000 - 300 leaves 700, and less the pending 200 leaves 500; the cancelled
// payment counts nowhere. In the second, 0.1 + 0.2 is not exactly 0.3 in floating point, so the
// sum must be rounded.
test.each([
  [
    'declared money is not yet paid',
    invoice('partiel', 1000, ['confirme', 300], ['en_attente', 200], ['annule', 500]),
    { paid: 300, pending: 200, remaining: 700, undeclared: 500 },
  ],
  [
    'centimes leave no rest',
    invoice('paye', 0.3, ['confirme', 0.1], ['confirme', 0.2]),
    { paid: 0.3, pending: 0, remaining: 0, undeclared: 0 },
  ],
  [
    'who paid too much owes nothing',
    invoice('paye', 1000, ['confirme', 1200]),
    { paid: 1200, pending: 0, remaining: 0, undeclared: 0 },
  ],
  [
    'nobody owes a cancelled invoice',
    invoice('annule', 1000),
    { paid: 0, pending: 0, remaining: 0, undeclared: 0 },
  ],
])('%s', (_, billed, sums) => {
  expect(invoiceSums(billed)).toEqual(sums);
});

const open = invoice('en_attente', 1000);
/**
 * 600 and 400 cover the whole price, so a parent has nothing left to declare. Once the 400 is
 * refused, below, it is open again.
 */
const declared = invoice('partiel', 1000, ['confirme', 600], ['en_attente', 400]);
const refused = invoice('partiel', 1000, ['confirme', 600], ['annule', 400]);
const paid = invoice('paye', 1000, ['confirme', 1000]);
const cancelled = invoice('annule', 1000);

// Actions are compared in the order in which `invoiceActions` returns them.
test.each([
  ['parent', open, ['declare']],
  ['parent', declared, []],
  ['parent', refused, ['declare']],
  ['parent', cancelled, []],
  ['comptable', declared, []],
  ['directrice', open, ['record', 'decide', 'cancel']],
  ['directeur', declared, ['record', 'decide', 'takeBack']],
  ['directeur', paid, ['decide', 'takeBack']],
  ['directeur', cancelled, ['decide']],
])('%s', (role, billed, actions) => {
  const allowed = Object.entries(invoiceActions(role, billed)).flatMap(([name, may]) =>
    may ? name : [],
  );
  expect(allowed).toEqual(actions);
});
