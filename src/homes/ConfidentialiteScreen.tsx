/*
 * Draws the privacy text as a title, an introduction that names the school, and one card for each
 * pair of text keys. Nothing is loaded here: the wording comes from the translations and the name
 * from the school's brand.
 */
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { R, T } from '@/theme/tokens';
import { ScreenHeader, useSchoolBrand } from '@/ui';

/**
 * Title key first, then text key. The title key also serves as the React key, so it must not occur
 * twice; `as const` keeps the keys literal for `t`.
 */
const SECTIONS = [
  ['confidentialite.donneesTitle', 'confidentialite.donnees'],
  ['confidentialite.stockageTitle', 'confidentialite.stockage'],
  ['confidentialite.droitsTitle', 'confidentialite.droits'],
] as const;

export function ConfidentialiteScreen() {
  const { t } = useTranslation();
  // Without a brand or a name in it, the app's own name fills the sentence. An empty name would
  // stay empty, since `??` replaces only null and undefined.
  const schoolName = useSchoolBrand()?.name ?? 'Norvela';
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t('profil.confidentialite')} />
      <ScrollView contentContainerStyle={styles.content}>
        <Text accessibilityRole="header" style={styles.title}>
          {t('confidentialite.title')}
        </Text>
        <Text style={styles.text}>{t('confidentialite.intro', { schoolName })}</Text>
        {SECTIONS.map(([title, text]) => (
          <View key={title} style={styles.section}>
            <Text accessibilityRole="header" style={styles.subtitle}>
              {t(title)}
            </Text>
            <Text style={styles.text}>{t(text)}</Text>
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { gap: 16, padding: 20, paddingBottom: 32 },
  title: { fontSize: 22, fontWeight: '700', color: T.label },
  section: { gap: 8, padding: 16, borderRadius: R.card, backgroundColor: T.card },
  subtitle: { fontSize: 16, fontWeight: '600', color: T.label },
  text: { fontSize: 15, lineHeight: 22, color: T.secondary },
});
