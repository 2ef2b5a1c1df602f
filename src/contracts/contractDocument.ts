/*
 * Turns a contract into a complete French HTML page ready for printing. generateContractHTML takes
 * the child, family, school and wording from the contract's content_snapshot, while signature
 * reads status, code, method and date from the contract itself. contractTexts settles the wording
 * first, then small helpers build dated, labelled or free-text pieces that are set into one large
 * template. Finished markup goes into a template inside an array and plain values go in bare, so a
 * new piece should follow the same pattern. Nothing here fetches or stores anything: the result
 * depends on the contract handed in and the theme colours.
 */
import { format, parseISO } from 'date-fns';
import { fr } from 'date-fns/locale/fr';

import {
  type Contract,
  type ContractSnapshot,
  isSigned,
  type PaymentModes,
} from '@/data/contracts';
import { html } from '@/data/html';
import { nameOf } from '@/i18n/names';
import { T } from '@/theme/tokens';

import { isArabic } from '../../supabase/functions/_shared/arabic.ts';

/**
 * The order here is the order on the page, whatever the order of the keys in payment_modes: with
 * card and cash both accepted, the contract reads "Espèces, Carte bancaire".
 */
const MODES: [keyof PaymentModes, string][] = [
  ['cash', 'Espèces'],
  ['check', 'Chèque'],
  ['transfer', 'Virement bancaire'],
  ['card', 'Carte bancaire'],
];

/**
 * Keyed by the contract's signature_auth_method. A method without an entry here prints as a dash,
 * so a new one needs its French label added.
 */
const METHODS: Record<string, string> = {
  session_active: "Acceptation dans l'application",
  password_onsite: 'Acceptation sur place avec mot de passe',
  offline_scan: 'Scan uploadé par la direction',
};

/**
 * An empty time gives an empty string. Text that is no ISO date comes back as it stands, because
 * date-fns format throws a RangeError on an invalid date and the whole page would fail with it.
 * With the pattern for days, "2027-03-05" becomes "05 mars 2027".
 */
const written = (time: string | null, pattern: string) => {
  if (!time) return '';
  const date = parseISO(time);
  return Number.isNaN(date.getTime()) ? time : format(date, pattern, { locale: fr });
};
/**
 * parseISO reads a day without a time as local midnight, so the time zone cannot move a birthday
 * to the day before. A full timestamp is shown in the device's own zone: 13:30 UTC prints as 14:30
 * on a phone one hour ahead.
 */
const fmtDate = (day: string | null) => written(day, 'dd MMMM yyyy');
const fmtDateTime = (time: string | null) => written(time, "dd MMMM yyyy 'à' HH:mm");

/**
 * Snapshot fields may be null or absent; the helpers below accept both, so callers need not check
 * first.
 */
type Text = string | null | undefined;

/** An Arabic name keeps its direction to itself: it would turn round the number beside it. */
const part = (text: Text) => (isArabic(text ?? '') ? html`<bdi>${text}</bdi>` : html`${text}`);

/** A value and, where it is known, what follows it. */
const line = (
  label: string,
  value: Text,
  ...more: [before: string, next: Text, after?: string][]
) => {
  // What surrounds a missing part goes with it: level "PS" after class "A" gives "A (PS)", and
  // without a level just "A", with no empty brackets.
  const rest = more.flatMap(([before, next, after = '']) =>
    next ? [before, part(next), after] : [],
  );
  // The value decides over the whole line: without it nothing is printed, not even the parts that
  // follow, so an emergency phone appears only beside a named contact.
  return value ? html`<div class="line"><b>${label} :</b> ${[part(value), ...rest]}</div>` : '';
};
/**
 * The prose style keeps white space as written, which preserves a school's own line breaks. The
 * element must therefore stay on one line here, or the template's indentation would be printed
 * too.
 */
const prose = (text: string) => html`<div class="prose">${text}</div>`;

/** What is signed where a school has written nothing of its own. */
const USUAL_TEXTS = {
  paiement:
    "Les parents s'engagent à régler les frais de scolarité selon les modalités convenues avec l'établissement.",
  image:
    "Le parent autorise ou refuse l'utilisation des images et vidéos de l'enfant à des fins de communication de la structure.",
  parents:
    "Les parents ou tuteurs légaux s'engagent à respecter le règlement intérieur, à autoriser les interventions d'urgence médicale si nécessaire, et à régler les 10 mois de scolarité.",
  reglement:
    "Le règlement intérieur de l'établissement est consultable auprès de la direction et fait partie intégrante du présent contrat.",
};

