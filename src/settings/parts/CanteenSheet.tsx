/*
 * Edits the price of an occasional meal, the booking deadline and automatic confirmation. The
 * price is text in the form, and priceOf is the one place that turns it into a number: for the
 * write, for the text handed back and for StoredPrice, which sets the typed text beside the price
 * it leads to.
 */
import { useTranslation } from 'react-i18next';

import { StoredPrice } from '@/billing/StoredPrice';
import { updateCantineConfig } from '@/data/canteen';
import { mapped } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { Field, Pills, SumField, SwitchRow } from '@/ui';

import { type CANTEEN, numberOr } from '../schoolSettings';
import type { Held } from '../useSchoolSettings';

import { SettingsSheet, type SheetProps } from './SettingsSheet';

/**
 * The id is the very value kept in cantine_reservation_deadline, and it doubles as the label
 * without translation. Changing the wording here would therefore change what is stored.
 */
const DEADLINES = ['12h', '24h', '48h'].map((id) => ({ id, label: id }));

/** What a single meal costs, and until when it is booked. */
export function CanteenSheet(sheet: SheetProps<Held<typeof CANTEEN>>) {
  const { t } = useTranslation();
  const { form, change } = sheet.held;

  // Keep the 30 here and nowhere else, so that the price announced under the field and the price
  // written cannot differ.
  const priceOf = ({ cantine_occasionnel_prix }: typeof form) =>
    numberOr(cantine_occasionnel_prix, 30);
  // Takes the form it is given rather than the one of the render, and computes the price from that
  // same argument both times.
  const store = (latest: typeof form) =>
    mapped(
      updateCantineConfig(getSchoolId(), {
        cantine_occasionnel_prix: priceOf(latest),
        cantine_reservation_deadline: latest.cantine_reservation_deadline,
        cantine_auto_confirm: latest.cantine_auto_confirm,
      }),
      () => ({ cantine_occasionnel_prix: String(priceOf(latest)) }),
    );
  return (
    <SettingsSheet {...sheet} title={t('cantine.configTitle')} store={store}>
      <SumField
        title={t('cantine.prixOccasionnel')}
        value={form.cantine_occasionnel_prix}
        onChangeText={(cantine_occasionnel_prix) => change({ cantine_occasionnel_prix })}
      />
      <StoredPrice typed={form.cantine_occasionnel_prix} stored={priceOf(form)} />
      <Field title={t('cantine.deadline')}>
        <Pills
          items={DEADLINES}
          selected={form.cantine_reservation_deadline}
          onChange={(cantine_reservation_deadline) => change({ cantine_reservation_deadline })}
        />
      </Field>
      <SwitchRow
        flush
        last
        title={t('cantine.autoConfirm')}
        on={form.cantine_auto_confirm}
        onChange={(cantine_auto_confirm) => change({ cantine_auto_confirm })}
      />
    </SettingsSheet>
  );
}
