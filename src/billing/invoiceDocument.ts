/*
 * Turns one invoice into an HTML page with its styles inline. The paid and remaining figures come
 * from `invoiceSums`, while the total is printed as stored and is not added up from the lines.
 * Rows and optional blocks are built first and then set into one template, where an empty part
 * leaves nothing behind. Finished markup goes to the `html` tag inside an array and plain text
 * goes in bare; new parts must keep that difference. `line` reads the language from the global
 * `i18n` but the words come from `t`, so both must stand at the same language.
 */
import { format, parseISO } from 'date-fns';
import type { TFunction } from 'i18next';

import type { Tables } from '@/data/database.types';
import { html } from '@/data/html';
import { invoiceFamilyName, invoiceStudentName } from '@/data/invoices';
import { i18n } from '@/i18n';
import { T } from '@/theme/tokens';

import { formatAmount, inOrder } from './amounts';
import { invoiceSums } from './invoiceSums';

/**
 * The identifiers may be left out altogether by the caller; the other fields must be handed over,
 * though the page copes with empty ones.
 */
type School = Pick<
  Tables<'schools'>,
  'name' | 'address' | 'city' | 'phone' | 'email' | 'logo_url'
> &
  Partial<Pick<Tables<'schools'>, 'ice' | 'if_fiscal' | 'patente' | 'rc' | 'cnss'>>;

/**
 * Also fits what `invoiceSums` takes: `total_mad`, `status` and `payments`. The billed names and
 * the student are not read here but by `invoiceFamilyName` and `invoiceStudentName`, which get the
 * whole invoice.
 */
type Invoice = Pick<
  Tables<'invoices'>,
  | 'invoice_number'
  | 'total_mad'
  | 'status'
  | 'period'
  | 'due_date'
  | 'created_at'
  | 'billed_parent_name'
  | 'billed_child_name'
> & {
  families: Pick<Tables<'families'>, 'father_name' | 'mother_name' | 'phone_primary'> | null;
  students: Pick<Tables<'students'>, 'first_name' | 'last_name'> | null;
  invoice_lines: Pick<Tables<'invoice_lines'>, 'description' | 'amount_mad' | 'reduction_amount'>[];
  payments: Pick<
    Tables<'payments'>,
    'status' | 'amount_mad' | 'method' | 'payment_date' | 'reference' | 'notes'
  >[];
};

/**
 * Colour and text key of the badge. The colour is also used with `18` appended as the badge's
 * background, a hex alpha of about 9%, which works only while these tokens are six-digit hex
 * colours. Waiting and partly paid invoices share one colour here, unlike on screens.
 */
const STATUSES = {
  paye: [T.green, 'pdf.paye'],
  en_retard: [T.red, 'pdf.enRetard'],
  partiel: [T.orange, 'pdf.partiel'],
  annule: [T.placeholder, 'pdf.annule'],
  en_attente: [T.orange, 'pdf.enAttente'],
} as const;

const METHODS = {
  especes: 'pdf.especes',
  cheque: 'pdf.cheque',
  virement: 'pdf.virement',
  versement: 'pdf.versement',
} as const;

/**
 * The no-break space keeps the currency on the same line as the amount. Signs are put in front by
 * the rows that need them.
 */
const money = (amount: number) => `${formatAmount(amount)}\u00a0MAD`;
/**
 * `parseISO` reads a date without a time as local midnight, so "2025-09-28" prints as 28/09/2025
 * in every time zone. No date gives an empty string, which callers can test.
 */
const day = (date: string | null) => (date ? format(parseISO(date), 'dd/MM/yyyy') : '');

/** A label and its value: the page runs from the left, which would turn them round in Arabic. */
const line = (text: string) =>
  i18n.language === 'ar' ? [html`<bdi dir="rtl">${text}</bdi>`] : text;