/** The contract's four sections, in the words that are signed. */
export function contractTexts({ contract_texts: own, school }: ContractSnapshot) {
  // flatMap drops the empty arrays of modes that are not accepted. When none is left, or the
  // school has no payment_modes at all, the joined text is empty and a dash takes its place.
  const modes = MODES.flatMap(([mode, label]) => (school.payment_modes?.[mode] ? label : []));
  // `||` rather than `??`, so that a text the school has left empty falls back to the usual one
  // just like a missing text.
  return {
    paiement: own.paiement || USUAL_TEXTS.paiement,
    modes: ['Modes de paiement acceptés :', modes.join(', ') || '—'] as const,
    image: own.image || USUAL_TEXTS.image,
    parents: own.parents || USUAL_TEXTS.parents,
    reglement: own.reglement || USUAL_TEXTS.reglement,
  };
}

/**
 * The box that closes the contract: dotted room for a handwritten signature while unsigned, the
 * proof of signing afterwards. It works from the live contract and not from the snapshot, since
 * signing happens after the snapshot is built.
 */
function signature({ status, ...contract }: Contract) {
  // The status alone decides, so a leftover code or date on a contract that is not signed is not
  // printed.
  if (!isSigned({ status })) {
    return html`<div class="box unsigned">
      <h3>Contrat en attente de signature</h3>
      Signature du parent ou tuteur légal :<br />${'_'.repeat(48)}<br /><br />Fait à
      ${'_'.repeat(19)} le ___/___/______
    </div>`;
  }
  // Of the signed statuses "signe" is the electronic one, any other gets the heading for paper.
  // The code may be missing, and its frame is then left out.
  const { signature_code: code, signature_auth_method: method, signed_at } = contract;
  return html`<div class="box signed">
    <h3>
      ${status === 'signe' ? 'Contrat signé électroniquement' : 'Contrat signé sur version papier'}
    </h3>
    <div class="line"><b>Date :</b> ${fmtDateTime(signed_at)}</div>
    <div class="line"><b>Méthode :</b> ${METHODS[method ?? ''] ?? '—'}</div>
    ${[
      code
        ? html`<div class="code"><small>Code de signature</small><br /><b>${code}</b></div>`
        : '',
    ]}
    <i
      >Ce code certifie l'acceptation du contrat par le parent identifié. Toute modification du
      contrat après signature invalide ce code.</i
    >
  </div>`;
}

/** The contract as a page to print, in French, with nothing but what was frozen in it. */
export function generateContractHTML(contract: Contract): string {
  // `class` is a reserved word and cannot name a variable, hence `group`. It may be missing, so
  // its fields are read with `?.` below.
  const {
    student,
    class: group,
    family,
    school,
    contract_texts: { version },
    image_consent: consent,
    generated_at,
  } = contract.content_snapshot;
  const texts = contractTexts(contract.content_snapshot);
  // Numbers the school has not given are skipped: an ICE of 12 and an RC of 34 alone end up as
  // "ICE : 12 · RC : 34". With none at all the legal line is left out together with its border.
  const identifiers = (
    [
      ['ICE', school.ice],
      ['IF', school.if_fiscal],
      ['Patente', school.patente],
      ['RC', school.rc],
      ['CNSS', school.cnss],
    ] as const
  ).flatMap(([name, value]) => (value ? `${name} : ${value}` : []));

  // A school with a logo has its name moved to the contact column, otherwise the name is the
  // heading. Bank details need both the transfer mode and a RIB. Consent ticks one box when it is
  // "accepte" or "refuse" and neither for another value; the non-breaking space keeps the unticked
  // box from being empty.
  return html`<!doctype html>
    <html lang="fr">
      <head>
        <meta charset="utf-8" />
        <style>
          ${[STYLES]}
        </style>
      </head>
      <body>
        <table>
          <tr>
            <td class="head">
              ${[
                school.logo_url
                  ? html`<img src="${school.logo_url}" alt="logo" />`
                  : html`<h1>${school.name}</h1>`,
              ]}
              <div class="muted">
                Contrat d'inscription — ${[part(group?.level_name)]} ${[part(group?.class_name)]}
              </div>
            </td>
            <td class="contact">
              ${[school.logo_url && school.name ? html`<b>${school.name}</b><br />` : '']}
              ${[school.address, school.city, school.phone, school.email].flatMap((text) =>
                text ? html`${text}<br />` : [],
              )}
            </td>
          </tr>
        </table>

        <h2>Identification de l'enfant</h2>
        ${[
          line('Nom complet', nameOf(student)),
          line('Date de naissance', fmtDate(student.birth_date)),
          line('Lieu de naissance', student.birth_place),
          line('Sexe', student.gender && (student.gender === 'M' ? 'Garçon' : 'Fille')),
          line('Nationalité', student.nationality),
          line('Classe', group?.class_name, [' (', group?.level_name, ')']),
        ]}

        <h2>Représentants légaux</h2>
        ${[
          line('Père', family.father_name, [' — ', family.father_profession]),
          line('Mère', family.mother_name, [' — ', family.mother_profession]),
        ]}
        <div class="line">
          <b>Téléphone :</b>
          ${[family.phone_primary, family.phone_secondary].filter(Boolean).join(' / ')}
        </div>
        ${[
          line('Email', family.email),
          line('Adresse', family.address, [' — ', family.city]),
          line(
            "Contact d'urgence",
            family.emergency_contact,
            [' (', family.emergency_phone, ')'],
            [' — ', family.emergency_relation],
          ),
        ]}

        <h2>1. Engagement de paiement</h2>
        ${[prose(texts.paiement)]}
        <p><b>${texts.modes[0]}</b> ${texts.modes[1]}</p>
        ${[
          school.payment_modes?.transfer && school.bank_rib
            ? html`<div class="box bank">
                <h3>Coordonnées bancaires (virement)</h3>
                ${[line('Banque', school.bank_name), line('Titulaire', school.bank_account_holder)]}
                <div class="line"><b>RIB :</b> <b class="mono">${school.bank_rib}</b></div>
              </div>`
            : '',
        ]}

        <h2>2. Autorisation d'utilisation de l'image</h2>
        ${[prose(texts.image)]}
        <p>
          <span class="tick yes">${consent === 'accepte' ? '✓' : '\u00a0'}</span>
          J'autorise l'utilisation de l'image
          <span class="tick no">${consent === 'refuse' ? '✓' : '\u00a0'}</span>
          Je refuse
        </p>

        <h2>3. Engagement des parents</h2>
        ${[prose(texts.parents)]}

        <h2>4. Règlement intérieur</h2>
        ${[prose(texts.reglement), signature(contract)]}
        ${[identifiers.length > 0 ? html`<div class="legal">${identifiers.join(' · ')}</div>` : '']}
        <div class="footer">
          Contrat généré le ${fmtDateTime(generated_at)} — version texte ${String(version)}<br />
          Norvela · ${school.name ?? 'Norvela'}
        </div>
      </body>
    </html>`;
}

