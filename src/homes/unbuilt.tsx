import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';

import { signOut } from '@/session/useAuth';
import { Button } from '@/ui';

import { PlaceholderScreen } from './PlaceholderScreen';

/** The route of a screen that is still to be written. */
export const unbuilt = (title: ParseKeys) =>
  function UnbuiltScreen() {
    const { t } = useTranslation();
    return <PlaceholderScreen title={t(title as 'tabs.home')} />;
  };

/** Until the profile and the parents' menu stand, every tab offers the way out. */
export const unbuiltTab = (title: ParseKeys) =>
  function UnbuiltTab() {
    const { t } = useTranslation();
    return (
      <PlaceholderScreen title={t(title as 'tabs.home')}>
        <Button icon="log-out-outline" label={t('auth.logout')} onPress={signOut} />
      </PlaceholderScreen>
    );
  };
