/*
 * Shows a header, an icon and a name in the middle of the page, with the loading text less its
 * dots as a hint and room for children below.
 */
import { useLocalSearchParams } from 'expo-router';
import { type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Icon, ScreenHeader } from '@/ui';

type Props = { title?: string; children?: ReactNode };

/** Stands in for a screen that is not there yet. */
export function PlaceholderScreen({ title, children }: Props) {
  const { t } = useTranslation();
  const params = useLocalSearchParams<{ title?: string }>();
  // The prop goes before the route's parameter. Only null and undefined fall through, so a title
  // of '' stays empty even if the route brings one.
  const name = title ?? params.title ?? '';
  return (
    <View style={styles.screen}>
      <ScreenHeader title={name} />
      <View style={styles.content}>
        <Icon name="construct-outline" size={48} color={T.g} />
        <Text style={styles.name}>{name}</Text>
        <Text style={styles.hint}>{t('common.loading').replace('...', '')}</Text>
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  content: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 24 },
  name: { fontSize: 17, fontWeight: '600', color: T.label, textAlign: 'center' },
  hint: { fontSize: 14, color: ink(T.placeholder) },
});
