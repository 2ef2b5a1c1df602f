/*
 * Shows the photos of one album page by page, in a grid and in a viewer over it, with adding,
 * renaming and deleting for those who are not parents. Grid and viewer share positions: the index
 * pressed in the grid opens the viewer, and the viewer's index leads back to the row to delete.
 * Both ask for the next page through the same loadMore. Adding and deleting end in load.reload,
 * which refreshes what is on screen.
 */
import { useLocalSearchParams } from 'expo-router';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { countPhotos, deletePhoto, fetchPhotos } from '@/data/albums';
import { resolveGalleryUrl, signGalleryUrls } from '@/data/gallery';
import { isParent } from '@/session/roles';
import { useAuth } from '@/session/useAuth';
import { T } from '@/theme/tokens';
import {
  ConfirmSheet,
  EmptyState,
  NextPage,
  PhotoViewer,
  ScreenHeader,
  useLoad,
  useOneAction,
  usePages,
  withRest,
} from '@/ui';

import { AddedPhotos } from './parts/AddedPhotos';
import { AlbumActions } from './parts/AlbumActions';
import { PhotoGrid } from './parts/PhotoGrid';
import { useAddPhotos } from './useAddPhotos';

/** Whole rows of the grid. */
const PAGE = 90;

/**
 * The signing has to finish before the rows are handed on, because resolveGalleryUrl is called
 * without waiting while rendering. A failed fetch signs an empty list and its error passes through
 * unchanged.
 */
async function fetchPage(...page: Parameters<typeof fetchPhotos>) {
  const photos = await fetchPhotos(...page);
  await signGalleryUrls(photos.data?.map(({ url }) => url) ?? []);
  return photos;
}

type Params = { id: string; title?: string };

/** An album's photos: parents look, the staff fill it. */
export function AlbumScreen() {
  const { t } = useTranslation();
  const { id, title: given = '' } = useLocalSearchParams<Params>();
  // Starts from the route, so the header has its text without a fetch; after a rename AlbumActions
  // hands the new title in here.
  const [title, setTitle] = useState(given);
  // Decides three things: the header actions, the button of the empty state and removal in the
  // viewer.
  const mayChange = useAuth(({ profile }) => !isParent(profile?.role_name ?? ''));
  // A position in rows, with null for a closed viewer. Position 0 is a real photo, so test against
  // null and not for truth.
  const [opened, setOpened] = useState<number | null>(null);
  // The id and not the position, since a reload while the question is open could shift the rows.
  const [removing, setRemoving] = useState<string | null>(null);

  const pages = usePages((limit, last) => fetchPage(id, limit, last), [id], PAGE);
  const { rows, loadMore } = pages;
  // Asked for separately, because rows holds just the pages loaded so far and the viewer is told
  // the full total.
  const count = useLoad(() => countPhotos(id), [id]);
  const load = withRest(pages.load, count);
  // Memoised on rows, so that opening the viewer or the question does not build new arrays.
  const photos = useMemo(
    () => rows?.map((row) => ({ id: row.id, address: resolveGalleryUrl(row.url) })),
    [rows],
  );
  // A photo without an address keeps its place in the list. If the second of three were dropped,
  // the viewer's index 1 would show the third photo while rows[1] is still the second, and removal
  // would hit the wrong one.
  const addresses = useMemo(() => photos?.map(({ address }) => address ?? '') ?? [], [photos]);
  const adding = useAddPhotos(id, title, load.reload);
  const { running, run } = useOneAction({ reload: load.reload });

  // Deletion waits for the confirm sheet; the viewer's button merely fills removing.
  const remove = (photoId: string) =>
    run('remove', () =>
      deletePhoto(photoId).finally(() => {
        // Runs on success and on failure alike, so the sheet does not stay open after a failed
        // delete.
        setRemoving(null);
        // Also after a failure: without an answer it may be gone, and the next one stand in its place.
        setOpened(null);
      }),
    );

  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={title}
        right={
          mayChange && (
            <AlbumActions
              id={id}
              title={title}
              onRenamed={setTitle}
              adding={adding.busy}
              onAdd={adding.pick}
            />
          )
        }
      />
      <AddedPhotos adding={adding} />
      <PhotoGrid
        load={load}
        photos={photos}
        onPress={setOpened}
        onEndReached={loadMore}
        ListFooterComponent={<NextPage {...pages} />}
        empty={
          <EmptyState
            icon="camera-outline"
            iconColor={T.purple}
            title={t('common.noData')}
            ctaLabel={mayChange ? t('journal.choisirGalerie') : undefined}
            onCta={adding.pick}
          />
        }
      />
      <PhotoViewer
        visible={opened !== null}
        photos={addresses}
        total={count.data}
        initialIndex={opened ?? 0}
        onClose={() => setOpened(null)}
        onEndReached={loadMore}
        onRemove={mayChange ? (index) => setRemoving(rows![index]!.id) : undefined}
      />
      {/* Mounted late, or a browser would lay it below the viewer. */}
      {removing !== null && (
        <ConfirmSheet
          visible
          onClose={() => setRemoving(null)}
          title={t('common.delete')}
          message={t('common.question', { question: t('common.delete') })}
          confirmLabel={t('common.delete')}
          loading={running !== null}
          onConfirm={() => remove(removing)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: T.bg },
});
