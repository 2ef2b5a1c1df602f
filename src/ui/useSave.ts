import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';

import type { Wording } from '@/data/errors';

import { useGoBack } from './useGoBack';
import { type Ending, type IdOf, useOneAction } from './useOneAction';

type Answer = { error: string | null; missed?: string };
type Options = {
  /** The form's, for whoever has left it before the answer came. */
  title?: string;
  /** Told when all went well: "Enregistré ✓" by default. */
  message?: string;
  /** How long the screen stays after that, in milliseconds. */
  leaveAfter?: number;
  wording?: Wording;
};

/**
 * The save of a form: one at a time, and after a success none until the screen has gone by itself.
 *
 *     const { state, problem, save } = useSave({ title });
 *     <Button loading={state === 'saving'} disabled={state === 'saved'} onPress={() => save(write)} />
 */
export function useSave({ title, message, leaveAfter = 1500, wording }: Options = {}) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const goBack = useGoBack();
  const [saved, setSaved] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run, unanswered } = useOneAction({ tell: setProblem, title, wording });

  const leave = useEffectEvent(() => {
    // The person may already be on the way out.
    if (navigation.isFocused()) goBack();
  });
  useEffect(() => {
    if (!saved) return;
    const timer = setTimeout(leave, leaveAfter);
    return () => clearTimeout(timer);
  }, [saved, leaveAfter]);

  const save = (
    write: (idOf: IdOf) => Promise<Answer>,
    { unchanged }: Pick<Ending<unknown>, 'unchanged'> = {},
  ) => {
    if (saved) return;
    run<unknown>('save', write, {
      unchanged,
      success: message ?? t('journal.enregistre'),
      done: () => setSaved(true),
    });
  };

  const state: 'ready' | 'saving' | 'saved' = saved ? 'saved' : running ? 'saving' : 'ready';
  return { state, problem, setProblem, save, unanswered };
}

export type Saving = ReturnType<typeof useSave>;
