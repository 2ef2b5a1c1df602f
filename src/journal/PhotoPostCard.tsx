/*
 * Draws the photos of a journal entry as a card with a head, a caption and either one picture or a
 * carousel. The paths in the record are turned into addresses from the gallery cache without any
 * request, so they must have been signed before the card renders. Sizes are learnt when a picture
 * loads and kept in a map shared by all cards, which lets a card that is mounted again take its
 * right height at once. Presses report the position of the photo, and the caller decides what
 * opens.
 */
import { Image } from 'expo-image';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, type FlatListProps, Pressable, StyleSheet, Text, View } from 'react-native';

import { cachedGalleryUrl, galleryPicture, recordPhotoPaths } from '@/data/gallery';
import type { DailyRecord } from '@/data/journal';
import { PagesDirection } from '@/device/direction';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, IconButton, PhotoPosition } from '@/ui';

/**
 * Without onMenu there is no menu button, and without author the head falls back to a badge, the
 * kind of entry and the time.
 */
type Props = {
  /**
   * Only these four fields are read, so a caller can pass less than a full record.
   */
  rec: Pick<DailyRecord, 'photo_url' | 'photo_urls' | 'photo_caption' | 'time'>;
  /** Takes the position of the photo. */
  onPress: (index: number) => void;
  /**
   * When set, the head also keeps room at its end, since the button lies over the card.
   */
  onMenu?: () => void;
  /** Stands in the head in place of the kind of entry and its time. */
  author?: { avatar: ReactNode; title: string; subtitle: string };
};

/** The photos of one journal entry as a post. Their paths have been signed by whoever shows it. */
export function PhotoPostCard({ rec, onPress, onMenu, author }: Props) {
  const { t } = useTranslation();
  // A path with no cached address is dropped here. With three paths of which two are cached, the
  // title says 2 and the carousel has two pages; with none, the card shows the placeholder.
  const photos = recordPhotoPaths(rec).flatMap((path) => cachedGalleryUrl(path) ?? []);
  // Built once for both layouts below: it stands above the carousel, or inside the pressable when
  // there is a single photo. The time is cut to hours and minutes, "09:30:00" giving "09:30".
  const head = (
    <>
      <View style={[styles.head, onMenu && styles.besideMenu]}>
        {author ? (
          <>
            {author.avatar}
            <View style={styles.texts}>
              <Text numberOfLines={1} style={styles.title}>
                {author.title}
              </Text>
              {!!author.subtitle && (
                <Text ellipsizeMode="middle" numberOfLines={1} style={styles.subtitle}>
                  {author.subtitle}
                </Text>
              )}
            </View>
          </>
        ) : (
          <>
            <View style={styles.badge}>
              <Icon
                name={photos.length > 1 ? 'images-outline' : 'camera-outline'}
                size={16}
                color={T.pink}
              />
            </View>
            <Text numberOfLines={1} style={[styles.title, styles.texts]}>
              {photos.length > 1 ? `${t('journal.photo')} · ${photos.length}` : t('journal.photo')}
            </Text>
            <Text style={styles.subtitle}>{rec.time?.slice(0, 5)}</Text>
          </>
        )}
      </View>
      {!!rec.photo_caption && <Text style={styles.caption}>{rec.photo_caption}</Text>}
    </>
  );

  // With several photos each page takes its own press, so the head stays outside and is not
  // pressable. With one photo or none the whole card is a single button that reports position 0.
  // The menu button comes after both, as a sibling, so it is not nested in that button.
  return (
    <View style={styles.card}>
      {photos.length > 1 ? (
        <>
          {head}
          <Carousel photos={photos} onPress={onPress} />
        </>
      ) : (
        <AnimatedPress accessibilityRole="button" scaleDown={0.98} onPress={() => onPress(0)}>
          {head}
          {photos[0] ? <Photo address={photos[0]} /> : <NoPhoto />}
        </AnimatedPress>
      )}
      {onMenu && (
        <IconButton
          icon="ellipsis-horizontal"
          label={t('journal.optionsPublication')}
          size={20}
          color={T.placeholder}
          hitSlop={10}
          onPress={onMenu}
          style={styles.menu}
        />
      )}
    </View>
  );
}

/** Width by height of the photos seen so far, so that a card has its height from the start. */
const ratios = new Map<string, number>();

/**
 * Gives the known ratio of a picture and the onLoad handler that learns it. The map is no React
 * state, so writing to it renders nothing by itself; the state here exists only to render again,
 * and its value is never read.
 */
function useRatio(address: string) {
  const [, setSeen] = useState(0);
  const learn = ({ source: { width, height } }: { source: { width: number; height: number } }) => {
    // A picture of 1600 by 1200 gives 1.33. A side of zero would give 0, Infinity or NaN as aspect
    // ratio, so such a picture counts as square.
    const ratio = width > 0 && height > 0 ? width / height : 1;
    // Every load of the same picture ends up here, and an unchanged ratio needs no further render.
    if (ratios.get(address) === ratio) return;
    ratios.set(address, ratio);
    setSeen(ratio);
  };
  // Square until the picture has loaded once. After that the ratio stays in the map for as long as
  // the app's JavaScript runs, also when the card is unmounted.
  return [ratios.get(address) ?? 1, learn] as const;
}

