/*
 * Loads a child's photo posts and albums side by side under one `load`, then shows the photos as a
 * card above the album list. Albums need the child's class first, so `fetchChildAlbums` makes two
 * requests in a row. Everything is keyed by the `studentId` of the route, and presses lead on to
 * the album or to the timeline with the ids they need.
 */
import { useLocalSearchParams } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchAlbumsByStudent } from '@/data/albums';
import { fetchStudentDetail } from '@/data/students';
import { getSchoolId } from '@/session/useAuth';
import { F, T } from '@/theme/tokens';
import { EmptyState, ScreenHeader, SkeletonMosaic, useLoad, useOpen } from '@/ui';

import { AlbumList } from './AlbumList';
import { addressesOf, fetchPhotoPosts } from './photoPosts';
import { TimelineCard } from './TimelineCard';

async function fetchChildAlbums(studentId: string) {
  const child = await fetchStudentDetail(studentId);
  // A failed answer goes back as it came, so the screen meets the same kind of error whichever of
  // the two requests failed.
  if (child.error !== null) return child;
  return fetchAlbumsByStudent(getSchoolId(), studentId, child.data.class_id ?? undefined);
}

type Params = { studentId: string; studentName?: string };

/** One child's photos and the albums it may see. */
export function ParentGalerieScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  const { studentId, studentName } = useLocalSearchParams<Params>();
  const load = useLoad(
    () => ({ posts: fetchPhotoPosts(studentId), albums: fetchChildAlbums(studentId) }),
    [studentId],
  );
  const { posts, albums } = load.data ?? {};
  // Undefined until the load has data, then an array, perhaps empty. The header relies on that
  // difference: an empty array still draws the card, and the empty state asks for a length of
  // exactly 0. `posts` and `albums` come from the same data, which is why `albums!` holds once
  // `photos` is there.
  const photos = posts && addressesOf(posts);

  return (
    <View style={styles.screen}>
      <ScreenHeader title={studentName || t('profil.galerie')} />
      <AlbumList
        load={load}
        albums={albums}
        onPress={({ id, title }) => openScreen({ pathname: '/album', params: { id, title } })}
        ListHeaderComponent={
          photos && (
            <>
              <TimelineCard
                photos={photos}
                onPress={() =>
                  openScreen({ pathname: '/album-timeline', params: { studentId, studentName } })
                }
              />
              {albums!.length > 0 && (
                <Text accessibilityRole="header" style={F.sectionTitle}>
                  {t('profil.albumsPhotos')}
                </Text>
              )}
            </>
          )
        }
        skeleton={<SkeletonMosaic />}
        empty={
          photos?.length === 0 && <EmptyState icon="images-outline" title={t('common.noData')} />
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: T.bg } });
