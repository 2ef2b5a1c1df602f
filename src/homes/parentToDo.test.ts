/*
 * Checks which to-do items come out of a family's duties, in what order, with what wording, and
 * where a press leads. Each case starts from a family that owes nothing and overrides the part it
 * is about, then reads the items beside three mocked ways out. The translations are the real ones,
 * so expected texts are French.
 */
import { t } from '@/i18n';

import { type FamilyDuties, toDoItems } from './parentToDo';

const invoice = (id: string, days_overdue = 0) => ({
  id,
  invoice_number: id,
  total_mad: 1500,
  days_overdue,
  period: null,
});
const enrolment = (name: string) => ({
  student_id: name,
  student_first_name: name,
  invoice_id: `invoice of ${name}`,
  total_mad: 900,
});
const contract = (status: string, first_name: string) => ({
  status,
  students: { first_name, last_name: 'Idrissi' },
});
const supply = (
  item_label_snapshot: string,
  is_urgent = false,
  qty_label: string | null = null,
) => ({
  item_label_snapshot,
  is_urgent,
  qty_label,
});

/**
 * Billing is merged field by field over its defaults, while the other duties are replaced whole. A
 * case can thus give unpaid invoices alone and keep money visible and the banner on.
 */
function duties({
  billing,
  ...others
}: Partial<Omit<FamilyDuties, 'billing'>> & { billing?: Partial<FamilyDuties['billing']> }) {
  // New mocks on each call keep the presses of one family from being counted for another in the
  // same test.
  const ways = { open: jest.fn(), list: jest.fn(), showContract: jest.fn() };
  const family: FamilyDuties = {
    billing: {
      visible: true,
      bannerEnabled: true,
      enrolments: [],
      unpaid: [],
      maxDaysOverdue: 0,
      ...billing,
    },
    contracts: [],
    supplies: [],
    ...others,
  };
  return { ...ways, items: toDoItems(family, t, ways) };
}

const money = { unpaid: [invoice('F1')], enrolments: [enrolment('Lina')] };
const keys = ({ items }: ReturnType<typeof duties>) => items.map(({ key }) => key);

test('money stands first, and only as far as the school shows it', () => {
  const contracts = [contract('envoye', 'Adam')];
  expect(keys(duties({ billing: money, contracts }))).toEqual(['unpaid', 'enrollment', 'contract']);
  // Switching the banner off removes the unpaid item but not the enrolment; hiding money removes
  // both.
  expect(keys(duties({ billing: { ...money, bannerEnabled: false } }))).toEqual(['enrollment']);
  expect(keys(duties({ billing: { ...money, visible: false }, contracts }))).toEqual(['contract']);
});

test('one invoice opens at once, several are listed first', () => {
  // Spelled out apart from invoicePage, so a changed route there makes this test fail.
  const page = (invoiceId: string) => ({ pathname: '/facturation-detail', params: { invoiceId } });
  const one = duties({ billing: money });
  one.items.forEach(({ onPress }) => onPress());
  expect(one.open.mock.calls).toEqual([[page('F1')], [page('invoice of Lina')]]);
  expect(one.list).not.toHaveBeenCalled();

  const several = duties({
    billing: {
      unpaid: [invoice('F1'), invoice('F2')],
      enrolments: [enrolment('Lina'), enrolment('Adam')],
    },
  });
  several.items.forEach(({ onPress }) => onPress());
  expect(several.list.mock.calls).toEqual([['unpaid'], ['enrollment']]);
  expect(several.open).not.toHaveBeenCalled();
  expect(several.items[1]!.title).toBe('2 inscriptions en attente — Lina, Adam');
});

// Fifteen days is still the plain alert and sixteen the first warning. At 0 days the subtitle
// points to the invoices instead of a delay.
test.each([
  [0, 'alert-circle', 'Voir mes factures'],
  [15, 'alert-circle', '15 jours de retard'],
  [16, 'warning', '16 jours de retard'],
])('%d days overdue', (maxDaysOverdue, icon, subtitle) => {
  const { items } = duties({ billing: { unpaid: [invoice('F1')], maxDaysOverdue } });
  expect(items).toEqual([expect.objectContaining({ icon, subtitle })]);
});

test('a refused contract goes before those to sign', () => {
  // Adam's contract, still to be signed, is not counted, so +1 stands for Nour alone. Lina is
  // first among the refused but at position 1 in the full list, and that is the index showContract
  // must get.
  const { items, showContract } = duties({
    contracts: [contract('genere', 'Adam'), contract('refuse', 'Lina'), contract('refuse', 'Nour')],
  });
  expect(items).toEqual([expect.objectContaining({ subtitle: 'Lina Idrissi · +1' })]);
  items[0]!.onPress();
  expect(showContract).toHaveBeenCalledWith(1);
});

test('the supplies name the first one and count the rest', () => {
  // The title counts the single urgent request, while +2 counts all the others, urgent or not.
  const { items } = duties({
    supplies: [supply('Couches', true, '2 paquets'), supply('Bonnet'), supply('Photo')],
  });
  expect(items).toEqual([
    expect.objectContaining({
      title: '1 demande(s) urgente(s)',
      subtitle: 'Couches · 2 paquets · +2',
    }),
  ]);
});
