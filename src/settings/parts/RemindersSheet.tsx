/*
 * Edits what parents see of billing and how they are reminded. Two lists of switches are drawn by
 * the same row function, each entry tied to a boolean of the held form by its column. The popup
 * switch also uncovers its threshold, frequency and pause. Those two numbers stay text in the
 * form, and store converts them before the whole form is sent.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { updateReminderConfig } from '@/data/reminders';
import { getSchoolId } from '@/session/useAuth';
import { ink, R, T } from '@/theme/tokens';
import { Field, Pills, SumField, SwitchRow } from '@/ui';

import { numberOr, type REMINDERS, within } from '../schoolSettings';
import type { Held } from '../useSchoolSettings';

import { SettingsSheet, type SheetProps } from './SettingsSheet';

/**
 * The column must name a boolean of the form, since row reads form[column] and writes it back
 * under the same key. The as const keeps the names literal, so the compiler can check that. The
 * entry marked last has to stay at the end if the order changes.
 */
const SWITCHES = [
  {
    column: 'parent_billing_visible',
    title: 'relances.parentBillingTitle',
    hint: 'relances.parentBillingHint',
  },
  {
    column: 'auto_send_credentials',
    title: 'relances.autoCredsTitle',
    hint: 'relances.autoCredsHint',
  },
  { column: 'reminder_j_minus_3_enabled', title: 'relances.jMoins3' },
  { column: 'reminder_j_plus_1_enabled', title: 'relances.jPlus1' },
  { column: 'reminder_j_plus_7_enabled', title: 'relances.jPlus7' },
  { column: 'reminder_j_plus_15_enabled', title: 'relances.jPlus15' },
  { column: 'reminder_j_plus_30_enabled', title: 'relances.jPlus30', last: true },
] as const;

/**
 * These two stand apart in a tinted box. The popup entry is also what decides whether the fields
 * below the box are shown.
 */
const ON_HOME = [
  {
    column: 'reminder_banner_enabled',
    title: 'relances.bannerTitle',
    hint: 'relances.bannerHint',
    color: T.red,
  },
  {
    column: 'reminder_popup_enabled',
    title: 'relances.popupTitle',
    hint: 'relances.popupHint',
    color: T.red,
    last: true,
  },
] as const;

/**
 * The first of each pair is the stored value, the second the key of its label. Labels are
 * translated during rendering, so they follow the language.
 */
const FREQUENCIES = [
  ['once_per_day', 'relances.freqDaily'],
  ['every_launch', 'relances.freqAlways'],
  ['weekly', 'relances.freqWeekly'],
] as const;

/** What parents see of billing, and how they are reminded of it. */
export function RemindersSheet(sheet: SheetProps<Held<typeof REMINDERS>>) {
  const { t } = useTranslation();
  const { form, change } = sheet.held;

  // The two numbers must come after the spread, or the texts in latest would overwrite them. The
  // bounds are 1 to 90 days and 1 to 720 hours, the latter being 30 days. The fallbacks 15 and 24
  // appear again in the units and placeholders below, so they have to change together. Both
  // numbers are sent even while the popup is off and their fields are hidden.
  const store = (latest: typeof form) =>
    updateReminderConfig(getSchoolId(), {
      ...latest,
      reminder_popup_threshold_days: within(
        numberOr(latest.reminder_popup_threshold_days, 15),
        1,
        90,
      ),
      reminder_popup_snooze_hours: within(numberOr(latest.reminder_popup_snooze_hours, 24), 1, 720),
    });
  // Whatever an entry holds besides column and title goes straight to SwitchRow, such as color or
  // last. The hint is set after that spread, because the entry holds a translation key and the row
  // needs the translated text. Entries without a hint get undefined.
  const row = ({ column, title, ...look }: (typeof SWITCHES | typeof ON_HOME)[number]) => (
    <SwitchRow
      flush
      key={column}
      {...look}
      title={t(title)}
      hint={'hint' in look ? t(look.hint) : undefined}
      on={form[column]}
      onChange={(on) => change({ [column]: on })}
    />
  );
  return (
    <SettingsSheet {...sheet} title={t('relances.configTitle')} store={store}>
      {SWITCHES.map(row)}
      <View style={styles.onHome}>{ON_HOME.map(row)}</View>
      {form.reminder_popup_enabled && (
        <>
          <SumField
            title={t('relances.popupSeuil')}
            unit={t('relances.jours', { count: numberOr(form.reminder_popup_threshold_days, 15) })}
            placeholder="15"
            value={form.reminder_popup_threshold_days}
            onChangeText={(reminder_popup_threshold_days) =>
              change({ reminder_popup_threshold_days })
            }
          />
          <Field title={t('relances.popupFrequency')}>
            <Pills
              items={FREQUENCIES.map(([id, label]) => ({ id, label: t(label) }))}
              selected={form.reminder_popup_frequency as (typeof FREQUENCIES)[number][0]}
              onChange={(reminder_popup_frequency) => change({ reminder_popup_frequency })}
            />
          </Field>
          <SumField
            title={t('relances.popupSnoozeHours')}
            unit={t('relances.heures', { count: numberOr(form.reminder_popup_snooze_hours, 24) })}
            placeholder="24"
            value={form.reminder_popup_snooze_hours}
            onChangeText={(reminder_popup_snooze_hours) => change({ reminder_popup_snooze_hours })}
          />
          <Text style={styles.hint}>{t('relances.popupSnoozeHoursHint')}</Text>
        </>
      )}
    </SettingsSheet>
  );
}

/**
 * The hint repeats the look of small help text under a field; the box uses the background color to
 * set its switches apart from the sheet.
 */
const styles = StyleSheet.create({
  onHome: { marginTop: 16, paddingHorizontal: 14, borderRadius: R.card, backgroundColor: T.bg },
  hint: { marginTop: 6, fontSize: 13, lineHeight: 18, color: ink(T.placeholder) },
});
