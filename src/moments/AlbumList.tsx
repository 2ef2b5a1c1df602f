/*
 * Lays albums out in two columns by giving LoadList the card, the keys and a skeleton of the same
 * shape. Rows, load state and paging belong to the caller and pass straight through.
 */
import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { R } from '@/theme/tokens';
import { LoadList, SkeletonBox } from '@/ui';

import { type Album, AlbumCard } from './AlbumCard';

/**
 * Built from the props of the card and the list, so a change to either type reaches the callers of
 * AlbumList too.
 */
type Props<Shown extends Album> = Omit<ComponentProps<typeof AlbumCard<Shown>>, 'album'> &
  Pick<
    ComponentProps<typeof LoadList<Shown>>,
    'load' | 'empty' | 'onEndReached' | 'ListHeaderComponent' | 'ListFooterComponent'
  > & {
    albums: readonly Shown[] | undefined;
    /** Above the albums' own skeleton. */
    skeleton?: ReactNode;
  };

/** Albums, two in a row. */
export const AlbumList = <Shown extends Album>({
  albums,
  dated,
  onPress,
  skeleton,
  ...list
}: Props<Shown>) => (
  <LoadList
    {...list}
    data={albums}
    keyExtractor={({ id }) => id}
    numColumns={2}
    columnWrapperStyle={styles.row}
    contentContainerStyle={styles.list}
    onEndReachedThreshold={2}
    skeleton={
      <View style={styles.list}>
        {skeleton}
        {[0, 1, 2].map((row) => (
          <View key={row} style={styles.row}>
            <SkeletonBox width="48.5%" height={180} borderRadius={R.card} />
            <SkeletonBox width="48.5%" height={180} borderRadius={R.card} />
          </View>
        ))}
      </View>
    }
    renderItem={({ item }) => <AlbumCard album={item} dated={dated} onPress={onPress} />}
  />
);

/**
 * Two cards of 48.5% leave 3% between them: on a 360 wide screen the padding leaves 328, so the
 * cards take about 159 each and the gap is about 10.
 */
const styles = StyleSheet.create({
  list: { gap: 12, paddingVertical: 12 },
  row: { justifyContent: 'space-between', flexDirection: 'row', paddingHorizontal: 16 },
});
