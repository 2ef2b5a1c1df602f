import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet } from 'react-native';

import { T } from '@/theme/tokens';
import { Icon } from '@/ui';

/** Opens the child's settings. */
export function MenuButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('enfant.infos')}
      hitSlop={12}
      onPress={onPress}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <Icon name="menu-outline" size={24} color={T.label} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pressed: { opacity: 0.5 },
});
