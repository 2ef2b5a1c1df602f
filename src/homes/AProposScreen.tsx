/*
 * Draws a static page under a header: logo, name, version and description. It loads nothing and
 * keeps no state; apart from the language, only the version varies, and the translation places it
 * in its sentence.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { appVersion } from '@/device/appInfo';
import { ink, T } from '@/theme/tokens';
import { Logo, ScreenHeader } from '@/ui';

export function AProposScreen() {
  const { t } = useTranslation();
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('profil.aPropos')} />
      <ScrollView contentContainerStyle={styles.content}>
        <Logo size={80} />
        <Text style={styles.name}>Norvela</Text>
        <Text style={styles.version}>{t('profil.version', { version: appVersion })}</Text>
        <Text style={styles.description}>{t('apropos.description')}</Text>
      </ScrollView>
    </View>
  );
}

/**
 * `flexGrow: 1` makes short content fill the scroll view, so that it can be centred, and still
 * lets longer content outgrow the view and scroll.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 32 },
  name: { marginTop: 16, fontSize: 28, fontWeight: '800', letterSpacing: -0.5, color: T.label },
  version: { marginTop: 4, fontSize: 14, color: ink(T.placeholder) },
  description: {
    maxWidth: 360,
    marginTop: 24,
    fontSize: 15,
    lineHeight: 22,
    textAlign: 'center',
    color: T.secondary,
  },
});
