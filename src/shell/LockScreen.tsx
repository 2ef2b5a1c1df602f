/*
 * Draws a cover over its parent with two ways on: one button calls onUnlock, the other runs leave
 * from useLeaving. It does no check of its own, so recognising the owner and taking the cover away
 * are up to the parent.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { ink, T } from '@/theme/tokens';
import { Button, Icon } from '@/ui';

import { useLeaving } from './useLeaving';

/** Covers the app until its owner has been recognised. */
export function LockScreen({ onUnlock }: { onUnlock: () => void }) {
  const { t } = useTranslation();
  const { leaving, leave } = useLeaving();
  // A cover hides the app from the eye only; the two modal props tell screen readers to pass over
  // what lies behind it.
  return (
    <View accessibilityViewIsModal aria-modal role="dialog" style={styles.cover}>
      <View style={styles.tile}>
        <Icon name="lock-closed" size={40} color={T.blue} />
      </View>
      <Text accessibilityRole="header" style={styles.title}>
        {t('profil.verrouTitre')}
      </Text>
      <Text style={styles.text}>{t('profil.verrouSousTitre')}</Text>
      <Button icon="finger-print" label={t('profil.verrouDeverrouiller')} onPress={onUnlock} />
      <Button
        label={t('profil.verrouSeDeconnecter')}
        color={T.bg}
        textColor={T.blue}
        loading={leaving}
        onPress={leave}
      />
    </View>
  );
}

/**
 * absoluteFill reaches the edges of the parent, and siblings drawn later would lie on top.
 */
const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    padding: 32,
    backgroundColor: T.bg,
  },
  tile: {
    width: 88,
    height: 88,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 12,
    backgroundColor: `${T.blue}12`,
  },
  title: { fontSize: 22, fontWeight: '700', color: T.label, textAlign: 'center' },
  text: {
    marginBottom: 16,
    fontSize: 15,
    lineHeight: 21,
    color: ink(T.placeholder),
    textAlign: 'center',
  },
});