/**
 * Takes the picture's own ratio without limits, unlike the carousel, so a single photo is shown in
 * its full shape once loaded.
 */
function Photo({ address }: { address: string }) {
  const [aspectRatio, learnRatio] = useRatio(address);
  return (
    <Image
      accessibilityLabel=""
      source={galleryPicture(address)}
      contentFit="cover"
      transition={120}
      onLoad={learnRatio}
      style={[styles.photo, { aspectRatio }]}
    />
  );
}

/**
 * Square, the same shape a photo has before its ratio is known.
 */
const NoPhoto = () => (
  <View style={[styles.photo, styles.noPhoto]}>
    <Icon name="image-outline" size={36} color={T.g3} />
  </View>
);

/**
 * Pages are as wide as the list, so two of them can never both be more than half visible. With 51
 * percent at most one item counts as seen. The object lives outside the component because FlatList
 * does not accept a viewability config that changes between renders.
 */
const IN_SIGHT = { itemVisiblePercentThreshold: 51 };

/**
 * All pages share one height, taken from the first photo; the others are cropped to it by
 * contentFit. A height of their own would make the card jump at each swipe.
 */
function Carousel({ photos, onPress }: { photos: string[]; onPress: Props['onPress'] }) {
  const { t } = useTranslation();
  // Zero until the first layout. The list waits for it, as page width, offsets and item layout are
  // computed from it: at 360 wide, page 2 starts at 720.
  const [width, setWidth] = useState(0);
  const [page, setPage] = useState(0);
  // The first photo exists, because the card uses the carousel only for more than one.
  const [ratio, learnRatio] = useRatio(photos[0]!);
  // Keeps the shape between 0.8 and 1.78. A tall photo of 0.56 is shown at 0.8 and a panorama of 3
  // at 1.78, so neither makes the card very high or very flat.
  const aspectRatio = Math.min(1.78, Math.max(0.8, ratio));
  // The list takes the first function only.
  const [onSeen] = useState((): FlatListProps<string>['onViewableItemsChanged'] => {
    // In the middle of a swipe no page may pass the threshold. The list is then empty, and the
    // counter and the dots stay on the page before. setPage is stable, so this first function
    // stays valid for good.
    return ({ viewableItems: [seen] }) => {
      if (seen) setPage(seen.index ?? 0);
    };
  });
  // The box has its aspect ratio before the list is mounted, so the card does not change height
  // when the list comes in.
  return (
    <>
      <View
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={{ aspectRatio }}
      >
        {width > 0 && (
          <PagesDirection>
            <FlatList
              horizontal
              pagingEnabled
              showsHorizontalScrollIndicator={false}
              data={photos}
              keyExtractor={(address) => address}
              getItemLayout={(_, index) => ({ length: width, offset: width * index, index })}
              viewabilityConfig={IN_SIGHT}
              onViewableItemsChanged={onSeen}
              renderItem={({ item, index }) => (
                <Pressable
                  accessibilityRole="button"
                  accessibilityLabel={`${t('journal.photo')} ${index + 1}`}
                  onPress={() => onPress(index)}
                >
                  <Image
                    accessibilityLabel=""
                    source={galleryPicture(item)}
                    contentFit="cover"
                    transition={120}
                    onLoad={index === 0 ? learnRatio : undefined}
                    style={[styles.photo, { width, aspectRatio }]}
                  />
                </Pressable>
              )}
            />
          </PagesDirection>
        )}
        <PhotoPosition>{`${page + 1} / ${photos.length}`}</PhotoPosition>
      </View>
      <PagesDirection>
        <View style={styles.dots}>
          {photos.map((address, index) => (
            <View key={address} style={[styles.dot, index === page && styles.currentDot]} />
          ))}
        </View>
      </PagesDirection>
    </>
  );
}

/**
 * The order in style arrays matters: in the carousel the measured width follows photo and replaces
 * its 100 percent. The menu is positioned absolutely and takes no room in the row, which is why
 * besideMenu pads the head.
 */
const styles = StyleSheet.create({
  card: { borderRadius: R.card, overflow: 'hidden', backgroundColor: T.card },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12 },
  besideMenu: { paddingEnd: 48 },
  texts: { flex: 1, gap: 1 },
  title: { fontSize: 15, fontWeight: '700', color: T.label },
  subtitle: { fontSize: 13, color: ink(T.placeholder), fontVariant: ['tabular-nums'] },
  badge: {
    width: 32,
    height: 32,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: `${T.pink}24`,
  },
  menu: { position: 'absolute', top: 18, end: 14 },
  caption: {
    paddingHorizontal: 12,
    paddingBottom: 12,
    fontSize: 15,
    lineHeight: 21,
    color: T.label,
  },
  photo: { width: '100%', backgroundColor: T.g5 },
  noPhoto: { aspectRatio: 1, alignItems: 'center', justifyContent: 'center' },
  dots: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 28,
  },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: T.g4 },
  currentDot: { width: 8, height: 8, borderRadius: 4, backgroundColor: T.blue },
});
