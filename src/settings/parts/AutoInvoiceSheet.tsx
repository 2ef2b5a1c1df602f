/*
 * Edits the switch and the day of automatic invoicing inside the common SettingsSheet. What is
 * typed goes through change into the held form, and SettingsSheet receives store as the way to
 * write it. The day stays text while it is edited and becomes a number in store.
 */
import { useTranslation } from 'react-i18next';

import { updateAutoInvoiceConfig } from '@/data/autoInvoices';
import { mapped } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { SumField, SwitchRow } from '@/ui';

import { type AUTO_INVOICES, numberOr } from '../schoolSettings';
import type { Held } from '../useSchoolSettings';

import { SettingsSheet, type SheetProps } from './SettingsSheet';

/** Whether the month's invoices are made by themselves, and when. */
export function AutoInvoiceSheet(sheet: SheetProps<Held<typeof AUTO_INVOICES>>) {
  const { t } = useTranslation();
  const { form, change } = sheet.held;

  const store = ({ auto_invoice_enabled, auto_invoice_day }: typeof form) => {
    // One number serves both the write and the text handed back, so the field cannot end up with
    // another day than the one sent. The day is sent even while the switch is off and its field is
    // hidden.
    const day = numberOr(auto_invoice_day, 1);
    return mapped(
      updateAutoInvoiceConfig(getSchoolId(), { auto_invoice_enabled, auto_invoice_day: day }),
      () => ({ auto_invoice_day: String(day) }),
    );
  };
  return (
    <SettingsSheet {...sheet} title={t('autoInvoice.configTitle')} store={store}>
      <SwitchRow
        flush
        last
        title={t('autoInvoice.activer')}
        on={form.auto_invoice_enabled}
        onChange={(auto_invoice_enabled) => change({ auto_invoice_enabled })}
      />
      {form.auto_invoice_enabled && (
        <SumField
          title={t('autoInvoice.jourGeneration')}
          unit={t('autoInvoice.duMois')}
          value={form.auto_invoice_day}
          onChangeText={(auto_invoice_day) => change({ auto_invoice_day })}
        />
      )}
    </SettingsSheet>
  );
}
