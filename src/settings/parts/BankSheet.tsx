/*
 * Edits the bank name, the holder and the account number as three texts of the held form. The
 * number passes through ribToStore twice: on each render, to work out the length warning, and
 * again in store, to make the value that is written. Both must use the same function, or the
 * warning would speak of another number than the stored one.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';

import { updateBankInfo } from '@/data/payments';
import { mapped } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { TextField } from '@/ui';

import { type BANK, columnsOf, oddRibLength, ribToStore } from '../schoolSettings';
import type { Held } from '../useSchoolSettings';

import { SettingsSheet, type SheetProps } from './SettingsSheet';

/** Where parents send their money. */
export function BankSheet(sheet: SheetProps<Held<typeof BANK>>) {
  const { t } = useTranslation();
  const { form, change } = sheet.held;

  const store = (latest: typeof form) => {
    // The converted number replaces the typed one in the write, because it comes after the spread
    // of latest. It is also handed back, so that the field can show what was stored.
    const bank_rib = ribToStore(latest.bank_rib);
    return mapped(updateBankInfo(getSchoolId(), columnsOf({ ...latest, bank_rib })), () => ({
      bank_rib,
    }));
  };
  // It is stored all the same: an account abroad has another length.
  const odd = oddRibLength(ribToStore(form.bank_rib));

  return (
    <SettingsSheet
      {...sheet}
      title={t('contract.rib')}
      store={store}
      warning={odd === null ? null : t('contract.ribLengthWarning', { count: odd })}
    >
      <TextField
        title={t('contract.bankName')}
        placeholder={t('parametres.exempleBanque')}
        autoCapitalize="words"
        value={form.bank_name}
        onChangeText={(bank_name) => change({ bank_name })}
      />
      <TextField
        title={t('contract.bankHolder')}
        placeholder={t('parametres.exempleTitulaire')}
        autoCapitalize="words"
        value={form.bank_account_holder}
        onChangeText={(bank_account_holder) => change({ bank_account_holder })}
      />
      <TextField
        title={t('contract.bankRib')}
        placeholder={t('parametres.exempleRib')}
        keyboardType="numeric"
        style={styles.rib}
        value={form.bank_rib}
        onChangeText={(bank_rib) => change({ bank_rib })}
      />
    </SettingsSheet>
  );
}

/**
 * Digits of equal width make a long account number easier to compare with a paper one.
 */
const styles = StyleSheet.create({ rib: { fontFamily: 'monospace' } });
