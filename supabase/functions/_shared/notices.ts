/*
 * Turns a stored notice into the title and body that a reader sees, in French or Arabic. A table
 * for each language holds one wording per kind, and small helpers join the parts that several
 * wordings share. `wordNotice` picks the wording, makes dates and sums readable and wraps values
 * in marks of direction before it calls the wording, which therefore gets finished strings. A
 * notice whose kind has no wording keeps its own title and body.
 */
import { isolated } from './arabic.ts';

/** The app and the server function `push` both say with these words what a notification is about. */
export type Language = 'fr' | 'ar';

/** Without a kind it was written by a person, and stays as written. */
export type Notice = {
  kind: string | null;
  /**
   * Looked into only when the kind has a wording; the values are raw, such as `amount` or a date
   * with the year first.
   */
  details: unknown;
  title: string | null;
  body: string | null;
};

type Detail = 'name' | 'text' | 'time' | 'date' | 'title' | 'item' | 'quantity' | 'due' | 'period';
/**
 * `Partial` makes the wordings reckon with a missing value; `invoice` and `sum` are taken as
 * present, so only kinds about money should use them.
 */
type Details = Partial<Record<Detail, string>> & {
  invoice: string;
  /** "1 500,5 MAD" */
  sum: string;
};
/**
 * A body left out or undefined reaches the reader as an empty string.
 */
type Words = (details: Details) => readonly [title: string, body?: string];

/**
 * `satisfies` checks each wording but keeps the exact keys, from which the Arabic table takes its
 * own: a kind added here alone does not compile.
 */
export const french = {
  arrival: ({ name, time }) => ['Arrivée', `${name} est arrivé(e) à ${time}`],
  departure: ({ name, time }) => ['Départ', `${name} est parti(e) à ${time}`],
  absence: ({ name, date }) => ['Absence', `${name} est absent(e) le ${date}`],
  incident: ({ name, text }) => ['Incident', about(name, text)],
  moment: ({ name }) => ['Nouveau Moment', `Un nouveau Moment de ${name} vous attend`],
  moments_expiring: ({ name }) => [
    'Moments bientôt effacés',
    `Enregistrez les Moments de ${name} que vous voulez garder`,
  ],
  // A message that comes without text is announced as a photo.
  message: ({ name, text }) => ['Nouveau message', about(name, text ?? '📎 Photo')],
  announcement: ({ title }) => ['Nouvelle annonce', title],
  reply: ({ name, text }) => ['Réponse à une annonce', about(name, text)],
  supply: (details) => ['À apporter', supply(details, 'pour le')],
  supply_reminder: (details) => ['Rappel : à apporter', supply(details, 'pour le')],
  invoice: (details) => ['Nouvelle facture', invoice(details, 'Facture')],
  payment_reminder: (details) => ['Rappel de paiement', invoice(details, 'Facture')],
  // `invoice` is the notice's own value here and hides the helper of that name further down.
  payment_confirmed: ({ sum, invoice }) => [
    'Paiement confirmé',
    `${sum} reçus pour la facture ${invoice}`,
  ],
  payment_refused: ({ sum, invoice }) => [
    'Paiement refusé',
    `${sum}, facture ${invoice} : contactez l'école`,
  ],
  // The default steps in only when the name is undefined; an empty one would stay empty.
  payment_declared: ({ name = 'Famille', sum, invoice }) => [
    'Paiement déclaré',
    `${name} : ${sum}, facture ${invoice}`,
  ],
  dossier: ({ name }) => ["Dossier d'inscription", name],
  dossier_correction: ({ name, text }) => ['Correction demandée', about(name, text)],
  dossier_refused: ({ name }) => ['Dossier refusé', name],
  dossier_accepted: ({ name }) => ['Dossier validé', name],
  contract: ({ name }) => ['Contrat à signer', name],
  contract_reminder: ({ name }) => ['Rappel : contrat à signer', name],
  contract_refused: ({ name }) => ['Contrat refusé', name],
  meal_request: ({ name }) => ['Repas à confirmer', name],
  meal_confirmed: ({ name, date }) => ['Repas confirmé', about(name, date)],
  meal_refused: ({ name, date }) => ['Repas refusé', about(name, date)],
  meal_cancelled: ({ name, date }) => ['Repas annulé', about(name, date)],
  meal_week_request: ({ name }) => ['Semaine de repas à confirmer', name],
  meal_week_confirmed: ({ name, date }) => ['Semaine de repas confirmée', about(name, date)],
  meal_week_refused: ({ name, date }) => ['Semaine de repas refusée', about(name, date)],
  meal_week_cancelled: ({ name, date }) => ['Semaine de repas annulée', about(name, date)],
  childcare_request: ({ date }) => ['Garde à confirmer', date],
  childcare_confirmed: (details) => ['Garde confirmée', stay(details)],
  childcare_refused: (details) => ['Garde refusée', stay(details)],
  childcare_cancelled: (details) => ['Garde annulée', stay(details)],
} satisfies Record<string, Words>;

