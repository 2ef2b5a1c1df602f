/*
 * Pins how an account number is spaced and which lines a payer's text keeps. Digits are regrouped
 * in fours whatever blanks were stored; a number with letters comes back as stored.
 */
import { t } from '@/i18n';

import { bankText, formatRib } from './bankDetails';

test.each([
  ['01178000 0001234567890123 45', '0117 8000 0001 2345 6789 0123 45'],
  ['123456789', '1234 5678 9'],
  ['12345678', '1234 5678'],
  ['MA64 0117 8000', 'MA64 0117 8000'],
])('the account number %s is shown as %s', (stored, shown) => {
  expect(formatRib(stored)).toBe(shown);
});

test('the text to send on leaves out what the school has not told', () => {
  const bank = { bank_name: 'Banque du Nord', bank_account_holder: null, bank_rib: '12345678' };
  expect(bankText(bank, t)).toBe('Nom de la banque : Banque du Nord\nRIB : 1234 5678');
});
