/*
 * Draws an album as a pressable tile: the cover picture, or an icon in its place, then the title
 * and one line of detail. The album row comes in as a prop and goes back out whole through
 * onPress, so the tile keeps no state and opens nothing itself. With dated set, the detail line is
 * the creation day and the photo count moves to a badge on the cover; without it, the count is the
 * detail line.
 */
import { format } from 'date-fns';
import { Image } from 'expo-image';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';

import type { fetchAlbumsByStudent } from '@/data/albums';
import { galleryPicture } from '@/data/gallery';
import type { Answered } from '@/data/result';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon } from '@/ui';

/**
 * Derived from what the query answers, so a column dropped there becomes a type error here.
 */
export type Album = Answered<typeof fetchAlbumsByStudent>[number];

type Props<Shown extends Album> = {
  album: Shown;
  /** For the staff: when it was made. */
  dated?: boolean;
  /**
   * Receives the very object passed as album, including further columns of the caller's own row
   * type.
   */
  onPress: (album: Shown) => void;
};

/** One of two albums in a row. */
function Card<Shown extends Album>({ album, dated = false, onPress }: Props<Shown>) {
  const { t } = useTranslation();
  const { title, cover_photo_url, created_at } = album;
  // The count sits in the first entry of photos; with no entry it falls back to 0.
  const count = album.photos[0]?.count ?? 0;
  return (
    <AnimatedPress
      accessibilityRole="button"
      accessibilityLabel={`${title}, ${t('album.nPhotos', { count })}`}
      onPress={() => onPress(album)}
      style={styles.card}
    >
      <View style={styles.cover}>
        {cover_photo_url ? (
          <Image
            accessibilityLabel=""
            source={galleryPicture(cover_photo_url)}
            contentFit="cover"
            recyclingKey={album.id}
            transition={150}
            style={StyleSheet.absoluteFill}
          />
        ) : (
          <Icon name="images-outline" size={30} color={T.g3} />
        )}
        {dated && (
          <View style={styles.badge}>
            <Icon name="images" size={11} color={T.card} />
            <Text style={styles.count}>{count}</Text>
          </View>
        )}
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Text style={styles.detail}>
          {dated ? format(new Date(created_at), 'dd/MM/yyyy') : t('album.nPhotos', { count })}
        </Text>
      </View>
    </AnimatedPress>
  );
}

/**
 * The cast restores the type parameter that memo drops, which AlbumList needs to name its row
 * type. The memo spares a render just while album, dated and onPress keep their identity, so
 * callers should pass a stable onPress.
 */
export const AlbumCard = memo(Card) as typeof Card;

const styles = StyleSheet.create({
  card: {
    width: '48.5%',
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  cover: {
    aspectRatio: 4 / 3,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.g5,
  },
  badge: {
    position: 'absolute',
    end: 8,
    top: 8,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 7,
    paddingVertical: 3,
    borderRadius: 10,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  count: { fontSize: 11, fontWeight: '600', color: T.card },
  texts: { gap: 2, padding: 10 },
  title: { fontSize: 15, fontWeight: '600', color: T.label },
  detail: { fontSize: 12, color: ink(T.placeholder) },
});
