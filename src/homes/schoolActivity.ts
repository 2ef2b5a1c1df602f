/*
 * Builds a school's feed of recent activity in two steps. fetchActivity asks for invoices,
 * payments and dossiers side by side and returns the raw rows, filling a failed source from the
 * rows passed in as shown. activityOf then turns those rows into uniform entries with text, icon,
 * colour and target page, sorts them by date and cuts the list. Keeping raw rows between the steps
 * lets the texts be made anew with another t without fetching again.
 */
import type { TFunction } from 'i18next';
import type { Href } from 'expo-router';

import { mad } from '@/billing/amounts';
import { fetchRecentDossiers } from '@/data/enrolment';
import { fetchInvoices, invoiceFamilyName, type InvoiceRow } from '@/data/invoices';
import { fetchPayments, type PaymentMethod, type PaymentRow } from '@/data/payments';
import { type Answered, ok, type Result } from '@/data/result';
import { inLine } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
import type { IconName } from '@/ui';

export type Activity = {
  id: string;
  /** Only for their order: a day or an instant. */
  date: string;
  title: string;
  subtitle: string;
  icon: IconName;
  color: string;
  href: Href;
};

export type ActivitySources = {
  invoices: InvoiceRow[];
  payments: PaymentRow[];
  dossiers: Answered<typeof fetchRecentDossiers>;
};

/**
 * Asked of each source, so at most 30 rows compete for the 15 places.
 */
const ASKED = 10;
const SHOWN = 15;

/** The newest of billing and enrolment. One that cannot be read leaves the others, and what it showed. */
export async function fetchActivity(
  schoolId: string,
  shown?: ActivitySources,
): Promise<Result<ActivitySources>> {
  const [invoices, payments, dossiers] = await Promise.all([
    fetchInvoices(schoolId, null, ASKED),
    fetchPayments(schoolId, null, ASKED),
    fetchRecentDossiers(schoolId, ASKED),
  ]);
  // Only a failure of all three counts as a failure; the invoices' error then stands for the rest,
  // even when shown holds rows.
  if (invoices.error !== null && payments.error !== null && dossiers.error !== null) {
    return invoices;
  }
  // The fallback applies to absent data only: an empty list that was read successfully replaces
  // the older rows.
  return ok({
    invoices: invoices.data ?? shown?.invoices ?? [],
    payments: payments.data ?? shown?.payments ?? [],
    dossiers: dossiers.data ?? shown?.dossiers ?? [],
  });
}

const INVOICES = {
  paye: { label: 'home.payees', icon: 'checkmark-circle', color: T.green },
  en_retard: { label: 'home.impayes', icon: 'alert-circle', color: T.red },
  open: { label: 'home.enAttente', icon: 'receipt-outline', color: T.orange },
} as const;

const DOSSIERS = {
  valide: { label: 'home.inscriptionValidee', icon: 'checkmark-circle', color: T.green },
  soumis: { label: 'home.inscriptionSoumise', icon: 'document-text-outline', color: T.orange },
  open: { label: 'home.inscriptionEnCours', icon: 'refresh-outline', color: T.blue },
} as const;

const METHODS = {
  especes: 'home.especes',
  cheque: 'home.cheque',
  virement: 'home.virement',
  versement: 'home.versement',
} as const satisfies Record<PaymentMethod, string>;

/**
 * A status without its own entry gets the open look: 'en_attente' is not a key of INVOICES, so it
 * shows the orange receipt.
 */
const lookOf = <Looks extends { open: unknown }>(looks: Looks, status: string) =>
  looks[(status in looks ? status : 'open') as keyof Looks];

const invoicePage = (invoiceId: string): Href => ({
  pathname: '/facturation-detail',
  params: { invoiceId },
});

/** What billing and enrolment did lately, the newest first. */
export function activityOf(
  { invoices, payments, dossiers }: ActivitySources,
  t: TFunction,
): Activity[] {
  // A payment whose invoice is in this list is left out below, since the invoice's own entry
  // already leads to the same page.
  const listed = new Set(invoices.map(({ id }) => id));
  const activities = [
    ...invoices.map((invoice): Activity => {
      // The label is split off because it is a translation key; what remains, icon and color, is
      // spread into the entry.
      const { label, ...look } = lookOf(INVOICES, invoice.status);
      return {
        ...look,
        id: `inv-${invoice.id}`,
        date: invoice.created_at,
        title: inLine(invoice.invoice_number, invoiceFamilyName(invoice)),
        subtitle: inLine(mad(invoice.total_mad), t(label)),
        href: invoicePage(invoice.id),
      };
    }),
    ...payments
      .filter(({ invoice_id }) => !listed.has(invoice_id))
      .map((payment): Activity => {
        const payer = invoiceFamilyName({
          families: payment.families,
          billed_parent_name: payment.invoices?.billed_parent_name ?? null,
        });
        // The cast does not check the value: a method outside the table gives undefined, which the
        // guard on t below lets through untranslated.
        const method = METHODS[payment.method as PaymentMethod];
        return {
          id: `pay-${payment.id}`,
          date: payment.payment_date,
          title: inLine(t('home.paiement'), payer),
          subtitle: inLine(
            mad(payment.amount_mad),
            method && t(method),
            payment.invoices?.invoice_number,
          ),
          icon: 'wallet-outline',
          color: T.blue,
          href: invoicePage(payment.invoice_id),
        };
      }),
    ...dossiers.map((dossier): Activity => {
      const { label, ...look } = lookOf(DOSSIERS, dossier.status);
      return {
        ...look,
        id: `dos-${dossier.id}`,
        date: dossier.validated_at ?? dossier.submitted_at ?? '',
        title: `${dossier.child_first_name} ${dossier.child_last_name}`,
        subtitle: t(label),
        href: '/dossiers-moderation',
      };
    }),
  ];
  // Dates are compared as text, so they must stay in ISO form. '2027-01-04' is a prefix of
  // '2027-01-04T09:00:00Z' and therefore counts as older, and the '' of an undated dossier goes
  // last. Equal dates keep the order invoices, payments, dossiers.
  return activities
    .sort((a, b) => Number(a.date < b.date) - Number(a.date > b.date))
    .slice(0, SHOWN);
}
