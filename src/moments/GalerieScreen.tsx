/*
 * Shows a school's gallery under three tabs: albums, recent photos and children. The data is held
 * here and not in the tabs, which are mounted one at a time, so switching back does not fetch
 * again. Albums come in pages of their own, while the other two tabs share a single load. Opening
 * an album or a child, or adding an album, goes to another screen with what it needs in the route.
 */
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';

import { fetchAlbums } from '@/data/albums';
import { fetchAccessibleClasses } from '@/data/classes';
import { recordPhotoPaths, resolveGalleryUrl, signGalleryUrls } from '@/data/gallery';
import { fetchRecentPhotos } from '@/data/journal';
import type { Answered } from '@/data/result';
import { fetchStudents } from '@/data/students';
import { isParent } from '@/session/roles';
import { getSchoolId, getUserId, useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  EmptyState,
  Icon,
  type IconName,
  nameOf,
  NextPage,
  ScreenHeader,
  useLoad,
  useOpen,
  usePages,
} from '@/ui';

import type { Album } from './AlbumCard';
import { AlbumList } from './AlbumList';
import { ChildrenPhotos } from './parts/ChildrenPhotos';
import { PhotoGrid } from './parts/PhotoGrid';
import { RoundButton } from './parts/RoundButton';

/**
 * The order is the order on screen. The literal ids form the type of the tab state, so a new entry
 * also needs its own branch in the render below; satisfies checks the icon names without widening
 * those literals.
 */
const TABS = [
  { id: 'albums', label: 'profil.albumsPhotos', icon: 'albums-outline', color: T.blue },
  { id: 'timeline', label: 'enfant.timeline', icon: 'time-outline', color: T.purple },
  { id: 'enfants', label: 'home.enfants', icon: 'people-outline', color: T.indigo },
] as const satisfies readonly { id: string; label: string; icon: IconName; color: string }[];

/**
 * Counts photos, not posts, because the cut comes after the posts are flattened: 25 posts of 3
 * photos make 75 tiles, and the last one kept is the third photo of the 20th post.
 */
const MOST_TILES = 60;

/**
 * Fetches and signs as one step, so the posts are not shown before their photos can be resolved.
 */
async function fetchPosts() {
  const posts = await fetchRecentPhotos(getSchoolId());
  // A post can hold several photos, so the paths are flattened into one request. After a failed
  // fetch the list is empty, and the error goes back in posts.
  await signGalleryUrls(posts.data?.flatMap(recordPhotoPaths) ?? []);
  return posts;
}

/**
 * Turns posts into grid tiles, labelled with the child's first name. The place within the post
 * makes the ids differ: post p7 with two photos gives "p7 0" and "p7 1".
 */
const tilesOf = (posts: Answered<typeof fetchRecentPhotos>) =>
  posts
    .flatMap((post) =>
      recordPhotoPaths(post).map((path, place) => ({
        id: `${post.id} ${place}`,
        address: resolveGalleryUrl(path),
        label: post.student.first_name,
      })),
    )
    .slice(0, MOST_TILES);

/** The school's albums and latest photos, and the way to each child's. */
export function GalerieScreen() {
  const { t } = useTranslation();
  const openScreen = useOpen();
  // Parents get neither the round button nor the one in the empty state.
  const mayAdd = useAuth(({ profile }) => !isParent(profile?.role_name ?? ''));
  const [tab, setTab] = useState<(typeof TABS)[number]['id']>('albums');
  // usePages supplies limit and last for the page it wants, and the two undefined arguments leave
  // those parameters unset.
  const albums = usePages(
    async (limit, last) => fetchAlbums(getSchoolId(), undefined, undefined, { limit, last }),
    [],
  );
  // Starts on opening, even while the albums tab is shown. The timeline uses just posts, but takes
  // its loading state from the whole load, so it also depends on the classes and the children.
  const photos = useLoad(
    () => ({
      classes: fetchAccessibleClasses(getSchoolId(), getUserId()),
      children: fetchStudents(getSchoolId()),
      posts: fetchPosts(),
    }),
    [],
  );
  // Memoised so that a change of tab does not flatten the posts and resolve the addresses again.
  const tiles = useMemo(() => photos.data && tilesOf(photos.data.posts), [photos.data]);
  // Kept stable for the memoised cards: a new function per render would draw all of them again.
  // The title travels along because the album screen takes its header from the route.
  const openAlbum = useCallback(
    ({ id, title }: Album) => openScreen({ pathname: '/album', params: { id, title } }),
    [openScreen],
  );
  // Used by the header button and by the empty state, so both open the same form.
  const addAlbum = () => openScreen('/album-new');

  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={t('profil.galerie')}
        right={
          mayAdd && (
            <RoundButton
              icon="add"
              color={T.blue}
              label={t('album.creerAlbum')}
              onPress={addAlbum}
            />
          )
        }
      />
      <View accessibilityRole="tablist">
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.tabs}
        >
          {TABS.map(({ id, label, icon, color }) => (
            <Pressable
              key={id}
              accessibilityRole="tab"
              aria-selected={id === tab}
              onPress={() => setTab(id)}
              style={[styles.tab, id === tab && { backgroundColor: color }]}
            >
              <Icon name={icon} size={16} color={id === tab ? T.card : color} />
              <Text style={[styles.label, id === tab && styles.chosen]}>{t(label)}</Text>
            </Pressable>
          ))}
        </ScrollView>
      </View>
      {tab === 'albums' && (
        <AlbumList
          dated
          load={albums.load}
          albums={albums.rows}
          onEndReached={albums.loadMore}
          ListFooterComponent={<NextPage {...albums} />}
          onPress={openAlbum}
          empty={
            <EmptyState
              icon="images-outline"
              iconColor={T.blue}
              title={t('common.noData')}
              ctaLabel={mayAdd ? t('album.creerAlbum') : undefined}
              onCta={addAlbum}
            />
          }
        />
      )}
      {tab === 'timeline' && (
        <PhotoGrid
          load={photos}
          photos={tiles}
          empty={
            <EmptyState icon="camera-outline" iconColor={T.purple} title={t('common.noData')} />
          }
        />
      )}
      {tab === 'enfants' && (
        <ChildrenPhotos
          load={photos}
          onOpen={(child) =>
            openScreen({
              pathname: '/album-timeline',
              params: { studentId: child.id, studentName: nameOf(child) },
            })
          }
        />
      )}
    </View>
  );
}

/**
 * The chosen tab swaps its colours: the tab's own colour becomes the background, and icon and text
 * take the card colour.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
  tabs: { gap: 8, paddingHorizontal: 16, paddingTop: 16, paddingBottom: 12 },
  tab: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 40,
    paddingHorizontal: 14,
    borderRadius: 20,
    backgroundColor: T.card,
  },
  label: { fontSize: 14, fontWeight: '600', color: T.label },
  chosen: { color: T.card },
});
