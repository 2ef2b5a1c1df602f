/*
 * Shows the profile of the child selected in the shared parent store or, while none is selected, a
 * page that loads the family's children and offers to register one. The load itself yields a bare
 * success; what turns the page into a profile is selectedId changing in the store.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { ok } from '@/data/result';
import { getSchoolId, useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import { EmptyState, LoadScroll, SkeletonHeader, SkeletonSec, useLoad, useOpen } from '@/ui';

import { EnfantProfile } from './EnfantProfile';
import { ensureLoaded, useParentKids } from './parentKids';

/** The selected child of a parent. */
export function EnfantsTab() {
  const { t } = useTranslation();
  const { top } = useSafeAreaInsets();
  const open = useOpen();
  const family = useAuth(({ profile }) => profile?.family_id ?? null);
  const selectedId = useParentKids((state) => state.selectedId);
  // Without a family the request is skipped and the load still succeeds, so a parent with no
  // family sees the empty state and its button, not an error. This hook has to stay above the
  // early return below, because React needs the same hooks to run in each render.
  const load = useLoad(async () => {
    const school = getSchoolId();
    if (family) await ensureLoaded(school, family);
    return ok(true);
  }, [family]);

  // A new one for each child, so that nothing of the other is left on the screen.
  if (selectedId) return <EnfantProfile key={selectedId} studentId={selectedId} inTab />;
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <LoadScroll
        load={load}
        skeleton={
          <>
            <SkeletonHeader />
            <SkeletonSec cells={4} />
          </>
        }
      >
        {() => (
          <EmptyState
            icon="people-outline"
            iconColor={T.indigo}
            title={t('parentMenu.aucunEnfant')}
            ctaLabel={t('home.inscrireEnfant')}
            onCta={() => open({ pathname: '/inscription', params: { mode: 'parent' } })}
          />
        )}
      </LoadScroll>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
});
