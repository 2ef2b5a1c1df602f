/*
 * Edits the contract clauses, one multiline field for each entry of TEXTS. The held form carries
 * the texts under their column names together with the version of the contents. The write answers
 * with a version, which goes back into the form as text, so the hint above the fields can name the
 * new one.
 */
import { useTranslation } from 'react-i18next';

import { mapped } from '@/data/result';
import { updateContractTexts } from '@/data/school';
import { getSchoolId } from '@/session/useAuth';
import { TextField } from '@/ui';

import type { CONTRACT } from '../schoolSettings';
import type { Held } from '../useSchoolSettings';

import { Explanation } from './Explanation';
import { SettingsSheet, type SheetProps } from './SettingsSheet';

/**
 * Each column is at once the key in the form, the key given to change and the React key, so it
 * must match a key of CONTRACT. An entry without lines gets 5 of them; the house rules ask for 10.
 */
const TEXTS = [
  {
    column: 'contract_paiement_text',
    title: 'contract.sectionEngagementPaiement',
    hint: 'contract.editPaiementPlaceholder',
  },
  {
    column: 'contract_image_text',
    title: 'contract.sectionAutorisationImage',
    hint: 'contract.editImagePlaceholder',
  },
  {
    column: 'contract_parents_text',
    title: 'contract.sectionEngagementParents',
    hint: 'contract.editParentsPlaceholder',
  },
  {
    column: 'reglement_interieur_text',
    title: 'contract.sectionReglementInterieur',
    hint: 'contract.editReglementPlaceholder',
    lines: 10,
  },
] as const;

/** The clauses of the contracts that parents sign from now on. */
export function ContractSheet(sheet: SheetProps<Held<typeof CONTRACT>>) {
  const { t } = useTranslation();
  const { form, change } = sheet.held;

  // The version comes from the answer to the write and is not counted up here, so the form follows
  // the stored number.
  const store = (texts: typeof form) =>
    mapped(updateContractTexts(getSchoolId(), texts), (version) => ({
      contract_content_version: String(version),
    }));
  return (
    <SettingsSheet {...sheet} title={t('contract.title')} store={store}>
      <Explanation>
        {t('contract.editTextsHint', { version: form.contract_content_version })}
      </Explanation>
      {TEXTS.map(({ column, title, hint, ...size }) => (
        <TextField
          key={column}
          multiline
          numberOfLines={'lines' in size ? size.lines : 5}
          title={t(title)}
          placeholder={t(hint)}
          value={form[column]}
          onChangeText={(text) => change({ [column]: text })}
        />
      ))}
    </SettingsSheet>
  );
}
