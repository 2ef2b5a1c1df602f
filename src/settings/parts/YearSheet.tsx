/*
 * Creates a school year or edits an existing one in the same sheet, depending on whether `year` is
 * null. Opening fills the form from `year`, and typing changes only that form. Saving sends it
 * through one action, which gets the list's `reload`, a place for its error text and the closing
 * of the sheet.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { mapped } from '@/data/result';
import { fetchRow } from '@/data/saveTyped';
import { createSchoolYear, type SchoolYear, updateSchoolYear } from '@/data/schoolYears';
import { getSchoolId } from '@/session/useAuth';
import {
  DatePickerField,
  Field,
  FormSheet,
  TextField,
  useOneAction,
  useOnOpening,
  useRowForm,
} from '@/ui';

type Props = {
  visible: boolean;
  /** Null for a new one. */
  year: SchoolYear | null;
  onClose: () => void;
  reload: () => Promise<void>;
};

const formOf = (year: SchoolYear | null) => ({
  name: year?.name ?? '',
  start_date: year?.start_date ?? '',
  end_date: year?.end_date ?? '',
});

/**
 * The name is trimmed only on its way to the backend, so blanks stay in the field while someone
 * types: ' Été ' is sent as 'Été'.
 */
const valuesOf = (form: ReturnType<typeof formOf>) => ({ ...form, name: form.name.trim() });

/** Name and days of a year. Whether it is the present one is not decided here. */
export function YearSheet({ visible, year, onClose, reload }: Props) {
  const { t } = useTranslation();
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ reload, tell: setProblem });
  const { form, change, fill, store } = useRowForm(formOf(year), [['start_date', 'end_date']]);

  // The sheet can stay mounted while hidden and be given another year, so each opening fills the
  // form anew and drops the message of the last attempt.
  useOnOpening(visible, () => {
    fill(formOf(year), year);
    setProblem(null);
  });

  // A message about the earlier values no longer fits once one of them changes.
  const type = (part: Partial<typeof form>) => {
    change(part);
    setProblem(null);
  };
  // An edit reads the row again and writes `latest`, which `store` passes in, not the `form` of
  // this render. A new year has no row to read, so it is written from `form` with an id from
  // `idOf`.
  const save = () =>
    run(
      'save',
      (idOf) =>
        year
          ? store(mapped(fetchRow('school_years', year.id), formOf), (latest) =>
              updateSchoolYear(year.id, valuesOf(latest)),
            )
          : createSchoolYear({ ...valuesOf(form), id: idOf(), school_id: getSchoolId() }),
      { success: t(year ? 'anneeScolaire.modifiee' : 'anneeScolaire.creee'), done: onClose },
    );

  return (
    <FormSheet
      visible={visible}
      title={t(year ? 'anneeScolaire.modifier' : 'anneeScolaire.nouvelleAnnee')}
      onClose={onClose}
      running={running !== null}
      problem={problem}
      action={{
        label: t(year ? 'common.save' : 'anneeScolaire.nouvelleAnnee'),
        disabled: !form.name.trim() || !form.start_date || !form.end_date,
        onPress: save,
      }}
    >
      <TextField
        title={t('anneeScolaire.nom')}
        placeholder={t('anneeScolaire.nomPlaceholder')}
        value={form.name}
        onChangeText={(name) => type({ name })}
      />
      <Field title={t('anneeScolaire.dateDebut')}>
        <DatePickerField
          value={form.start_date}
          placeholder={t('anneeScolaire.dateDebut')}
          onChange={(start_date) => type({ start_date })}
        />
      </Field>
      <Field title={t('anneeScolaire.dateFin')}>
        <DatePickerField
          value={form.end_date}
          placeholder={t('anneeScolaire.dateFin')}
          onChange={(end_date) => type({ end_date })}
        />
      </Field>
    </FormSheet>
  );
}
