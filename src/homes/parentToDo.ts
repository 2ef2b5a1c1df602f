import type { Href } from 'expo-router';
import type { TFunction } from 'i18next';

import type { Tables } from '@/data/database.types';
import { inLine } from '@/i18n/leftToRight';
import { nameOf } from '@/i18n/names';
import { T } from '@/theme/tokens';

import type { ParentBilling } from './parentBilling';
import type { TickerItem } from './ReminderTicker';

/** What a parent has to see to, as far as it is loaded. */
export type FamilyDuties = {
  billing: ParentBilling;
  contracts: readonly (Pick<Tables<'contracts'>, 'status'> & {
    students?: Pick<Tables<'students'>, 'first_name' | 'last_name'> | null;
  })[];
  /**
   * Left out and null mean the same here: no dossier item.
   */
  dossier?: Pick<Tables<'enrollment_dossiers'>, 'id' | 'status' | 'correction_message'> | null;
  supplies: readonly Pick<
    Tables<'supply_requests'>,
    'is_urgent' | 'item_label_snapshot' | 'qty_label'
  >[];
};

export type InvoiceList = 'unpaid' | 'enrollment';

type Ways = {
  open: (href: Href) => void;
  /** Several invoices are listed before one is opened. */
  list: (invoices: InvoiceList) => void;
  /** The contract's position among the contracts. */
  showContract: (index: number) => void;
};

export const invoicePage = (invoiceId: string): Href => ({
  pathname: '/facturation-detail',
  params: { invoiceId },
});

/**
 * The limit itself is not yet long: 15 days keeps the alert icon, 16 turns it into a warning.
 */
const LONG_OVERDUE_DAYS = 15;

/**
 * The count includes the one already named in the text: three supplies give +2, and a single one
 * passes false instead of +0.
 */
const andMore = (text: string, count: number) => inLine(text, count > 1 && `+${count - 1}`);

function unpaidItem(
  { billing: { unpaid, maxDaysOverdue, bannerEnabled, visible } }: FamilyDuties,
  t: TFunction,
  { open, list }: Ways,
): TickerItem | null {
  const [first] = unpaid;
  // Both switches must be on. The banner switch is checked in this builder alone.
  if (!first || !bannerEnabled || !visible) return null;
  return {
    key: 'unpaid',
    icon: maxDaysOverdue > LONG_OVERDUE_DAYS ? 'warning' : 'alert-circle',
    color: T.red,
    title: t('notif.facturesImpayees', { count: unpaid.length }),
    subtitle:
      maxDaysOverdue > 0
        ? t('reminders.bannerRetard', { days: maxDaysOverdue })
        : t('notif.voirFactures'),
    cta: t('reminders.payer'),
    // With a single invoice there is nothing to choose, so its page opens at once; otherwise the
    // list comes first.
    onPress: () => (unpaid.length === 1 ? open(invoicePage(first.id)) : list('unpaid')),
  };
}

function enrolmentItem(
  { billing: { enrolments, visible } }: FamilyDuties,
  t: TFunction,
  { open, list }: Ways,
): TickerItem | null {
  const [first] = enrolments;
  // Only hidden money suppresses this item; it ignores bannerEnabled, so a pending enrolment stays
  // in view when reminders are off.
  if (!first || !visible) return null;
  const one = enrolments.length === 1;
  // Names follow the order of the enrolments, so two of them read "Lina, Adam" in the title.
  const names = enrolments.map(({ student_first_name }) => student_first_name);
  return {
    key: 'enrollment',
    icon: 'lock-closed',
    color: T.orange,
    title: one
      ? t('home.inscriptionEnAttente', { name: first.student_first_name })
      : t('home.inscriptionsEnAttente', {
          count: names.length,
          names: names.join(t('journal.listSeparator')),
        }),
    subtitle: t('home.inscriptionPayerActiver'),
    cta: t('reminders.payer'),
    onPress: () => (one ? open(invoicePage(first.invoice_id)) : list('enrollment')),
  };
}

function contractItem(
  { contracts }: FamilyDuties,
  t: TFunction,
  { showContract }: Ways,
): TickerItem | null {
  // Refused contracts take the item over: while there is one, those waiting for a signature are
  // neither named nor counted. A contract in any status other than refuse, genere or envoye makes
  // no item.
  const refused = contracts.filter(({ status }) => status === 'refuse');
  const isRefused = refused.length > 0;
  const concerned = isRefused
    ? refused
    : contracts.filter(({ status }) => status === 'genere' || status === 'envoye');
  const [first] = concerned;
  if (!first) return null;
  // The student may be missing from the contract; the name is then empty, but the item still shows
  // and can be pressed.
  const child = first.students;
  return {
    key: 'contract',
    icon: isRefused ? 'close-circle' : 'document-text-outline',
    color: isRefused ? T.red : T.orange,
    title: t(isRefused ? 'contract.bannerRefused' : 'contract.bannerToSign'),
    subtitle: andMore(child ? nameOf(child) : '', concerned.length),
    cta: t(isRefused ? 'common.details' : 'contract.actionAccept'),
    // The position must be that in the full list, not in the filtered one. Filtering keeps the
    // same objects, so indexOf finds it: with Adam to sign and Lina refused, Lina gives 1.
    onPress: () => showContract(contracts.indexOf(first)),
  };
}

function dossierItem({ dossier }: FamilyDuties, t: TFunction, { open }: Ways): TickerItem | null {
  if (!dossier) return null;
  const toCorrect = dossier.status === 'correction_demandee';
  // An empty correction message counts as none, which is why the subtitle uses || and not ??.
  return {
    key: 'dossier',
    icon: toCorrect ? 'alert-circle' : 'time',
    color: toCorrect ? T.red : T.orange,
    title: t(toCorrect ? 'inscription.correctionDemandee' : 'inscription.dossierEnCours'),
    subtitle: dossier.correction_message || undefined,
    // The dossier's id travels with the route, which sets this apart from the menu entry that
    // opens the same screen with the mode alone.
    onPress: () =>
      open({ pathname: '/inscription', params: { mode: 'parent', dossierId: dossier.id } }),
  };
}

function supplyItem({ supplies }: FamilyDuties, t: TFunction, { open }: Ways): TickerItem | null {
  // The list is not sorted here, so the caller's order decides which request is named.
  const [first] = supplies;
  if (!first) return null;
  // One urgent request is enough to change icon, colour and title. The title then counts the
  // urgent ones alone, while the subtitle goes on counting all: one urgent among three gives 1 in
  // the title and +2 below.
  const urgent = supplies.filter(({ is_urgent }) => is_urgent).length;
  const wanted = inLine(first.item_label_snapshot, first.qty_label);
  return {
    key: 'supply',
    icon: urgent > 0 ? 'warning' : 'cube-outline',
    color: urgent > 0 ? T.red : T.purple,
    title:
      urgent > 0
        ? t('supply.parentBannerUrgent', { count: urgent })
        : t('supply.parentBanner', { count: supplies.length }),
    subtitle: andMore(wanted, supplies.length),
    onPress: () => open('/parent-a-apporter'),
  };
}

/** What the to-do line tells, the most urgent first. */
export const toDoItems = (duties: FamilyDuties, t: TFunction, ways: Ways): TickerItem[] =>
  [unpaidItem, enrolmentItem, contractItem, dossierItem, supplyItem].flatMap(
    (itemOf) => itemOf(duties, t, ways) ?? [],
  );
