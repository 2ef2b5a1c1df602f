/*
 * Stacks two sections that load apart from each other: a card that leads to the child's timeline,
 * and a grid of albums. Each sits in its own LoadStates, so one can show its skeleton while the
 * other is already filled. Nothing is fetched here, and presses leave as hrefs through onOpen.
 */
import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { type Album, AlbumCard } from '@/moments/AlbumCard';
import { TimelineCard } from '@/moments/TimelineCard';
import { R } from '@/theme/tokens';
import { type Load, LoadStates, nameOf, Sec, SkeletonBox, SkeletonMosaic } from '@/ui';

import type { ChildDetail } from '../childFacts';

type Props = {
  child: ChildDetail;
  /** Whatever the photos are loaded with, and their addresses. */
  load: Load<unknown>;
  /**
   * Comes beside load because the data in load is typed unknown and is not read here: load decides
   * when the card appears, this list fills it.
   */
  photos: readonly string[];
  /**
   * An empty fragment is given as the empty state, so that without albums neither title nor
   * message takes up room.
   */
  albums: Load<readonly Album[]>;
  onOpen: (href: Href) => void;
};

/** The way to all photos of a child, and the albums it is in. */
export function PhotosTab({ child, load, photos, albums, onOpen }: Props) {
  const { t } = useTranslation();
  const openAlbum = ({ id, title }: Album) => onOpen({ pathname: '/album', params: { id, title } });
  return (
    <View style={styles.tab}>
      <LoadStates load={load} skeleton={<SkeletonMosaic />}>
        {() => (
          <TimelineCard
            photos={photos}
            onPress={() =>
              onOpen({
                pathname: '/album-timeline',
                params: { studentId: child.id, studentName: nameOf(child) },
              })
            }
          />
        )}
      </LoadStates>
      <LoadStates load={albums} skeleton={<AlbumBones />} empty={<></>}>
        {(list) => (
          <Sec flat title={t('profil.albumsPhotos')}>
            <View style={styles.grid}>
              {list.map((album) => (
                <AlbumCard key={album.id} album={album} onPress={openAlbum} />
              ))}
            </View>
          </Sec>
        )}
      </LoadStates>
    </View>
  );
}

/**
 * Uses the same grid as the albums: two boxes of 48% fill 96% of a row, and space-between leaves
 * the other 4% as the gap.
 */
const AlbumBones = () => (
  <View style={styles.grid}>
    {[0, 1].map((index) => (
      <SkeletonBox key={index} width="48%" height={160} borderRadius={R.card} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  tab: { gap: 20, paddingTop: 16 },
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    rowGap: 12,
    paddingHorizontal: 16,
  },
});
