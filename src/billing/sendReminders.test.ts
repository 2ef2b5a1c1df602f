/*
 * Checks whom a reminder reaches, what address is opened for it and what gets logged, along with
 * the reminder texts and the delay filter. The calls that store reminders and open links are
 * mocked, so the tests read the outcome from the returned value and from the recorded calls.
 */
import type { OverdueInvoice } from '@/data/invoices';
import { logReminderSent, sendManualReminder } from '@/data/reminders';
import { failed, ok } from '@/data/result';
import { openExternalUrl } from '@/device/links';
import { t } from '@/i18n';
import { useAuth } from '@/session/useAuth';

import { filterOverdue, readersOf, reminderText } from './overdue';
import { callFamily, phoneE164, sendReminders } from './sendReminders';

jest.mock('@/data/reminders');
jest.mock('@/device/links');

const open = jest.mocked(openExternalUrl);
const log = jest.mocked(logReminderSent);
const notify = jest.mocked(sendManualReminder);

/**
 * The family id doubles as the father's name, and 100.1 remains on each invoice, so two invoices
 * of one family come to 200.2.
 */
const invoice = (
  id: string,
  family_id: string,
  phone_primary = '',
  days_overdue = 10,
  phone_secondary = '',
) =>
  ({
    id,
    family_id,
    invoice_number: `F-${id}`,
    days_overdue,
    remaining_mad: 100.1,
    families: { father_name: family_id, mother_name: null, phone_primary, phone_secondary },
  }) as OverdueInvoice;

/**
 * Three families: Alami has two invoices, Bennis has no number, and Chraibi has just a secondary
 * one.
 */
const invoices = [
  invoice('1', 'Alami', '06 12-34.56 78'),
  invoice('2', 'Bennis'),
  invoice('3', 'Alami', '06 12-34.56 78'),
  invoice('4', 'Chraibi', '', 10, '+33 6 11 22 33 44'),
];

beforeEach(() => {
  // This forgets the calls but keeps the implementations. The sender has no default answer here,
  // so a test of "push" queues its own.
  jest.clearAllMocks();
  useAuth.setState({ profile: { id: 'director', school_id: 'school' } as never });
  open.mockResolvedValue(true);
  log.mockResolvedValue(ok({}) as never);
});

// A "(0)" is dropped after a country code; without one, its zero is the leading 0 that 212
// replaces. A slash may part two numbers, of which the first counts, or merely the digits of one.
test.each([
  ['06 12-34.56 78', '212612345678'],
  ['+33 6 11 22 33 44', '33611223344'],
  ['00212 612345678', '212612345678'],
  ['212612345678', '212612345678'],
  ['+212 (0)6 12-34-56-78', '212612345678'],
  ['00212 (0)612345678', '212612345678'],
  ['(0)6 12 34 56 78', '212612345678'],
  ['0612345678 / 0522987610', '212612345678'],
  ['06/12/34/56/78', '212612345678'],
])('%s is dialled as %s', (phone, dialled) => expect(phoneE164(phone)).toBe(dialled));

// A call keeps the number as it is written, without adding a country code, but still takes the
// first of two.
test.each([
  ['+212 (0)6 12-34', '+212 (0)6 12-34'],
  ['0661112233/0522445566', '0661112233'],
])('%s is called as %s', async (phone, called) => {
  await callFamily(invoice('1', 'Alami', phone));
  expect(open).toHaveBeenCalledWith(`tel:${called}`);
});

test('one SMS goes to every family with a number, and the log tells which', async () => {
  expect(await sendReminders('sms', invoices, 'Payez & merci')).toEqual({
    reminded: ['1', '3', '4'],
    notified: 0,
    left: 1,
    error: null,
  });
  // A single link carries both numbers, and the text is encoded, or its "&" would end the body.
  expect(open.mock.calls).toEqual([['sms:+212612345678,+33611223344?body=Payez%20%26%20merci']]);
  expect(log.mock.calls.map(([{ family_id, invoice_ids }]) => [family_id, invoice_ids])).toEqual([
    ['Alami', ['1', '3']],
    ['Chraibi', ['4']],
  ]);
});

// Of Bennis, Alami and Chraibi, the first with a number is Alami: one family reminded, two left.
test('WhatsApp takes one family; what does not open is not logged', async () => {
  expect(await sendReminders('whatsapp', invoices.slice(1), 'x')).toMatchObject({
    reminded: ['3'],
    left: 2,
  });
  open.mockResolvedValueOnce(false);
  expect(await sendReminders('whatsapp', invoices, 'x')).toMatchObject({ reminded: [] });
  expect(await sendReminders('whatsapp', [invoices[1]!], 'x')).toMatchObject({
    reminded: [],
    error: 'Aucun numéro disponible',
  });
  // The one entry comes from the first send. The second did not open, and the third ended before
  // opening anything.
  expect(log).toHaveBeenCalledTimes(1);
});

// Alami gets 2 notifications, then Bennis fails and the loop stops, so Chraibi is not tried. That
// leaves 3 - 1 = 2 families.
test('in the app, a failure tells who has been reminded before it', async () => {
  notify.mockResolvedValueOnce(ok(2)).mockResolvedValueOnce(failed('Failed to fetch'));
  expect(await sendReminders('push', invoices, 'x')).toEqual({
    reminded: ['1', '3'],
    notified: 2,
    left: 2,
    error: 'Failed to fetch',
  });
  expect(notify).toHaveBeenCalledTimes(2);

  // An answer of 0 notifications is no failure of the call, yet the family does not count as
  // reminded.
  notify.mockResolvedValueOnce(ok(0));
  const alone = await sendReminders('push', [invoices[1]!], 'x');
  expect(alone).toMatchObject({ reminded: [], error: expect.any(String) });
});

// Sums are named when all the invoices belong to one family; with several families the generic
// text is used.
test("no family reads of another one's debts", () => {
  expect(reminderText([invoices[0]!], t)).toContain('Alami, votre facture F-1 de 100.1 MAD');
  expect(reminderText([invoices[0]!, invoices[2]!], t)).toContain('2 factures');
  expect(reminderText([invoices[0]!, invoices[2]!], t)).toContain('200.2 MAD');
  expect(reminderText(invoices, t)).toBe(t('reminders.templateGeneric'));
  expect(reminderText(readersOf('sms', invoices), t)).toBe(t('reminders.templateGeneric'));
});

// The upper bounds are inclusive: 15 still belongs to the first group and 30 to the second.
test('delays part at 15 and 30 days', () => {
  const late = [15, 16, 30, 31].map((days) => invoice(String(days), 'Alami', '', days));
  const ids = (delay: Parameters<typeof filterOverdue>[1]) =>
    filterOverdue(late, delay, '').map(({ id }) => id);
  expect([ids('upTo15'), ids('upTo30'), ids('over30')]).toEqual([['15'], ['16', '30'], ['31']]);
});

// Drissi comes first but "aucun" holds no number, so both the text and the message must pass on to
// Alami. If the two chose differently, one family would read the sums of another.
test('a WhatsApp message tells the sums of the family that it is sent to', async () => {
  const chosen = [invoice('5', 'Drissi', 'aucun'), ...invoices];
  const text = reminderText(readersOf('whatsapp', chosen), t);
  expect(text).toContain('200.2 MAD');
  const { reminded } = await sendReminders('whatsapp', chosen, text);
  expect(reminded).toEqual(['1', '3']);
});
