/*
 * Asks for an e-mail address and opens an account with it for a family that has none. The sheet is
 * visible while family is set, and the new credentials go to onOpened together with that family.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';

import type { ParentAccount } from '@/data/families';
import { FormSheet, useOneAction } from '@/ui';

import { type Credentials, openAccount } from '../openAccount';

import { EmailField } from './EmailField';

type Props = {
  /** Without an account. */
  family: ParentAccount | null;
  onClose: () => void;
  reload: () => Promise<void>;
  onOpened: (credentials: Credentials, family: ParentAccount) => void;
};

/** Lets the parents of a family that is known already sign in. */
export function CreateAccountSheet({ family, onClose, reload, onOpened }: Props) {
  const { t } = useTranslation();
  const [email, setEmail] = useState('');
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ reload, tell: setProblem });

  // Undefined at first and after a close, so opening the same family again starts from its stored
  // address.
  const [shown, setShown] = useState<string>();
  // Resetting during the render keeps the former family's address from being painted. Ids are
  // compared rather than objects, so a reload of the same family leaves the typed text alone.
  if (shown !== family?.family_id) {
    setShown(family?.family_id);
    setEmail(family?.email ?? '');
    setProblem(null);
  }

  return (
    <FormSheet
      visible={family !== null}
      title={t('parents.createAccount')}
      onClose={onClose}
      running={running !== null}
      problem={problem}
      action={{
        icon: 'person-add',
        label: t('parents.createAccount'),
        disabled: !email.includes('@'),
        // The typed email comes last in the spread and so replaces the family's own.
        onPress: () =>
          family &&
          run(
            'open',
            (idOf) => openAccount(idOf(family.family_id), family.family_id, { ...family, email }),
            { done: (credentials) => onOpened(credentials, family) },
          ),
      }}
    >
      <EmailField label={t('profil.email')} value={email} onChange={setEmail} />
    </FormSheet>
  );
}
