/*
 * Shows an offline icon, a message and a retry button in a centred column. It does not load
 * anything: `onRetry` belongs to the caller, who also has to take this view away once the new
 * attempt starts or succeeds.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { T } from '@/theme/tokens';

import { Button } from './Button';
import { Icon } from './Icon';

/**
 * Without a `message` the general error text is shown; an empty string counts as given.
 */
type Props = { onRetry: () => void; message?: string };

/** What a screen shows when its load failed. */
export function ErrorRetry({ onRetry, message }: Props) {
  const { t } = useTranslation();
  return (
    <View style={styles.column}>
      <View style={styles.tile}>
        <Icon name="cloud-offline-outline" size={36} color={T.red} />
      </View>
      <Text accessibilityRole="alert" style={styles.message}>
        {message ?? t('common.error')}
      </Text>
      <Button
        icon="refresh-outline"
        label={t('common.retry')}
        onPress={onRetry}
        style={styles.retry}
      />
    </View>
  );
}

/**
 * The tile's `08` is an opacity of 8 in 255, a faint tint of the icon's red.
 */
const styles = StyleSheet.create({
  column: { alignItems: 'center', gap: 8, paddingHorizontal: 32, paddingVertical: 50 },
  tile: {
    width: 72,
    height: 72,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 4,
    backgroundColor: `${T.red}08`,
  },
  message: { fontSize: 16, fontWeight: '600', color: T.label, textAlign: 'center' },
  retry: { marginTop: 8 },
});
