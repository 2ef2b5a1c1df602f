import { Image } from 'expo-image';
import type { Href } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchAlbumsByStudent } from '@/data/albums';
import type { Answered } from '@/data/result';
import { getSchoolId } from '@/session/useAuth';
import { R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  Icon,
  type Load,
  LoadStates,
  Sec,
  SkeletonBox,
  SkeletonMosaic,
  useLoad,
} from '@/ui';

import type { ChildDetail } from '../childFacts';

type Props = {
  child: ChildDetail;
  /** Whatever the photos are loaded with, and their addresses. */
  load: Load<unknown>;
  photos: readonly string[];
  onOpen: (href: Href) => void;
};

/** The way to all photos of a child, and the albums it is in. */
export function PhotosTab({ child, load, photos, onOpen }: Props) {
  const { t } = useTranslation();
  const { id, class_id, first_name, last_name } = child;
  const albums = useLoad(
    async () => fetchAlbumsByStudent(getSchoolId(), id, class_id ?? undefined),
    [id, class_id],
  );
  return (
    <View style={styles.tab}>
      <LoadStates load={load} skeleton={<SkeletonMosaic />}>
        {() => (
          <TimelineCard
            photos={photos}
            onPress={() =>
              onOpen({
                pathname: '/album-timeline',
                params: { studentId: id, studentName: `${first_name} ${last_name}` },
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
                <AlbumCard
                  key={album.id}
                  album={album}
                  onPress={() =>
                    onOpen({ pathname: '/album', params: { id: album.id, title: album.title } })
                  }
                />
              ))}
            </View>
          </Sec>
        )}
      </LoadStates>
    </View>
  );
}

type TimelineProps = { photos: readonly string[]; onPress: () => void };

function TimelineCard({ photos, onPress }: TimelineProps) {
  const { t } = useTranslation();
  const [first, ...others] = photos;
  return (
    <AnimatedPress
      accessibilityRole="button"
      disabled={!first}
      onPress={onPress}
      style={[styles.card, styles.timeline]}
    >
      {first ? (
        <View style={styles.mosaic}>
          <Image source={first} contentFit="cover" style={styles.large} />
          <View style={styles.column}>
            <Tile photo={others[0]} />
            <Tile photo={others[1]} />
          </View>
        </View>
      ) : (
        <View style={styles.none}>
          <Icon name="camera-outline" size={36} color={T.g3} />
        </View>
      )}
      <View style={styles.caption}>
        <View style={styles.texts}>
          <Text style={styles.title}>{t('enfant.timeline')}</Text>
          <Text style={styles.count}>{`${photos.length} ${t('home.photos').toLowerCase()}`}</Text>
        </View>
        {first && <Icon name="chevron-forward" size={18} color={T.g3} />}
      </View>
    </AnimatedPress>
  );
}

const Tile = ({ photo }: { photo: string | undefined }) =>
  photo ? (
    <Image source={photo} contentFit="cover" style={styles.tile} />
  ) : (
    <View style={[styles.tile, styles.empty]}>
      <Icon name="image-outline" size={24} color={T.g3} />
    </View>
  );

type AlbumProps = {
  album: Answered<typeof fetchAlbumsByStudent>[number];
  onPress: () => void;
};

function AlbumCard({ album, onPress }: AlbumProps) {
  const { t } = useTranslation();
  return (
    <AnimatedPress accessibilityRole="button" onPress={onPress} style={[styles.card, styles.album]}>
      {album.cover_photo_url ? (
        <Image source={album.cover_photo_url} contentFit="cover" style={styles.cover} />
      ) : (
        <View style={[styles.cover, styles.empty]}>
          <Icon name="images-outline" size={28} color={T.g3} />
        </View>
      )}
      <View style={styles.albumTexts}>
        <Text numberOfLines={1} style={styles.albumTitle}>
          {album.title}
        </Text>
        <Text style={styles.count}>
          {`${album.photos[0]?.count ?? 0} ${t('home.photos').toLowerCase()}`}
        </Text>
      </View>
    </AnimatedPress>
  );
}

const AlbumBones = () => (
  <View style={styles.grid}>
    {[0, 1].map((index) => (
      <SkeletonBox key={index} width="48%" height={160} borderRadius={R.card} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  tab: { gap: 20, paddingTop: 16 },
  card: { borderRadius: R.card, overflow: 'hidden', backgroundColor: T.card },
  timeline: { marginHorizontal: 16 },
  mosaic: { flexDirection: 'row', gap: 2, height: 220 },
  large: { flex: 2 },
  column: { flex: 1, gap: 2 },
  tile: { flex: 1 },
  empty: { alignItems: 'center', justifyContent: 'center', backgroundColor: T.g5 },
  none: { height: 120, alignItems: 'center', justifyContent: 'center' },
  caption: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  texts: { flex: 1, gap: 2 },
  title: { fontSize: 16, fontWeight: '700', color: T.label },
  count: { fontSize: 13, color: T.placeholder },
  grid: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    rowGap: 12,
    paddingHorizontal: 16,
  },
  album: { width: '48%' },
  cover: { height: 110 },
  albumTexts: { gap: 2, padding: 10 },
  albumTitle: { fontSize: 15, fontWeight: '600', color: T.label },
});
