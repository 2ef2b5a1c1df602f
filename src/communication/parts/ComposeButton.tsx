/*
 * Wraps IconButton with the icon and translated label for a new message; what a press does is left
 * to the caller.
 */
import { useTranslation } from 'react-i18next';

import { T } from '@/theme/tokens';
import { IconButton } from '@/ui';

type Props = { color?: string; onPress: () => void };

export function ComposeButton({ color = T.blue, onPress }: Props) {
  const { t } = useTranslation();
  return (
    <IconButton
      icon="create-outline"
      label={t('messagerie.newTitle')}
      size={25}
      color={color}
      onPress={onPress}
    />
  );
}
