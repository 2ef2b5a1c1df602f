/*
 * Shows the photos picked so far and offers the camera and the library for more. The list itself
 * lives in `photos`, which the parent passes in: presses here only call `pick`, `remove` and
 * `makeCover`, and the changed list comes back as a prop. With nothing picked there are two large
 * tiles; from the first photo on, a large cover stands over a strip of small ones.
 */
import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';
import { Icon, type IconName } from './Icon';
import { PhotoPosition } from './PhotoPosition';
import { AddTile, Picked, PickedStrip } from './PickedStrip';
import type { PendingPhoto, Photos } from './usePhotos';

/** Takes or chooses the photos of a publication; the first one is its cover. */
export function PhotoPicker({ photos }: { photos: Photos }) {
  const { t } = useTranslation();
  const { list, max, read, reading, pick } = photos;
  // Undefined for an empty list, which decides below between the tiles, the waiting place and the
  // picture.
  const [cover] = list;
  // The photo being read is not in the list yet, hence the + 1: with one in the list, `current` 2
  // and `total` 3, this is 1 + (3 − 2 + 1) = 3. So the hint about the cover is there while the
  // second photo is still on its way.
  const expected = list.length + (read ? read.total - read.current + 1 : 0);

  // Not while the first photo is being read: the column with its spinners takes over then, and no
  // second pick can be started from these tiles. They come back when the last photo is taken out.
  if (!cover && !reading) {
    return (
      <View style={styles.sources}>
        <Source
          icon="camera"
          color={T.pink}
          label={t('journal.prendrePhoto')}
          onPress={() => pick('camera')}
        />
        <Source
          icon="images"
          color={T.blue}
          label={t('common.gallery')}
          onPress={() => pick('library')}
        />
      </View>
    );
  }
  // The key of a small photo joins its address and its place, as the same address twice would give
  // the same key twice. A photo that changes places is therefore mounted anew. The tiles for
  // adding go away while photos are read and once the list has reached `max`.
  return (
    <View style={styles.column}>
      <View>
        {cover ? (
          <Image
            accessibilityLabel=""
            source={cover.uri}
            contentFit="cover"
            transition={120}
            style={styles.cover}
          />
        ) : (
          // Its place already, so that nothing below moves away from a finger when it comes.
          <View style={[styles.cover, styles.waiting]}>
            <ActivityIndicator color={T.blue} />
          </View>
        )}
        {list.length > 1 && (
          <PhotoPosition>{t('journal.photosCompteur', { count: list.length, max })}</PhotoPosition>
        )}
      </View>
      <PickedStrip>
        {list.map((photo, index) => (
          <Thumb key={photo.uri + index} photo={photo} index={index} photos={photos} />
        ))}
        {reading && (
          <View style={[styles.square, styles.waiting]}>
            <ActivityIndicator color={T.blue} />
          </View>
        )}
        {list.length < max && !reading && (
          <>
            <AddTile
              style={styles.square}
              icon="images-outline"
              label={t('common.gallery')}
              onPress={() => pick('library')}
            />
            <AddTile
              style={styles.square}
              icon="camera-outline"
              label={t('journal.prendrePhoto')}
              onPress={() => pick('camera')}
            />
          </>
        )}
      </PickedStrip>
      {expected > 1 && <Text style={styles.hint}>{t('journal.couvertureHint')}</Text>}
    </View>
  );
}

type SourceProps = {
  icon: IconName;
  /**
   * Must be a hex colour of six digits: `12` is added to it as its opacity, 18 of 255 or about 7
   * %.
   */
  color: string;
  label: string;
  onPress: () => void;
};

const Source = ({ icon, color, label, onPress }: SourceProps) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={[styles.source, { backgroundColor: `${color}12` }]}
  >
    <Icon name={icon} size={34} color={color} />
    <Text style={[styles.sourceLabel, { color: ink(color) }]}>{label}</Text>
  </AnimatedPress>
);

type ThumbProps = { photo: PendingPhoto; index: number; photos: Photos };

function Thumb({ photo, index, photos }: ThumbProps) {
  const { t } = useTranslation();
  // Being the cover is a matter of place alone; no photo carries a mark for it.
  const isCover = index === 0;
  // `Picked` lays the remove button beside the `Pressable`, not inside it, so taking a photo out
  // does not also make it the cover. The badge counts from 1: the photo at index 1 shows "2".
  return (
    <Picked removeLabel={t('journal.retirerPhoto')} onRemove={() => photos.remove(index)}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t(isCover ? 'journal.couverture' : 'journal.faireCouverture')}
        onPress={() => photos.makeCover(index)}
      >
        <Image
          accessibilityLabel=""
          source={photo.uri}
          contentFit="cover"
          style={[styles.square, isCover && styles.framed]}
        />
        <Text style={[styles.place, isCover && styles.coverBadge]}>
          {isCover ? t('journal.couverture') : index + 1}
        </Text>
      </Pressable>
    </Picked>
  );
}

/**
 * `waiting` comes after `cover` or `square` where they are combined, so its background wins over
 * theirs. `start` keeps the badge in the leading corner in both reading directions.
 */
const styles = StyleSheet.create({
  sources: { flexDirection: 'row', gap: 12 },
  source: {
    flex: 1,
    minHeight: 120,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    padding: 12,
    borderRadius: R.card,
  },
  sourceLabel: { fontSize: 15, fontWeight: '600', textAlign: 'center' },
  column: { gap: 10 },
  cover: { width: '100%', aspectRatio: 4 / 3, borderRadius: R.card, backgroundColor: T.g5 },
  square: { width: 76, height: 76, borderRadius: R.cell, backgroundColor: T.g5 },
  framed: { borderWidth: 2.5, borderColor: T.blue },
  waiting: { alignItems: 'center', justifyContent: 'center', backgroundColor: T.card },
  place: {
    position: 'absolute',
    start: 5,
    bottom: 5,
    minWidth: 18,
    paddingHorizontal: 5,
    paddingVertical: 1,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 11,
    fontWeight: '700',
    textAlign: 'center',
    color: T.card,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  coverBadge: { backgroundColor: T.blue, fontSize: 10 },
  hint: { fontSize: 13, color: ink(T.placeholder) },
});
