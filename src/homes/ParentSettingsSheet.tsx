/*
 * Lists settings in a bottom sheet and leads on from there to a screen or to one of two further
 * sheets. Each cell goes through the same helper, which closes the list and leaves the rest to
 * afterSheet. The two further sheets stand beside the list and not inside it, so they can be open
 * while it is closed.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { PasswordResetSheet } from '@/settings/PasswordResetSheet';
import { SettingsCells } from '@/settings/SettingsCells';
import { SignOutSheet } from '@/settings/SignOutSheet';
import { R, T } from '@/theme/tokens';
import { BottomSheet, Cell, useOpen } from '@/ui';

import { afterSheet } from './afterSheet';

type Props = { visible: boolean; onClose: () => void };

/** The parent's settings, which other roles have on their profile tab. */
export function ParentSettingsSheet({ visible, onClose }: Props) {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // One value for both sheets, so they can never be open together; null means neither.
  const [asking, setAsking] = useState<'reset' | 'logout' | null>(null);
  const stop = () => setAsking(null);

  // The parent is told to close first, and only then is the action handed over. Setting the state
  // directly would ask for a second sheet while this one is still open.
  const choose = (act: () => void) => {
    onClose();
    afterSheet(act);
  };

  return (
    <>
      <BottomSheet visible={visible} onClose={onClose} title={t('profil.parametres')}>
        <View style={styles.group}>
          <SettingsCells onOpen={(href) => choose(() => openScreen(href))} />
        </View>
        <View style={styles.group}>
          <Cell
            last
            icon="lock-closed-outline"
            iconColor={T.orange}
            title={t('profil.reinitialiserMdp')}
            onPress={() => choose(() => setAsking('reset'))}
          />
        </View>
        <View style={styles.group}>
          <Cell
            last
            red
            chevron={false}
            icon="log-out-outline"
            iconColor={T.red}
            title={t('profil.deconnexion')}
            onPress={() => choose(() => setAsking('logout'))}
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
