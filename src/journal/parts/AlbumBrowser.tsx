import { format } from 'date-fns';
import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import { fetchAlbums } from '@/data/albums';
import { fetchAccessibleClasses } from '@/data/classes';
import { failed, ok } from '@/data/result';
import { getDateLocale } from '@/i18n';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { R, T } from '@/theme/tokens';
import {
  AnimatedPress,
  EmptyState,
  Icon,
  LoadList,
  Pills,
  SearchField,
  SkeletonBox,
  useLoad,
} from '@/ui';

async function fetchShelf() {
  const classes = await fetchAccessibleClasses(getSchoolId(), getUserId());
  if (classes.error !== null) return failed(classes.error);
  const albums = await fetchAlbums(
    getSchoolId(),
    undefined,
    classes.data.map(({ id }) => id),
  );
  return albums.error === null
    ? ok({ classes: classes.data, albums: albums.data })
    : failed(albums.error);
}

type Shelf = NonNullable<Awaited<ReturnType<typeof fetchShelf>>['data']>;
type Album = Shelf['albums'][number];

const ALL = 'all';
const WHOLE_SCHOOL = 'school';

function matches({ title, created_at, class: group }: Album, query: string) {
  const day = format(new Date(created_at), 'd MMMM yyyy', { locale: getDateLocale() });
  return [title, group?.name, group?.level?.name, day].some((text) =>
    text?.toLowerCase().includes(query),
  );
}

/** The school's photo albums and those of the user's classes. */
export function AlbumBrowser({ onOpen }: { onOpen: (album: Album) => void }) {
  const { t } = useTranslation();
  const shelf = useLoad(fetchShelf, []);
  const [search, setSearch] = useState('');
  const [shown, setShown] = useState(ALL);

  const query = search.trim().toLowerCase();
  const albums = shelf.data?.albums.filter(
    (album) =>
      (shown === ALL || (album.class_id ?? WHOLE_SCHOOL) === shown) && matches(album, query),
  );
  const filters = [
    { id: ALL, label: t('common.all') },
    { id: WHOLE_SCHOOL, label: t('album.touteEcole') },
    ...(shelf.data?.classes ?? []).map(({ id, name, level }) => ({
      id,
      label: level?.name ? `${level.name} · ${name}` : name,
    })),
  ];

  return (
    <LoadList
      load={shelf}
      data={albums}
      keyExtractor={({ id }) => id}
      numColumns={2}
      columnWrapperStyle={styles.row}
      contentContainerStyle={styles.list}
      ListHeaderComponent={
        <View style={styles.head}>
          <SearchField
            placeholder={t('common.search')}
            value={search}
            onChangeText={setSearch}
            boxStyle={styles.search}
          />
          <Pills items={filters} selected={shown} onChange={setShown} scrollable />
        </View>
      }
      skeleton={
        <View style={styles.row}>
          <SkeletonBox height={170} borderRadius={R.card} style={styles.card} />
          <SkeletonBox height={170} borderRadius={R.card} style={styles.card} />
        </View>
      }
      empty={<EmptyState icon="images-outline" title={t('common.noData')} />}
      renderItem={({ item }) => <AlbumCard album={item} onPress={() => onOpen(item)} />}
    />
  );
}

const AlbumCard = ({ album, onPress }: { album: Album; onPress: () => void }) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={album.title}
    onPress={onPress}
    style={styles.card}
  >
    <View style={styles.cover}>
      {album.cover_photo_url ? (
        <Image
          source={album.cover_photo_url}
          contentFit="cover"
          recyclingKey={album.id}
          style={StyleSheet.absoluteFill}
        />
      ) : (
        <Icon name="image-outline" size={32} color={T.g3} />
      )}
      <View style={styles.count}>
        <Icon name="images" size={11} color={T.card} />
        <Text style={styles.countText}>{album.photos[0]?.count ?? 0}</Text>
      </View>
    </View>
    <View style={styles.texts}>
      <Text numberOfLines={1} style={styles.title}>
        {album.title}
      </Text>
      <Text style={styles.date}>{format(new Date(album.created_at), 'dd/MM/yyyy')}</Text>
    </View>
  </AnimatedPress>
);

const styles = StyleSheet.create({
  list: { gap: 12, paddingVertical: 12 },
  head: { gap: 12 },
  search: { marginHorizontal: 16 },
  row: { flexDirection: 'row', gap: 12, paddingHorizontal: 16 },
  // A single album in the last row keeps to its half.
  card: {
    flex: 1,
    maxWidth: '48.5%',
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  cover: {
    height: 120,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.g5,
  },
  count: {
    position: 'absolute',
    end: 8,
    bottom: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 7,
    paddingVertical: 3,
    borderRadius: 10,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  countText: { fontSize: 11, fontWeight: '600', color: T.card },
  texts: { gap: 2, padding: 10 },
  title: { fontSize: 15, fontWeight: '600', color: T.label },
  date: { fontSize: 12, color: T.placeholder },
});
