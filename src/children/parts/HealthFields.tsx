/*
 * Lays out the inputs of the health form without keeping any state: each input shows a value of
 * `form` and answers a change with a whole new form through `onChange`. Three small helpers make
 * the props for text, lists and switches.
 */
import { useTranslation } from 'react-i18next';

import { T } from '@/theme/tokens';
import { Field, Pills, TextField, Toggle } from '@/ui';

import { BLOOD_TYPES, type HealthForm } from '../health';

type Props = { form: HealthForm; onChange: (form: HealthForm) => void };

/** What is written down of a child's health. */
export function HealthFields({ form, onChange }: Props) {
  const { t } = useTranslation();
  // The cast hides the field's type from the compiler, so only keys that hold text may be passed.
  const text = (key: keyof HealthForm) => ({
    value: form[key] as string,
    // The other fields are copied from the form of this render, so one change does not lose the
    // rest.
    onChangeText: (typed: string) => onChange({ ...form, [key]: typed }),
  });
  /** Its items are parted by commas, also when they are typed one a line. */
  const list = (key: 'allergies' | 'chronic_conditions') => ({
    value: form[key],
    // Typing `nuts`, a new line and `milk` gives `nuts, milk`. A comma already typed before the
    // line break is taken into the match, so it is not doubled.
    onChangeText: (typed: string) =>
      onChange({ ...form, [key]: typed.replace(/,?\s*\n\s*/g, ', ') }),
  });
  // As with `text`, the cast is unchecked: only for keys that hold a boolean.
  const toggle = (key: keyof HealthForm) => ({
    value: form[key] as boolean,
    onChange: (on: boolean) => onChange({ ...form, [key]: on }),
  });
  // A tap on the selected blood type clears it to an empty string, and a stored type that is not
  // in `BLOOD_TYPES` selects no pill. Switching `has_pai` off hides its details but leaves their
  // text in the form.
  return (
    <>
      <TextField
        multiline
        title={t('enfant.allergiesLabel')}
        placeholder={t('enfant.allergiesPlaceholder')}
        {...list('allergies')}
      />
      <TextField
        multiline
        title={t('enfant.maladiesChroniquesLabel')}
        placeholder={t('enfant.maladiesPlaceholder')}
        {...list('chronic_conditions')}
      />
      <TextField
        title={t('enfant.nomMedecin')}
        placeholder={t('enfant.medecinPlaceholder')}
        {...text('doctor_name')}
      />
      <TextField
        title={t('enfant.telMedecin')}
        placeholder={t('placeholder.telephone')}
        keyboardType="phone-pad"
        {...text('doctor_phone')}
      />
      <Field title={t('enfant.groupeSanguin')}>
        <Pills
          items={BLOOD_TYPES.map((id) => ({ id, label: id, color: T.red }))}
          selected={BLOOD_TYPES.find((one) => one === form.blood_type)}
          onChange={(id) => onChange({ ...form, blood_type: id === form.blood_type ? '' : id })}
        />
      </Field>
      <TextField multiline title={t('enfant.traitementActuel')} {...text('current_treatment')} />
      <Toggle label={t('enfant.paiEnCours')} {...toggle('has_pai')} />
      {form.has_pai && (
        <TextField multiline title={t('enfant.paiDetails')} {...text('pai_details')} />
      )}
      <Toggle label={t('enfant.portDeLunettes')} {...toggle('wears_glasses')} />
      <TextField
        multiline
        title={t('enfant.notesSante')}
        placeholder={t('journal.noteOptionnelle')}
        {...text('notes')}
      />
    </>
  );
}
