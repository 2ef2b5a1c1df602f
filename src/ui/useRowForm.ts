import { useState } from 'react';

import type { Result } from '@/data/result';
import { saveTyped, type Together } from '@/data/saveTyped';

/**
 * The fields of a form that edits a row, of which only what was typed here is stored.
 *
 *     const { form, change, store } = useRowForm(formOf(year));
 *     const stored = mapped(fetchRow('school_years', year.id), formOf);
 *     store(stored, (latest) => updateSchoolYear(year.id, latest))
 */
export function useRowForm<Form extends object>(
  first: Form | (() => Form),
  together?: Together<Form>,
) {
  const [opened, setOpened] = useState(first);
  const [row, setRow] = useState<object | null>(null);
  const [form, setForm] = useState(opened);
  return {
    form,
    change: (part: Partial<Form>) => setForm((now) => ({ ...now, ...part })),
    /** Begins anew with the fields of `row`, which is the page's own object; null for a new one. */
    fill(fields: Form, row: object | null) {
      setOpened(fields);
      setRow(row);
      setForm(fields);
    },
    store: <T>(
      stored: Promise<Result<Form>>,
      write: (latest: Form, stored: Form) => Promise<Result<T>>,
    ) => saveTyped({ opened, typed: form, row, together, stored, write }),
  };
}
