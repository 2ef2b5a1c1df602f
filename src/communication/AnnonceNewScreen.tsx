/*
 * Puts the announcement form on a screen, empty for a new announcement or filled from a stored
 * one. The route's `editId` decides: without it the form starts at once from `NEW_DRAFT`, with it
 * `Edit` first loads the announcement and turns it into a draft.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchAnnouncementById } from '@/data/announcements';
import { R, T } from '@/theme/tokens';
import { EmptyState, LoadStates, ScreenHeader, SkeletonBox, useLoad } from '@/ui';

import { draftOf, NEW_DRAFT } from './draft';
import { AnnouncementForm } from './parts/AnnouncementForm';

/** Writes an announcement, or changes the one that `editId` names. */
export function AnnonceNewScreen() {
  const { t } = useTranslation();
  const { editId } = useLocalSearchParams<{ editId?: string }>();
  // Set when the form for a new announcement reports itself incomplete. It changes only the title
  // to that of an edit; as `editId` is still missing, the same form stays mounted with what was
  // typed.
  const [incomplete, setIncomplete] = useState(false);
  // The key on `Edit` mounts it anew for another id, so the form does not keep the draft of the
  // announcement before.
  return (
    <View style={styles.screen}>
      <ScreenHeader title={t(editId || incomplete ? 'enfant.modifier' : 'annonces.nouvelle')} />
      {editId ? (
        <Edit key={editId} id={editId} />
      ) : (
        <AnnouncementForm start={NEW_DRAFT} onIncomplete={() => setIncomplete(true)} />
      )}
    </View>
  );
}

/**
 * The form is mounted only with the loaded announcement in hand, so its `start` is complete from
 * the first render.
 */
function Edit({ id }: { id: string }) {
  const { t } = useTranslation();
  const announcement = useLoad(() => fetchAnnouncementById(id), [id]);
  return (
    <LoadStates
      load={announcement}
      skeleton={<Bones />}
      empty={<EmptyState icon="newspaper-outline" title={t('annonces.err_NOT_FOUND')} />}
    >
      {(loaded) => <AnnouncementForm start={draftOf(loaded)} />}
    </LoadStates>
  );
}

/**
 * Four boxes in the place of the form's fields; the list is fixed, so the index will do as a key.
 */
const Bones = () => (
  <View style={styles.bones}>
    {[36, 50, 140, 60].map((height, index) => (
      <SkeletonBox key={index} height={height} borderRadius={R.cell} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  bones: { gap: 28, padding: 16, paddingTop: 40 },
});
