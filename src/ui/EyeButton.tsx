/*
 * Draws an eye that reports presses and leaves it to the caller to flip `shown`. The icon pictures
 * what a press will do, crossed out while the text is visible, whereas `aria-checked` gives the
 * present state.
 */
import { useTranslation } from 'react-i18next';
import { Pressable } from 'react-native';

import { T } from '@/theme/tokens';

import { Icon } from './Icon';

type Props = { shown: boolean; onPress: () => void };

/** At the end of a password field: shows or hides what was typed. */
export function EyeButton({ shown, onPress }: Props) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityLabel={t('auth.password')}
      aria-checked={shown}
      hitSlop={14}
      onPress={onPress}
      style={({ pressed }) => pressed && { opacity: 0.5 }}
    >
      <Icon name={shown ? 'eye-off-outline' : 'eye-outline'} size={20} color={T.placeholder} />
    </Pressable>
  );
}