/** The invoice as a page to print. Its dates are the same in both languages, and so is its layout. */
export function invoiceDocument(invoice: Invoice, school: School, t: TFunction, now = new Date()) {
  const { paid, remaining } = invoiceSums(invoice);
  // A status that is not in the table is shown as waiting.
  const [color, status] = STATUSES[invoice.status as keyof typeof STATUSES] ?? STATUSES.en_attente;
  const child = invoiceStudentName(invoice);
  // The same status that `invoiceSums` counts as paid, so the payments listed add up to the paid
  // figure. Declared or refused ones do not appear.
  const received = invoice.payments.filter((payment) => payment.status === 'confirme');
  // Gives nothing for an empty value, so a school without a phone number leaves no blank row. It
  // takes arrays too, because that is what `line` returns in Arabic.
  const small = (text: string | string[] | null | undefined | false) =>
    text ? html`<div class="small">${text}</div>` : '';

  const head = school.logo_url
    ? html`<img class="logo" src="${school.logo_url}" alt="logo" />${[
          school.name ? html`<div class="under-logo">${school.name}</div>` : '',
        ]}`
    : html`<div class="school">${school.name}</div>`;

  // Each invoice line gives one row with its full price and, if it was reduced, a second one with
  // the reduction: 4500 less 788 takes two rows, and the difference is not printed. Inside this
  // callback `line` is the invoice line and hides the helper of the same name.
  const lines = invoice.invoice_lines.map((line, index) => {
    // Index 0 is "odd", as rows are counted from 1. The reduction row takes the same shade, so
    // that both read as one entry.
    const shade = index % 2 === 0 ? 'odd' : 'even';
    const reduction = line.reduction_amount ?? 0;
    return html`<tr class="line ${shade}">
        <td>${line.description}</td>
        <td class="end strong">${money(line.amount_mad)}</td>
      </tr>
      ${[
        reduction > 0
          ? html`<tr class="reduction ${shade}">
              <td>↳ ${t('pdf.reduction')}</td>
              <td class="end strong">-${money(reduction)}</td>
            </tr>`
          : '',
      ]}`;
  });

  const payments = received.map(({ method, payment_date, reference, notes, amount_mad }) => {
    // Undefined for a method that the table lacks; the row then shows the method as it is stored.
    const label = METHODS[method as keyof typeof METHODS];
    // Joined into one string before it goes through `line`, so that in Arabic the date, reference
    // and notes turn round together. Reference and notes bring their own separator and drop out
    // with it.
    const details =
      day(payment_date) +
      (reference ? ` · ${t('pdf.ref')}: ${reference}` : '') +
      (notes ? ` · ${notes}` : '');
    return html`<tr class="payment">
      <td>${label ? t(label) : method}<br /><span class="small">${line(details)}</span></td>
      <td class="end received">+${money(amount_mad)}</td>
    </tr>`;
  });

  // An empty array makes `flatMap` drop an identifier without a value. When none is left, the page
  // omits the block along with its rule.
  const identifiers = (
    [
      ['ICE', school.ice],
      ['IF', school.if_fiscal],
      ['Patente', school.patente],
      ['RC', school.rc],
      ['CNSS', school.cnss],
    ] as const
  ).flatMap(([name, value]) => (value ? `${name} : ${value}` : []));

  // The page has no `dir` of its own, so it runs from the left, and mixed text needs `line`. A
  // missing due date shows a dash because `day` gives an empty string. The remaining sum is red
  // only above 0, so a cancelled invoice shows it in green.
  return html`<!doctype html>
    <html>
      <head>
        <meta charset="utf-8" />
        <style>
          ${[STYLES]}
        </style>
      </head>
      <body>
        <table>
          <tr>
            <td>
              ${[head]}${[school.address, school.city, school.phone, school.email].map(small)}
            </td>
            <td class="end">
              <span class="badge" style="color: ${color}; background: ${color}18"
                >${t(status)}</span
              >
            </td>
          </tr>
        </table>
        <table class="block">
          <tr>
            <td>
              <div class="number">${invoice.invoice_number}</div>
              ${[small(invoice.period && line(`${t('pdf.periode')} : ${inOrder(invoice.period)}`))]}
            </td>
            <td class="end">
              ${[
                small(line(`${t('pdf.emisseLe')} ${day(invoice.created_at)}`)),
                small(line(`${t('pdf.echeance')} : ${day(invoice.due_date) || '—'}`)),
              ]}
            </td>
          </tr>
        </table>
        <hr />
        <table>
          <tr>
            <td class="half">
              <div class="label">${t('pdf.famille')}</div>
              <div class="family">${invoiceFamilyName(invoice)}</div>
              ${[child ? html`<div>${line(`${t('pdf.enfant')} : ${child}`)}</div>` : '']}
            </td>
            <td class="half end">${[small(invoice.families?.phone_primary)]}</td>
          </tr>
        </table>
        <hr />
        <table class="lines">
          <tr class="heading">
            <th>${t('pdf.description')}</th>
            <th class="end">${t('pdf.montant')}</th>
          </tr>
          ${lines}
          <tr class="total">
            <td>TOTAL</td>
            <td class="end sum">${money(invoice.total_mad)}</td>
          </tr>
        </table>
        ${[
          payments.length > 0
            ? html`<hr />
                <div class="label">${t('pdf.paiementsRecus')}</div>
                <table>
                  ${payments}
                </table>`
            : '',
        ]}
        <hr />
        <table class="summary">
          <tr>
            <td class="half">
              <div class="label">${t('pdf.payeLabel')}</div>
              <div class="figure" style="color: ${T.green}">${money(paid)}</div>
            </td>
            <td class="half">
              <div class="label">${t('pdf.resteAPayer')}</div>
              <div class="figure" style="color: ${remaining > 0 ? T.red : T.green}">
                ${money(remaining)}
              </div>
            </td>
          </tr>
        </table>
        ${[
          identifiers.length > 0
            ? html`<hr />
                <div class="identifiers">${identifiers.join(' · ')}</div>`
            : '',
        ]}
        <div class="footer">
          ${t('pdf.generePar', { schoolName: school.name ?? 'Norvela' })} —
          ${format(now, 'dd/MM/yyyy HH:mm')}
        </div>
      </body>
    </html>`;
}

