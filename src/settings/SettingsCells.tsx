/*
 * Renders three cells and leaves navigation to the parent: a press on one of them hands its route
 * to onOpen. The first subtitle joins two translated names with a translated separator, so the
 * punctuation follows the language too. The last subtitle comes from versionText, which is given
 * the same t.
 */
import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';

import { T } from '@/theme/tokens';
import { Cell } from '@/ui';

import { versionText } from './versionText';

/** The ways to one's own settings, to privacy and to what the app is. */
export function SettingsCells({ onOpen }: { onOpen: (href: Href) => void }) {
  const { t } = useTranslation();
  return (
    <>
      <Cell
        icon="settings-outline"
        iconColor={T.teal}
        title={t('profil.parametres')}
        subtitle={[t('profil.monProfil'), t('profil.notifications')].join(
          t('journal.listSeparator'),
        )}
        onPress={() => onOpen('/parametres')}
      />
      <Cell
        icon="shield-outline"
        iconColor={T.indigo}
        title={t('profil.confidentialite')}
        onPress={() => onOpen('/confidentialite')}
      />
      <Cell
        last
        icon="heart-outline"
        iconColor={T.pink}
        title={t('profil.aPropos')}
        subtitle={versionText(t)}
        onPress={() => onOpen('/a-propos')}
      />
    </>
  );
}
