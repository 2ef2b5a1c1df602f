import { fetchAutoInvoiceConfig } from '@/data/autoInvoices';
import { fetchCantineConfig } from '@/data/canteen';
import { fetchMessagingConfig } from '@/data/messages';
import { fetchBankInfo } from '@/data/payments';
import { fetchReminderConfig } from '@/data/reminders';
import { mapped, type Result } from '@/data/result';
import { fetchContractTexts, fetchSchoolInfo } from '@/data/school';
import { fetchGeoPointageConfig } from '@/data/staffClock';

/** Settings as fields hold them: switches, and all else as text. */
type Form<Row> = { [Name in keyof Row]: Row[Name] extends boolean ? boolean : string };

export type Group<Form> = {
  initial: Form;
  read: (schoolId: string) => Promise<Result<Form>>;
};

const formOf = <Row extends object>(row: Row) =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [
      name,
      typeof value === 'boolean' ? value : String(value ?? ''),
    ]),
  ) as Form<Row>;

/** Until a first read only the hub's badges look at a group, so `initial` holds little more. */
const group = <Row extends object>(
  fetch: (schoolId: string) => Promise<Result<Row>>,
  initial: Partial<Form<Row>>,
): Group<Form<Row>> => ({
  initial: initial as Form<Row>,
  read: (schoolId) => mapped(fetch(schoolId), formOf),
});

export const SCHOOL = group(fetchSchoolInfo, { name: '' });
export const BANK = group(fetchBankInfo, { bank_rib: '' });
export const CONTRACT = group(fetchContractTexts, { contract_content_version: '1' });
export const AUTO_INVOICES = group(fetchAutoInvoiceConfig, { auto_invoice_enabled: false });
export const REMINDERS = group(fetchReminderConfig, {
  reminder_j_minus_3_enabled: true,
  reminder_j_plus_1_enabled: true,
  reminder_j_plus_7_enabled: true,
});
export const CANTEEN = group(fetchCantineConfig, {
  cantine_occasionnel_prix: '30',
  cantine_reservation_deadline: '24h',
});
export const POSITION = group(fetchGeoPointageConfig, { enabled: false });
export const MESSAGING = group(fetchMessagingConfig, {
  parentToDirector: true,
  parentToTeacher: true,
});

/** The whole number that a text begins with; without one, or for 0, the usual one. */
export const numberOr = (text: string, usual: number) => Number.parseInt(text, 10) || usual;

export const within = (number: number, least: number, most: number) =>
  Math.min(Math.max(number, least), most);

/** Texts as columns hold them: an empty one is none. */
export const columnsOf = <Name extends string>(texts: Record<Name, string>) =>
  Object.fromEntries(
    Object.entries<string>(texts).map(([name, text]) => [name, text.trim() || null]),
  ) as Record<Name, string | null>;

/** An account number of digits alone loses its blanks; any other stays as it was typed. */
export function ribToStore(typed: string): string {
  const digits = typed.replace(/\s/g, '');
  return /^\d+$/.test(digits) ? digits : typed.trim();
}

/** How many digits, where Moroccan accounts would have 24. */
export const oddRibLength = (rib: string) =>
  /^\d+$/.test(rib) && rib.length !== 24 ? rib.length : null;
