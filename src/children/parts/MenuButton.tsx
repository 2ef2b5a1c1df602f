/*
 * Draws a menu icon button without state of its own: a press goes straight to the caller's
 * onPress.
 */
import { useTranslation } from 'react-i18next';

import { T } from '@/theme/tokens';
import { IconButton } from '@/ui';

/** Opens the child's settings. */
export function MenuButton({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <IconButton icon="menu-outline" label={t('enfant.infos')} color={T.label} onPress={onPress} />
  );
}
