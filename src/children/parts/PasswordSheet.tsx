/*
 * Offers two ways back into an account: a mail to its address, or a renewed password. The sheet is
 * open as long as family is not null, so the caller opens and closes it by setting that. Each way
 * runs in its own useOneAction, which lets each button show its own loading.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import type { ParentAccount } from '@/data/families';
import { resetPassword } from '@/data/users';
import { renewPassword } from '@/session/newPasswords';
import { T } from '@/theme/tokens';
import { BottomSheet, Button, Problem, useOneAction } from '@/ui';

import { parentsOf } from '../parentAccounts';

type Props = {
  /** With an account. */
  family: ParentAccount | null;
  onClose: () => void;
};

/** Helps parents who cannot sign in any more: by a mail, or with a password to pass on. */
export function PasswordSheet({ family, onClose }: Props) {
  const { t } = useTranslation();
  const [problem, setProblem] = useState<string | null>(null);
  const mail = useOneAction({ tell: setProblem });
  const password = useOneAction();
  // Joins the two actions: while either runs, both buttons are disabled and the sheet ignores
  // requests to close.
  const busy = mail.running !== null || password.running !== null;
  const close = () => {
    setProblem(null);
    onClose();
  };
  const { parent_user_id: userId, user_email: email } = family ?? {};
  return (
    <BottomSheet
      visible={family !== null}
      onClose={() => !busy && close()}
      title={t('profil.reinitialiserMdp')}
    >
      <View style={styles.buttons}>
        <Button
          icon="mail-outline"
          label={t('profil.envoyerEmail')}
          loading={mail.running !== null}
          disabled={!email || busy}
          onPress={() =>
            email &&
            mail.run('mail', () => resetPassword(email), {
              success: t('profil.emailEnvoye'),
              done: close,
            })
          }
        />
        <Button
          icon="key-outline"
          label={t('profil.genererMdp')}
          color={`${T.orange}15`}
          textColor={T.orange}
          loading={password.running !== null}
          disabled={!userId || busy}
          onPress={() => {
            if (!family || !userId) return;
            // The account's own address comes first, then the one noted for the family, then an
            // empty text, so email is a string in every case.
            const holder = { name: parentsOf(family), email: email ?? family.email ?? '' };
            // Closes whether the renewal succeeds or fails, whereas the mail closes through done.
            // It calls close directly, because the sheet's own onClose does nothing while busy.
            password.run('renew', () => renewPassword(userId, holder).finally(close));
          }}
        />
      </View>
      <Problem text={problem} />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ buttons: { gap: 10 } });
