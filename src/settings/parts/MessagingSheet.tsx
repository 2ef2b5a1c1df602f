/*
 * Edits the two switches that say whether parents may write to the direction and to the teachers.
 * Each switch changes the held form, and store sends that form whole as the messaging
 * configuration. The same object then replaces msgConfig in the session, so the form must go on
 * holding the complete configuration.
 */
import { useTranslation } from 'react-i18next';
import { SwitchRow } from '@/ui';

import { updateMessagingConfig } from '@/data/messages';
import { mapped } from '@/data/result';
import { getSchoolId, useAuth } from '@/session/useAuth';

import type { MESSAGING } from '../schoolSettings';
import type { Held } from '../useSchoolSettings';

import { Explanation } from './Explanation';
import { SettingsSheet, type SheetProps } from './SettingsSheet';

/** With whom parents may write. */
export function MessagingSheet(sheet: SheetProps<Held<typeof MESSAGING>>) {
  const { t } = useTranslation();
  const { form, change } = sheet.held;

  const store = (msgConfig: typeof form) =>
    mapped(updateMessagingConfig(getSchoolId(), msgConfig), () => {
      // This phone follows at once, the others at their next start.
      useAuth.setState({ msgConfig });
      // Nothing was converted on the way to the server, so there is no value to hand back to the
      // form.
      return null;
    });
  return (
    <SettingsSheet {...sheet} title={t('messagerie.configTitle')} store={store}>
      <Explanation>{t('messagerie.configExplication')}</Explanation>
      <SwitchRow
        flush
        title={t('messagerie.toggleDirection')}
        hint={t('messagerie.toggleDirectionHint')}
        on={form.parentToDirector}
        onChange={(parentToDirector) => change({ parentToDirector })}
      />
      <SwitchRow
        flush
        last
        title={t('messagerie.toggleEnseignants')}
        hint={t('messagerie.toggleEnseignantsHint')}
        on={form.parentToTeacher}
        onChange={(parentToTeacher) => change({ parentToTeacher })}
      />
    </SettingsSheet>
  );
}
