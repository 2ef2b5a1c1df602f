import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { errorText } from '@/data/errors';
import type { Result } from '@/data/result';
import { showToast } from './Toast';

/** One write at a time. After a failure what was typed stays, with the reason. */
export function useSheetSave() {
  const { t } = useTranslation();
  const [saving, setSaving] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  // Two presses can come before the button is drawn anew.
  const taken = useRef(false);

  async function save<T>(
    write: () => Promise<Result<T>>,
    message: string,
    done: (data: T) => void,
  ) {
    if (taken.current) return;
    taken.current = true;
    setSaving(true);
    setProblem(null);
    const answer = await write().catch(() => null);
    taken.current = false;
    setSaving(false);
    if (!answer) return setProblem(t('journal.erreurSauvegarde'));
    if (answer.error !== null) return setProblem(errorText(answer.error));
    showToast(message);
    done(answer.data);
  }

  return { saving, problem, setProblem, save };
}
