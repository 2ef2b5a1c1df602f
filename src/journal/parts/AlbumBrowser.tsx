/*
 * Lets the user browse photo albums by search text and by group. Groups and albums are loaded
 * together once; after that each keystroke or pill filters the loaded list during rendering,
 * without another request.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { fetchAlbums } from '@/data/albums';
import { fetchAccessibleClasses } from '@/data/classes';
import { failed, ok } from '@/data/result';
import { inWords } from '@/i18n/dates';
import { inLine } from '@/i18n/leftToRight';
import { AlbumList } from '@/moments/AlbumList';
import { getSchoolId, getUserId } from '@/session/useAuth';
import { EmptyState, groupNameOf, Pills, SearchField, useLoad } from '@/ui';

/**
 * The groups come first because their ids are needed to ask for the albums. The first error ends
 * the load, so the shelf is never half filled.
 */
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
/**
 * Shares one set of ids with the classes in the pills, so neither constant may equal a class id.
 */
const WHOLE_SCHOOL = 'school';

/**
 * Expects a query already in lower case, as only the album's own texts are lowered here. The day
 * is matched as it reads in words, and a missing group or level simply does not match.
 */
function matches({ title, created_at, class: group }: Album, query: string) {
  const day = inWords(created_at, 'd MMMM yyyy');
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
  // Stays undefined until the shelf is there, which is not the same as an empty list. An album
  // without a class_id falls under WHOLE_SCHOOL; an empty query matches every title.
  const albums = shelf.data?.albums.filter(
    (album) =>
      (shown === ALL || (album.class_id ?? WHOLE_SCHOOL) === shown) && matches(album, query),
  );
  // The first two pills are there at once; those of the groups join them after the load.
  const filters = [
    { id: ALL, label: t('common.all') },
    { id: WHOLE_SCHOOL, label: t('album.touteEcole') },
    ...(shelf.data?.classes ?? []).map((group) => ({
      id: group.id,
      label: inLine(group.level?.name, groupNameOf(group)),
    })),
  ];

  // The header is passed as an element. A component defined inline would be a new type at each
  // render, and the search field would be mounted again and lose its focus.
  return (
    <AlbumList
      dated
      load={shelf}
      albums={albums}
      onPress={onOpen}
      ListHeaderComponent={
        <View style={styles.head}>
          <SearchField
            placeholder={t('common.search')}
            value={search}
            onChangeText={setSearch}
            boxStyle={styles.search}
          />
          <Pills items={filters} selected={shown} onChange={setShown} scrollable filled />
        </View>
      }
      empty={<EmptyState icon="images-outline" title={t('common.noData')} />}
    />
  );
}

const styles = StyleSheet.create({
  head: { gap: 12 },
  search: { marginHorizontal: 16 },
});
