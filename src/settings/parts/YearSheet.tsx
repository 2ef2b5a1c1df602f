import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { createSchoolYear, type SchoolYear, updateSchoolYear } from '@/data/schoolYears';
import { getSchoolId } from '@/session/useAuth';
import { DatePickerField, Field, FormSheet, TextField, useOneAction } from '@/ui';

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

/** Name and days of a year. Whether it is the present one is not decided here. */
export function YearSheet({ visible, year, onClose, reload }: Props) {
  const { t } = useTranslation();
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ reload, tell: setProblem });
  const [form, setForm] = useState(formOf(year));

  const [shown, setShown] = useState(visible);
  if (shown !== visible) {
    setShown(visible);
    if (visible) {
      setForm(formOf(year));
      setProblem(null);
    }
  }

  const change = (values: Partial<typeof form>) => {
    setForm({ ...form, ...values });
    setProblem(null);
  };
  const values = { ...form, name: form.name.trim() };
  const save = () =>
    run(
      'save',
      (idOf) =>
        year
          ? updateSchoolYear(year.id, values)
          : createSchoolYear({ ...values, id: idOf(), school_id: getSchoolId() }),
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
        disabled: !values.name || !form.start_date || !form.end_date,
        onPress: save,
      }}
    >
      <TextField
        title={t('anneeScolaire.nom')}
        placeholder={t('anneeScolaire.nomPlaceholder')}
        value={form.name}
        onChangeText={(name) => change({ name })}
      />
      <Field title={t('anneeScolaire.dateDebut')}>
        <DatePickerField
          value={form.start_date}
          placeholder={t('anneeScolaire.dateDebut')}
          onChange={(start_date) => change({ start_date })}
        />
      </Field>
      <Field title={t('anneeScolaire.dateFin')}>
        <DatePickerField
          value={form.end_date}
          placeholder={t('anneeScolaire.dateFin')}
          onChange={(end_date) => change({ end_date })}
        />
      </Field>
    </FormSheet>
  );
}
