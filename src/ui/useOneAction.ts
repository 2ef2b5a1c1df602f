import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { errorText } from '@/data/errors';
import { showToast } from './Toast';

/** Null: what was told before no longer holds. */
type Tell = (problem: string | null) => void;

const inToast: Tell = (problem) => {
  if (problem !== null) showToast(problem, 'error');
};

/**
 * Runs one action at a time, tells how it ended, and shows what the backend has made of it. A toast
 * stays behind an open sheet: a sheet tells its problems itself.
 */
export function useOneAction(reload?: () => Promise<void>, tell: Tell = inToast) {
  const { t } = useTranslation();
  const [running, setRunning] = useState<string | null>(null);
  // Two presses can come before the buttons are drawn anew.
  const taken = useRef(false);

  async function run(name: string, act: () => Promise<{ error: string | null }>, success?: string) {
    if (taken.current) return;
    taken.current = true;
    setRunning(name);
    tell(null);
    const { error } = await act().catch(() => ({ error: t('common.error') }));
    if (error !== null) tell(errorText(error));
    else if (success) showToast(success);
    if (success) await reload?.();
    taken.current = false;
    setRunning(null);
  }
  return { running, run };
}
