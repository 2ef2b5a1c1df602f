/*
 * Shows the photos from one child's posts in a grid, with a viewer that opens at the pressed one.
 * The posts are fetched once per student and flattened to a list of addresses, which both parts
 * use in the same order, so a grid index is valid in the viewer as it is.
 */
import { useLocalSearchParams } from 'expo-router';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { inLine } from '@/i18n/leftToRight';
import { T } from '@/theme/tokens';
import { EmptyState, PhotoViewer, ScreenHeader, useLoad } from '@/ui';

import { PhotoGrid } from './parts/PhotoGrid';
import { addressesOf, fetchPhotoPosts } from './photoPosts';

/**
 * studentId picks the posts, while studentName is used for the header alone and may be absent.
 */
type Params = { studentId: string; studentName?: string };

/** The latest photos of a child's journal. */
export function AlbumTimelineScreen() {
  const { t } = useTranslation();
  const { studentId, studentName = '' } = useLocalSearchParams<Params>();
  const [opened, setOpened] = useState<number | null>(null);
  const posts = useLoad(() => fetchPhotoPosts(studentId), [studentId]);
  // Stays undefined until posts arrive. The grid's ids join position and address, so an address
  // that occurs twice still gives two keys, such as "0 a" and "1 a".
  const photos = useMemo(() => posts.data && addressesOf(posts.data), [posts.data]);

  return (
    <View style={styles.screen}>
      <ScreenHeader title={inLine(t('enfant.timeline'), studentName)} />
      <PhotoGrid
        load={posts}
        photos={photos?.map((address, index) => ({ id: `${index} ${address}`, address }))}
        onPress={setOpened}
        empty={
          <EmptyState icon="camera-outline" iconColor={T.purple} title={t('enfant.aucunePhoto')} />
        }
      />
      <PhotoViewer
        visible={opened !== null}
        photos={photos ?? []}
        initialIndex={opened ?? 0}
        onClose={() => setOpened(null)}
      />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: T.bg } });