/**
 * The type asks for every French kind, but not for the same details: a change to what a wording
 * tells has to be made in both tables.
 */
const arabic: Record<keyof typeof french, Words> = {
  arrival: ({ name, time }) => ['حضور', `حضور ${name} على الساعة ${time}`],
  departure: ({ name, time }) => ['مغادرة', `مغادرة ${name} على الساعة ${time}`],
  absence: ({ name, date }) => ['غياب', `غياب ${name} يوم ${date}`],
  incident: ({ name, text }) => ['حادث', about(name, text)],
  moment: ({ name }) => ['لحظة جديدة', `لحظة جديدة من يوم ${name} في انتظارك`],
  moments_expiring: ({ name }) => ['لحظات ستختفي قريبًا', `يمكنك حفظ لحظات ${name} لتبقى لديك`],
  message: ({ name, text }) => ['رسالة جديدة', about(name, text ?? '📎 صورة')],
  announcement: ({ title }) => ['إعلان جديد', title],
  reply: ({ name, text }) => ['رد على إعلان', about(name, text)],
  supply: (details) => ['لوازم مطلوبة', supply(details, 'قبل')],
  supply_reminder: (details) => ['تذكير: لوازم مطلوبة', supply(details, 'قبل')],
  invoice: (details) => ['فاتورة جديدة', invoice(details, 'الفاتورة')],
  payment_reminder: (details) => ['تذكير بالأداء', invoice(details, 'الفاتورة')],
  payment_confirmed: ({ sum, invoice }) => [
    'تم تأكيد الأداء',
    `تم التوصل بمبلغ ${sum} عن الفاتورة ${invoice}`,
  ],
  payment_refused: ({ sum, invoice }) => [
    'تم رفض الأداء',
    `${sum}، الفاتورة ${invoice} : يرجى الاتصال بالمدرسة`,
  ],
  payment_declared: ({ name = 'عائلة', sum, invoice }) => [
    'تصريح بالأداء',
    `${name} : ${sum}، الفاتورة ${invoice}`,
  ],
  dossier: ({ name }) => ['ملف التسجيل', name],
  dossier_correction: ({ name, text }) => ['مطلوب تصحيح الملف', about(name, text)],
  dossier_refused: ({ name }) => ['تم رفض الملف', name],
  dossier_accepted: ({ name }) => ['تم قبول الملف', name],
  contract: ({ name }) => ['عقد للتوقيع', name],
  contract_reminder: ({ name }) => ['تذكير: عقد للتوقيع', name],
  contract_refused: ({ name }) => ['تم رفض العقد', name],
  meal_request: ({ name }) => ['وجبة في انتظار التأكيد', name],
  meal_confirmed: ({ name, date }) => ['تم تأكيد الوجبة', about(name, date)],
  meal_refused: ({ name, date }) => ['تم رفض الوجبة', about(name, date)],
  meal_cancelled: ({ name, date }) => ['تم إلغاء الوجبة', about(name, date)],
  meal_week_request: ({ name }) => ['أسبوع وجبات في انتظار التأكيد', name],
  meal_week_confirmed: ({ name, date }) => ['تم تأكيد أسبوع الوجبات', about(name, date)],
  meal_week_refused: ({ name, date }) => ['تم رفض أسبوع الوجبات', about(name, date)],
  meal_week_cancelled: ({ name, date }) => ['تم إلغاء أسبوع الوجبات', about(name, date)],
  childcare_request: ({ date }) => ['حراسة في انتظار التأكيد', date],
  childcare_confirmed: (details) => ['تم تأكيد حراسة الأطفال', stay(details)],
  childcare_refused: (details) => ['تم رفض حراسة الأطفال', stay(details)],
  childcare_cancelled: (details) => ['تم إلغاء حراسة الأطفال', stay(details)],
};

