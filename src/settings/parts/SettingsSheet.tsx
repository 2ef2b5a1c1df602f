/*
 * Lets the user edit one group of settings and store it with a single save action. Saving runs the
 * caller's check, then hands its write to the held group, and `done` closes the sheet with a
 * toast. A group that is not known yet shows a reader instead of its fields, and the save button
 * stays disabled until a read has succeeded.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

import { failed, ok, type Result } from '@/data/result';
import { FormSheet, LoadStates, showToast, SkeletonSec, useLoad, useOneAction } from '@/ui';

export type SheetProps<Held> = { visible: boolean; onClose: () => void; held: Held };

type Write<Form> = (form: Form) => Promise<Result<Partial<Form> | null>>;
type Group<Form> = {
  known: boolean;
  problem: string | null;
  tell: (problem: string | null) => void;
  load: () => Promise<Result<unknown>>;
  store: (write: Write<Form>) => Promise<Result<unknown>>;
};

type Props<Form> = SheetProps<Group<Form>> & {
  title: string;
  disabled?: boolean;
  /** Why these values can't be stored. */
  check?: () => string | null;
  store: Write<Form>;
  /** What is odd about values that are stored all the same. */
  warning?: string | null;
  children: ReactNode;
};

/** Changes one group of the school's settings. What could not be read is read again first. */
export function SettingsSheet<Form>({
  visible,
  onClose,
  held,
  title,
  disabled = false,
  check,
  store,
  warning,
  children,
}: Props<Form>) {
  const { t } = useTranslation();
  const { running, run } = useOneAction({ tell: held.tell });

  // A text from `check` ends the action before any request. Whatever error `store` answers becomes
  // one general message, so its cause is not shown.
  const act = async () => {
    const wrong = check?.();
    if (wrong) return failed(wrong);
    const { error } = await held.store(store);
    return error === null ? ok(null) : failed(t('journal.erreurSauvegarde'));
  };
  const done = () => {
    onClose();
    // The values are stored by now, so a warning only replaces the usual toast.
    if (warning) showToast(warning, 'error');
    else showToast(t('profil.profilMisAJour'));
  };

  return (
    <FormSheet
      visible={visible}
      title={title}
      onClose={onClose}
      running={running !== null}
      problem={held.problem}
      action={{
        label: t('common.save'),
        disabled: disabled || !held.known,
        onPress: () => run('save', act, { done }),
      }}
    >
      {held.known ? children : <Reading load={held.load} />}
    </FormSheet>
  );
}

function Reading({ load }: { load: () => Promise<Result<unknown>> }) {
  // No child is needed on success: `load` makes the group known, and the sheet then swaps this
  // reader for the fields.
  const reading = useLoad(() => load(), [load]);
  return (
    <LoadStates load={reading} skeleton={<SkeletonSec cells={3} />}>
      {() => null}
    </LoadStates>
  );
}
