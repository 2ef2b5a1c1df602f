import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet } from 'react-native';

import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

type Props = { color?: string; onPress: () => void };

export function ComposeButton({ color = T.blue, onPress }: Props) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('messagerie.newTitle')}
      hitSlop={10}
      onPress={onPress}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <Icon name="create-outline" size={25} color={color} />
    </Pressable>
  );
}

const styles = StyleSheet.create({ pressed: { opacity: 0.5 } });
