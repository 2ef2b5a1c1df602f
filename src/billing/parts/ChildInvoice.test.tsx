/*
 * Tests the invoice form from loading to creation, with the data layer mocked and the real
 * translations loaded, so elements are found by their French labels. Toasts is rendered beside the
 * form because a refused creation is announced there, outside the form's own tree. The first test
 * goes through a whole creation, including a refusal and a retry; the second covers a failed load.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';

import '@/i18n';
import { createInvoice, fetchInvoicedPeriodsByFeeType } from '@/data/invoices';
import { failed, ok } from '@/data/result';
import { countFamilyStudents } from '@/data/students';
import { useAuth } from '@/session/useAuth';
import { Toasts } from '@/ui';

import type { Catalogue } from '../catalogue';

import { ChildInvoice } from './ChildInvoice';

// Stands in for the navigator: the effect runs after mount and again when its identity changes.
// React is required inside the factory because Jest hoists the mock above the imports.
jest.mock('expo-router', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));
jest.mock('@/data/invoices');
jest.mock('@/data/students');

const create = jest.mocked(createInvoice);
const onCreated = jest.fn();

const level = { name: 'PS' };
const child = {
  id: 'lina',
  first_name: 'Lina',
  last_name: 'Alami',
  family_id: 'alami',
  class: { name: 'Les Abeilles', level },
};
/**
 * One monthly fee of 1500 for the child's level and one automatic 10% reduction from two children
 * on. Two months give 3000, less 300, so 2700.
 */
const catalogue = {
  year: { id: 'year', start_date: '2026-09-01', end_date: '2027-06-30' },
  feeTypes: [{ id: 'school', name: 'Scolarité', frequency: 'mensuel' }],
  levelFees: [{ fee_type_id: 'school', amount_mad: 1500, levels: level }],
  reductions: [
    {
      id: 'siblings',
      name: 'Fratrie',
      type: 'pourcentage',
      value: 10,
      is_auto: true,
      min_children: 2,
      cumul_rule: 'cumul',
      applies_to: [],
      applies_to_duration: 'tous',
    },
  ],
  lengths: { trimester_months: 3, semester_months: 5 },
};

const show = () =>
  render(
    <>
      <ChildInvoice
        child={child as never}
        catalogue={catalogue as unknown as Catalogue}
        preferred={{ services: [], reductions: [] }}
        note=" Payé par le grand-père "
        onNote={() => {}}
        onChangeChild={() => {}}
        onCreated={onCreated}
      />
      <Toasts />
    </>,
  );
const press = (text: string | RegExp) => fireEvent.press(screen.getByLabelText(text));

beforeEach(() => {
  // This forgets past calls but keeps implementations, so the results each test relies on are set
  // again.
  jest.clearAllMocks();
  useAuth.setState({ profile: { id: 'me', school_id: 'school' } as never });
  // Two children just reach min_children of the sibling reduction.
  jest.mocked(countFamilyStudents).mockResolvedValue(2);
});

test('two months are invoiced with the discount of siblings; a refusal keeps the form', async () => {
  jest.mocked(fetchInvoicedPeriodsByFeeType).mockResolvedValue(ok({ school: ['2026-09'] }));
  await show();
  await fireEvent.press(screen.getByText('Scolarité'));
  // No month is chosen yet, so the button must do nothing; September is already invoiced, so
  // pressing it must not select it either.
  await press(/Créer la facture/);
  await press('septembre 2026, Facturé');
  expect(create).not.toHaveBeenCalled();

  // Pressed in reverse order on purpose: the invoice must still start at 2026-10 and list its
  // covered periods in calendar order.
  await press('novembre 2026');
  await press('octobre 2026');
  create.mockResolvedValueOnce(failed('DUPLICATE_INVOICE: …'));
  // The pattern allows one character or none between 2 and 700, whichever thousands separator is
  // used.
  await press(/Créer la facture — 2.?700 MAD/);
  screen.getByText('Une facture existe déjà pour cet enfant cette période');
  expect(onCreated).not.toHaveBeenCalled();

  const invoice = { id: 'invoice' } as never;
  create.mockResolvedValueOnce(ok(invoice));
  // Finding the same total again proves that the refusal left the services and months chosen.
  await press(/Créer la facture — 2.?700 MAD/);
  expect(onCreated).toHaveBeenCalledWith(invoice);
  expect(create).toHaveBeenCalledTimes(2);
  expect(create).toHaveBeenLastCalledWith(
    expect.objectContaining({
      school_id: 'school',
      school_year_id: 'year',
      family_id: 'alami',
      student_id: 'lina',
      period: '2026-10',
      total_mad: 2700,
      notes: 'Payé par le grand-père',
      lines: [
        expect.objectContaining({
          amount_mad: 3000,
          reduction_amount: 300,
          reduction_id: 'siblings',
          covered_periods: ['2026-10', '2026-11'],
        }),
      ],
    }),
  );
});

test('without the months already invoiced nothing can be invoiced a second time', async () => {
  // The first load fails and the retry succeeds with no invoiced period, so the services must
  // appear only after the retry.
  jest
    .mocked(fetchInvoicedPeriodsByFeeType)
    .mockResolvedValueOnce(failed('Failed to fetch'))
    .mockResolvedValueOnce(ok({}));
  await show();
  expect(screen.queryByText('Scolarité')).toBeNull();
  await fireEvent.press(screen.getByText('Réessayer'));
  screen.getByText('Scolarité');
});
