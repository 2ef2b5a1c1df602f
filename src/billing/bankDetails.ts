import type { TFunction } from 'i18next';

import type { BankInfo } from '@/data/payments';

/** Digits in groups of four; an account number of another form as it is stored. */
export function formatRib(rib: string): string {
  const digits = rib.replace(/\s/g, '');
  return /^\d+$/.test(digits) ? digits.replace(/\d{4}(?=\d)/g, '$& ') : rib;
}

/** What a payer sends on: one line a detail. */
export const bankText = (
  { bank_name, bank_account_holder, bank_rib }: BankInfo,
  t: TFunction,
): string =>
  [
    [t('contract.bankName'), bank_name],
    [t('contract.bankHolder'), bank_account_holder],
    [t('contract.bankRib'), bank_rib && formatRib(bank_rib)],
  ]
    .flatMap(([label, value]) => (value ? `${label} : ${value}` : []))
    .join('\n');
