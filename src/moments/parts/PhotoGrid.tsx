/*
 * Lays out square photos in a list of three columns, with a skeleton of the same measure. The side
 * is worked out from the window and handed to each tile, and the list is keyed by the width so
 * that it starts afresh when that changes. Loading, the empty state, paging, header and footer
 * pass straight through to `LoadList`. Tiles are memoised, so a new page need not draw the earlier
 * ones again.
 */
import { Image } from 'expo-image';
import { type ComponentProps, memo, useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import { galleryPicture } from '@/data/gallery';
import { useSideInset } from '@/theme/insets';
import { T } from '@/theme/tokens';
import { LoadList, SkeletonBox } from '@/ui';

/**
 * `id` is the list key and also the recycling key of the picture, so it must be unique and stay
 * with its photo.
 */
type PhotoTile = {
  id: string;
  address: string | null;
  /** Who is on it. */
  label?: string;
};

const COLUMNS = 3;
/**
 * Stands between columns and between rows, and is also part of the sum for the side.
 */
const GAP = 2;

/**
 * Only these props of `LoadList` are open to callers; layout and rendering stay fixed here.
 */
type Props = Pick<
  ComponentProps<typeof LoadList<PhotoTile>>,
  'load' | 'empty' | 'onEndReached' | 'ListHeaderComponent' | 'ListFooterComponent'
> & {
  photos: readonly PhotoTile[] | undefined;
  /**
   * Receives the position in `photos`, not the id. Without it the tiles are disabled and announced
   * as images.
   */
  onPress?: (index: number) => void;
};

/** Square photos, three in a row. */
export function PhotoGrid({ photos, onPress, ...list }: Props) {
  const width = useWindowDimensions().width - 2 * useSideInset();
  // Three squares have two gaps between them: a width of 390 gives (390 - 4) / 3, about 128.67.
  // The sum assumes the full width inside the insets, so padding added at the sides would make the
  // row too wide.
  const side = (width - GAP * (COLUMNS - 1)) / COLUMNS;
  return (
    <LoadList
      {...list}
      // A turned phone lays the rows out anew.
      key={width}
      data={photos}
      keyExtractor={({ id }) => id}
      numColumns={COLUMNS}
      columnWrapperStyle={styles.row}
      contentContainerStyle={styles.grid}
      onEndReachedThreshold={2}
      windowSize={3}
      skeleton={
        <View style={[styles.row, styles.bones]}>
          {Array.from({ length: 9 }, (_, index) => (
            <SkeletonBox key={index} width={side} height={side} borderRadius={0} />
          ))}
        </View>
      }
      renderItem={({ item, index }) => (
        <Tile photo={item} side={side} index={index} onPress={onPress} />
      )}
    />
  );
}

type TileProps = { photo: PhotoTile; side: number; index: number } & Pick<Props, 'onPress'>;

/**
 * The memo compares each prop by identity. An `onPress` created anew on each render of the caller
 * would draw all mounted tiles again, so it should be kept stable.
 */
const Tile = memo(function Tile({ photo, side, index, onPress }: TileProps) {
  const { t } = useTranslation();
  // Binds the position inside the tile, so that the list can give the same `onPress` to each one.
  const press = useCallback(() => onPress?.(index), [onPress, index]);
  return (
    <Pressable
      accessibilityRole={onPress ? 'button' : 'image'}
      accessibilityLabel={photo.label ?? `${t('journal.photo')} ${index + 1}`}
      disabled={!onPress}
      onPress={press}
      style={({ pressed }) => [
        styles.tile,
        { width: side, height: side },
        pressed && styles.pressed,
      ]}
    >
      <Image
        accessibilityLabel=""
        source={galleryPicture(photo.address)}
        contentFit="cover"
        recyclingKey={photo.id}
        transition={150}
        style={styles.picture}
      />
      {photo.label && (
        <Text numberOfLines={1} style={styles.label}>
          {photo.label}
        </Text>
      )}
    </Pressable>
  );
});

/**
 * The nine skeleton boxes lie in one wrapping row, which `bones` breaks into three lines. `row`
 * also styles the real rows, so both have the same gaps.
 */
const styles = StyleSheet.create({
  grid: { gap: GAP, paddingTop: 0 },
  row: { flexDirection: 'row', gap: GAP },
  bones: { flexWrap: 'wrap' },
  tile: { backgroundColor: T.g5 },
  picture: { flex: 1 },
  pressed: { opacity: 0.7 },
  label: {
    position: 'absolute',
    start: 5,
    bottom: 5,
    maxWidth: '88%',
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 11,
    fontWeight: '600',
    color: T.card,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
});
