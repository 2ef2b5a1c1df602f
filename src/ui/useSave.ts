import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';

import { errorText } from '@/data/errors';

import { showToast } from './Toast';
import { useGoBack } from './useGoBack';

type Answer = { error: string | null };
type Options = {
  /** Told when all went well: "Enregistré ✓" by default. */
  message?: string;
  /** How long the screen stays after that, in milliseconds. */
  leaveAfter?: number;
};

/**
 * The save of a form: one at a time, and after a success none until the screen has gone by itself.
 *
 *     const { state, problem, save } = useSave();
 *     <Button loading={state === 'saving'} disabled={state === 'saved'} onPress={() => save(write)} />
 */
export function useSave({ message, leaveAfter = 1500 }: Options = {}) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const goBack = useGoBack();
  const [state, setState] = useState<'ready' | 'saving' | 'saved'>('ready');
  const [problem, setProblem] = useState<string | null>(null);
  // Two presses can come before the button is drawn anew.
  const taken = useRef(false);

  const leave = useEffectEvent(() => {
    // The person may already be on the way out.
    if (navigation.isFocused()) goBack();
  });
  useEffect(() => {
    if (state !== 'saved') return;
    const timer = setTimeout(leave, leaveAfter);
    return () => clearTimeout(timer);
  }, [state, leaveAfter]);

  async function save(write: () => Promise<Answer>) {
    if (taken.current) return;
    taken.current = true;
    setState('saving');
    setProblem(null);
    const { error } = await write().catch((): Answer => ({ error: t('journal.erreurSauvegarde') }));
    if (error === null) {
      setState('saved');
      showToast(message ?? t('journal.enregistre'));
      return;
    }
    taken.current = false;
    setState('ready');
    setProblem(errorText(error));
  }

  return { state, problem, setProblem, save };
}

export type Saving = ReturnType<typeof useSave>;
