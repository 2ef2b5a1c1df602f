import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { useOneAction } from '@/ui';

import { healthForm, type HealthRecord, openedHealth, saveHealth } from './health';

/** The form of a health record, from what is stored to its save. */
export function useHealthForm(studentId: string, record: HealthRecord | null) {
  const { t } = useTranslation();
  const [opened, setOpened] = useState(() => openedHealth(record));
  const [form, setForm] = useState(() => healthForm(record));
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ tell: setProblem, title: t('profil.ficheSante') });
  return {
    form,
    setForm,
    problem,
    saving: running !== null,
    /** Starts anew from the record. */
    begin() {
      setOpened(openedHealth(record));
      setForm(healthForm(record));
      setProblem(null);
    },
    save: (done: () => void) =>
      run('save', () => saveHealth(studentId, opened, form), {
        success: t('enfant.santeModifiee'),
        done,
      }),
  };
}
