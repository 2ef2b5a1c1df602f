import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import type { ParentAccount } from '@/data/families';
import { type AccountCredentials, resetPassword, resetUserPassword } from '@/data/users';
import { T } from '@/theme/tokens';
import { BottomSheet, Button, Problem, useOneAction } from '@/ui';

type Props = {
  /** With an account. */
  family: ParentAccount | null;
  onClose: () => void;
  onReset: (credentials: AccountCredentials) => void;
};

/** Helps parents who cannot sign in any more: by a mail, or with a password to pass on. */
export function PasswordSheet({ family, onClose, onReset }: Props) {
  const { t } = useTranslation();
  const [problem, setProblem] = useState<string | null>(null);
  const { running, run } = useOneAction({ tell: setProblem });
  const close = () => {
    setProblem(null);
    onClose();
  };
  const { parent_user_id: userId, user_email: email } = family ?? {};
  return (
    <BottomSheet
      visible={family !== null}
      onClose={() => running === null && close()}
      title={t('profil.reinitialiserMdp')}
    >
      <View style={styles.buttons}>
        <Button
          icon="mail-outline"
          label={t('profil.envoyerEmail')}
          loading={running === 'mail'}
          disabled={!email || running !== null}
          onPress={() =>
            email &&
            run('mail', () => resetPassword(email), {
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
          loading={running === 'temporary'}
          disabled={!userId || running !== null}
          onPress={() =>
            userId && run('temporary', () => resetUserPassword(userId), { done: onReset })
          }
        />
      </View>
      <Problem text={problem} />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ buttons: { gap: 10 } });
