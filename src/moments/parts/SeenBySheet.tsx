/*
 * Shows in a bottom sheet who has watched a Moment. The sheet and its contents are separate
 * components so that the request depends on the sheet being open: `Viewers` is mounted only while
 * `visible` is true, and its hook starts the load. `LoadStates` then turns the result into a
 * spinner, a line for nobody, or the count with the names.
 */
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { F, T } from '@/theme/tokens';
import { BottomSheet, Icon, LoadStates, useLoad } from '@/ui';

import { fetchMomentViewers } from '@/data/moments';

type Props = { visible: boolean; onClose: () => void; momentId: string };

/** The parents who have watched a Moment. */
export function SeenBySheet({ visible, onClose, momentId }: Props) {
  const { t } = useTranslation();
  return (
    <BottomSheet visible={visible} onClose={onClose} title={t('moments.viewer.seenBy')}>
      {visible && <Viewers momentId={momentId} />}
    </BottomSheet>
  );
}

/**
 * Kept apart from the sheet because a hook cannot be called conditionally. Moving the load up into
 * `SeenBySheet` would run it for a sheet that is still closed.
 */
function Viewers({ momentId }: { momentId: string }) {
  const { t } = useTranslation();
  // The id is in the dependency list because the function reads it; another Moment needs its own
  // viewers. `count` decides whether the list is empty, not the length of `names`. Two viewers can
  // share a name, so the row keys add the index.
  const viewers = useLoad(() => fetchMomentViewers(momentId), [momentId]);
  return (
    <LoadStates
      load={viewers}
      skeleton={<ActivityIndicator color={T.blue} style={styles.spinner} />}
      isEmpty={({ count }) => count === 0}
      empty={<Text style={styles.nobody}>{t('moments.viewer.seenByNobody')}</Text>}
    >
      {({ count, names }) => (
        <>
          <Text style={styles.count}>{t('moments.viewer.seenByCount', { count })}</Text>
          {names.map((name, index) => (
            <View key={`${name} ${index}`} style={styles.row}>
              <Icon name="checkmark-circle" size={20} color={T.green} />
              <Text style={styles.name}>{name}</Text>
            </View>
          ))}
        </>
      )}
    </LoadStates>
  );
}

const styles = StyleSheet.create({
  spinner: { padding: 30 },
  nobody: { paddingVertical: 24, fontSize: 15, textAlign: 'center', color: T.secondary },
  count: { ...F.sectionTitle, paddingHorizontal: 0, paddingTop: 0 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44 },
  name: { flex: 1, fontSize: 16, color: T.label },
});
