/*
 * Draws a pressable card with a mosaic of up to three photos, one large and two small beside it,
 * over a caption with the number of all photos handed in. `TimelineCard` splits the list and
 * leaves the small places to `Tile`, which fills a missing one with an icon. Without a first photo
 * the card shows a camera instead and can't be pressed.
 */
import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';

import { galleryPicture } from '@/data/gallery';
import { R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, RowTexts } from '@/ui';

type Props = { photos: readonly string[]; onPress: () => void };

/** A child's latest photos, and the way to all of them. */
export function TimelineCard({ photos, onPress }: Props) {
  const { t } = useTranslation();
  // With two photos, `first` is the large one, `others[0]` the upper tile, and `others[1]` is
  // undefined, so the lower tile shows its icon. With an empty list `first` is undefined, which
  // also disables the press and hides the chevron.
  const [first, ...others] = photos;
  return (
    <AnimatedPress
      accessibilityRole="button"
      disabled={!first}
      onPress={onPress}
      style={styles.card}
    >
      {first ? (
        <View style={styles.mosaic}>
          <Image
            accessibilityLabel=""
            source={galleryPicture(first)}
            contentFit="cover"
            style={styles.large}
          />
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
        <RowTexts
          title={t('enfant.timeline')}
          detail={t('album.nPhotos', { count: photos.length })}
        />
        {first && <Icon name="chevron-forward" size={18} color={T.g3} />}
      </View>
    </AnimatedPress>
  );
}

/**
 * Both forms share `styles.tile`, so a missing photo takes the same space and the column keeps its
 * two halves.
 */
const Tile = ({ photo }: { photo: string | undefined }) =>
  photo ? (
    <Image
      accessibilityLabel=""
      source={galleryPicture(photo)}
      contentFit="cover"
      style={styles.tile}
    />
  ) : (
    <View style={[styles.tile, styles.empty]}>
      <Icon name="image-outline" size={24} color={T.g3} />
    </View>
  );

const styles = StyleSheet.create({
  card: {
    marginHorizontal: 16,
    borderRadius: R.card,
    overflow: 'hidden',
    backgroundColor: T.card,
  },
  mosaic: { flexDirection: 'row', gap: 2, height: 220 },
  large: { flex: 2 },
  column: { flex: 1, gap: 2 },
  tile: { flex: 1 },
  empty: { alignItems: 'center', justifyContent: 'center', backgroundColor: T.g5 },
  none: { height: 140, alignItems: 'center', justifyContent: 'center' },
  caption: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
});