/**
 * Drops a missing part along with the colon: "Lina : Fièvre", or just "Lina". These helpers may
 * stand below the tables because a wording runs only once `wordNotice` is called.
 */
const about = (name?: string, fact?: string) => [name, fact].filter(Boolean).join(' : ');

/**
 * Date and time become one fact first: "Lina : 09/03/2027 · 16:00", and without a time the dot
 * goes too.
 */
const stay = ({ name, date, time }: Details) =>
  about(name, [date, time].filter(Boolean).join(' · '));

/**
 * With all its parts in French: "Lina : Crayons × 2 pour le 09/03". The word in `by` appears only
 * with a due day.
 */
const supply = ({ name, item, quantity, due }: Details, by: string) =>
  `${about(name, item)}${quantity ? ` × ${quantity}` : ''}${due ? ` ${by} ${due}` : ''}`;

/**
 * A period of "2027-03" ends the line with "(03/2027)"; without one the brackets go too.
 */
const invoice = ({ invoice, sum, period }: Details, label: string) =>
  `${label} ${invoice} — ${sum}${period ? ` (${period})` : ''}`;

/** "2027-03-09" → "09/03/2027", "2027-03" → "03/2027" */
const day = (date: string) => date.split('-').reverse().join('/');

/**
 * The title and text in the reader's language; `numbers` is the locale of the separators, else the
 * phone's own. In Arabic every value keeps its own direction among the words, and the line its own; in
 * French only an Arabic value does.
 */
export function wordNotice(notice: Notice, language: Language, numbers?: string) {
  const { kind, title, body } = notice;
  const words: Words | undefined = (language === 'ar' ? arabic : french)[
    kind as keyof typeof french
  ];
  // A kind that this version of the app does not know.
  if (!words) return { title: title ?? 'Notification', body: body ?? '' };
  const details = notice.details as Record<string, string | number>;
  // Later entries replace raw ones of the same name, and an absent date adds no key. `sum` is
  // built for every kind, though only wordings about money read it. `due` loses its year:
  // "2027-03-09" becomes "09/03/2027", then "09/03".
  const values = {
    ...details,
    sum: `${Number(details.amount).toLocaleString(numbers)}\u00a0MAD`,
    ...(details.date && { date: day(String(details.date)) }),
    ...(details.period && { period: day(String(details.period)) }),
    ...(details.due && { due: day(String(details.due)).slice(0, 5) }),
  };
  // Done while the values are still apart: in the finished sentence nothing shows where a name
  // ends.
  const placed = Object.entries(values).map(([name, value]) => [
    name,
    language === 'ar' ? `\u2068${value}\u2069` : isolated(String(value)),
  ]);
  // The mark for the whole line goes round it after its values have theirs, so the pairs nest. A
  // missing body is not wrapped, or it would become two bare marks instead of an empty string.
  const [heading, text = ''] = words(Object.fromEntries(placed)).map((line) =>
    language === 'ar' && line ? `\u2067${line}\u2069` : line,
  );
  return { title: heading!, body: text };
}