const STYLES = `
  body { margin: 28px 32px; font: 12px/1.55 -apple-system, Roboto, 'Segoe UI', sans-serif; color: ${T.label};
         background: ${T.card}; -webkit-print-color-adjust: exact; print-color-adjust: exact }
  @page { margin: 28px 32px }
  @media print { body { margin: 0 } }
  table { width: 100%; border-collapse: collapse }
  td { padding: 0; vertical-align: top }
  h1 { margin: 0; font-size: 22px; font-weight: 800 }
  h2 { margin: 24px 0 10px; padding-bottom: 4px; border-bottom: 2px solid ${T.label}; font-size: 15px;
       font-weight: 700; break-after: avoid }
  h3 { margin: 0 0 6px; font-size: 13px }
  img { height: 60px; max-width: 220px; object-fit: contain }
  .head { width: 60% }
  .contact { font-size: 11px; text-align: right }
  .muted { font-size: 11px; color: ${T.placeholder} }
  .line > b:first-child { display: inline-block; min-width: 140px }
  .prose { white-space: pre-wrap }
  .mono, .code b { font-family: monospace }
  .box { margin-top: 14px; padding: 12px 14px; border-radius: 8px; break-inside: avoid }
  .bank { border: 1px solid ${T.blue}; background: ${T.blue}0D }
  .signed { margin-top: 28px; border: 2px solid ${T.green}; background: ${T.green}0D }
  .signed h3 { color: ${T.green}; text-transform: uppercase }
  .signed i { font-size: 10px; color: ${T.placeholder} }
  .unsigned { margin-top: 28px; border: 2px dashed ${T.g3} }
  .code { margin: 10px 0; padding: 8px 10px; border-radius: 6px; background: ${T.card} }
  .code small { font-size: 10px; color: ${T.placeholder} }
  .code b { font-size: 13px; letter-spacing: 1px }
  .tick { display: inline-block; width: 14px; height: 14px; margin-right: 4px; border: 1px solid ${T.label};
          line-height: 14px; font-weight: 700; text-align: center }
  .yes { color: ${T.green} }
  .no { margin-left: 24px; color: ${T.red} }
  .legal { margin-top: 24px; padding-top: 8px; border-top: 1px solid ${T.g5}; font-size: 10px; text-align: center }
  .footer { margin-top: 12px; font-size: 10px; text-align: center; color: ${T.g3} }
`;
