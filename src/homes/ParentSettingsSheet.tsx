import { type Href } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { PasswordResetSheet } from '@/settings/PasswordResetSheet';
import { SignOutSheet } from '@/settings/SignOutSheet';
import { versionText } from '@/settings/versionText';
import { R, T } from '@/theme/tokens';
import { BottomSheet, Cell, useOpen } from '@/ui';

import { afterSheet } from './afterSheet';

type Props = { visible: boolean; onClose: () => void };

/** The parent's settings, which other roles have on their profile tab. */
export function ParentSettingsSheet({ visible, onClose }: Props) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const [asking, setAsking] = useState<'reset' | 'logout' | null>(null);
  const stop = () => setAsking(null);

  const choose = (act: () => void) => () => {
    onClose();
    afterSheet(act);
  };
  const open = (href: Href) => choose(() => openScreen(href));

  return (
    <>
      <BottomSheet visible={visible} onClose={onClose} title={t('profil.parametres')}>
        <View style={styles.group}>
          <Cell
            icon="settings-outline"
            iconColor={T.teal}
            iconBg={`${T.teal}15`}
            title={t('profil.parametres')}
            subtitle={[t('profil.monProfil'), t('profil.notifications')].join(
              t('journal.listSeparator'),
            )}
            onPress={open('/parametres')}
          />
          <Cell
            icon="shield-outline"
            iconColor={T.indigo}
            iconBg={`${T.indigo}15`}
            title={t('profil.confidentialite')}
            onPress={open('/confidentialite')}
          />
          <Cell
            last
            icon="heart-outline"
            iconColor={T.pink}
            iconBg={`${T.pink}15`}
            title={t('profil.aPropos')}
            subtitle={versionText(t)}
            onPress={open('/a-propos')}
          />
        </View>
        <View style={styles.group}>
          <Cell
            last
            icon="lock-closed-outline"
            iconColor={T.orange}
            iconBg={`${T.orange}15`}
            title={t('profil.reinitialiserMdp')}
            onPress={choose(() => setAsking('reset'))}
          />
        </View>
        <View style={styles.group}>
          <Cell
            last
            red
            chevron={false}
            icon="log-out-outline"
            iconColor={T.red}
            iconBg={`${T.red}15`}
            title={t('profil.deconnexion')}
            onPress={choose(() => setAsking('logout'))}
          />
        </View>
      </BottomSheet>
      <PasswordResetSheet
        visible={asking === 'reset'}
        onClose={stop}
        cancelLabel={t('common.no')}
      />
      <SignOutSheet visible={asking === 'logout'} onClose={stop} cancelLabel={t('common.no')} />
    </>
  );
}

const styles = StyleSheet.create({
  group: { marginBottom: 12, borderRadius: R.cell, backgroundColor: T.bg, overflow: 'hidden' },
});
