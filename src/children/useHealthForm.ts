/*
 * Holds the editable state of a child's health record and saves it. The form is kept together with
 * a picture of what was stored when editing began, and `save` hands both to `saveHealth`. Callers
 * run `begin` when editing starts, change the form through `setForm`, then call `save`.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import { useOneAction } from '@/ui';

import type { ChildDetail } from './childFacts';
import { healthForm, type HealthRecord, openedHealth, saveHealth } from './health';

/** The form of a health record, from what is stored to its save. */
export function useHealthForm(child: ChildDetail, record: HealthRecord | null) {
  const { t } = useTranslation();
  // The initial functions run on the first render only. A record that arrives or changes later
  // does not touch the form until `begin` is called.
  const [opened, setOpened] = useState(() => openedHealth(child, record));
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
      // Set together with the form, so that both come from the same record. Renewing one alone
      // would compare an edit with values it did not start from.
      setOpened(openedHealth(child, record));
      setForm(healthForm(record));
      setProblem(null);
    },
    save: (done: () => void) =>
      run('save', () => saveHealth(child.id, opened, form), {
        success: t('enfant.santeModifiee'),
        done,
      }),
  };
}