const STYLES = `
  body { margin: 40px 36px; font: 13px -apple-system, Roboto, 'Segoe UI', sans-serif; color: ${T.label};
         -webkit-print-color-adjust: exact; print-color-adjust: exact }
  @page { margin: 40px 36px }
  @media print { body { margin: 0 } }
  table { width: 100%; border-collapse: collapse }
  td { padding: 0; vertical-align: top }
  tr { break-inside: avoid }
  hr { margin: 18px 0; border: 0; border-top: 1px solid ${T.g5} }
  .end { text-align: right }
  .half { width: 50% }
  .block { margin-top: 24px }
  .small { font-size: 11px; line-height: 1.5; color: ${T.placeholder} }
  .label { margin-bottom: 4px; font-size: 10px; letter-spacing: .5px; text-transform: uppercase; color: ${T.placeholder} }
  .logo { display: block; height: 60px; max-width: 220px; object-fit: contain }
  .under-logo { margin-top: 4px; font-weight: 700 }
  .school { font-size: 22px; font-weight: 800 }
  .badge { display: inline-block; padding: 5px 12px; border-radius: 8px; font-size: 12px; font-weight: 700 }
  .number { font-size: 20px; font-weight: 800; color: ${T.blue} }
  .family { font-size: 16px; font-weight: 700 }
  .strong { font-weight: 600 }
  .heading { background: ${T.g6} }
  th { padding: 8px 10px; font-size: 11px; text-align: left; text-transform: uppercase; color: ${T.placeholder} }
  th.end { text-align: right }
  .lines td { padding: 9px 10px }
  .line td { border-bottom: 1px solid ${T.g6} }
  .odd { background: #F9F9FB }
  .even { background: ${T.card} }
  .reduction td { padding-top: 4px; font-size: 11px; color: ${T.red} }
  .total td { border-top: 2px solid ${T.label}; font-size: 15px; font-weight: 800 }
  .total .sum { font-size: 17px }
  .payment td { padding: 8px 0; font-weight: 500 }
  .payment + .payment td { border-top: 1px solid ${T.g6} }
  .payment .small { font-weight: 400 }
  .payment .received { font-weight: 700; color: ${T.green} }
  .summary { border-collapse: separate; border-spacing: 0; border-radius: 12px; background: ${T.g6} }
  .summary td { padding: 14px; text-align: center }
  .summary td + td { border-left: 1px solid ${T.g4} }
  .figure { font-size: 20px; font-weight: 800 }
  .identifiers { font-size: 10px; text-align: center; color: ${T.placeholder} }
  .footer { margin-top: 16px; font-size: 10px; text-align: center; color: ${T.g3} }
`;
