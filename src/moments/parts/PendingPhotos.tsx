/*
 * Shows the photos picked for an album in rows of three, followed by a tile that adds more. The
 * list and its progress live in the `photos` object from the caller; this view only calls `pick`
 * and `remove` on it. A photo with a `path` carries a tick, and one without carries a remove
 * button. While `read` is set, a banner above the grid reports the progress.
 */
import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, useWindowDimensions, View } from 'react-native';

import { useSideInset } from '@/theme/insets';
import { ink, R, T } from '@/theme/tokens';
import { AnimatedPress, Icon, IconButton, type Photos } from '@/ui';

/**
 * Used in the width sum and in the grid style alike. If the two differed, three squares might no
 * longer fit in a row.
 */
const GAP = 8;

/** The photos of an album that is being made. */
export function PendingPhotos({ photos }: { photos: Photos }) {
  const { t } = useTranslation();
  // The side inset is taken off twice, once for each edge.
  const width = useWindowDimensions().width - 2 * useSideInset();
  // The grid needs a parent that leaves it the width less 32. With a width of 390, each side is
  // (390 - 32 - 16) / 3 = 114, and three squares with two gaps take 358 again. In a narrower
  // parent the third square would wrap.
  const side = (width - 32 - 2 * GAP) / 3;
  const square = { width: side, height: side };
  // `read` holds the values for the progress text and is handed to `t` whole, so its fields must
  // match the placeholders there. `reading` blocks the add tile. `remove` goes by the position in
  // `list`, so the photos must be drawn in that order, without sorting or filtering. The `uri` is
  // the key and has to be unique within the list.
  const { list, reading, read, pick, remove } = photos;
  return (
    <>
      {read && (
        <View accessibilityLiveRegion="polite" style={styles.banner}>
          <ActivityIndicator size="small" color={T.blue} />
          <Text style={styles.progress}>{t('album.compression', read)}</Text>
        </View>
      )}
      <View style={styles.grid}>
        {list.map((photo, index) => (
          <View key={photo.uri}>
            <Image
              accessibilityLabel=""
              source={photo.uri}
              contentFit="cover"
              style={[styles.photo, square]}
            />
            {photo.path ? (
              <View style={[styles.corner, styles.sent]}>
                <Icon name="checkmark" size={16} color={T.card} />
              </View>
            ) : (
              <IconButton
                icon="close"
                label={t('journal.retirerPhoto')}
                size={16}
                color={T.card}
                hitSlop={10}
                onPress={() => remove(index)}
                style={styles.corner}
              />
            )}
          </View>
        ))}
        <AnimatedPress
          accessibilityRole="button"
          accessibilityLabel={t('journal.choisirGalerie')}
          disabled={reading}
          onPress={() => pick('library')}
          style={[styles.photo, styles.add, square]}
        >
          <Icon name="add" size={30} color={reading ? T.g3 : T.blue} />
        </AnimatedPress>
      </View>
    </>
  );
}

/**
 * The tick and the remove button share `corner`, so they sit in the same spot; `sent` comes later
 * in the style array and turns the red to green.
 */
const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginBottom: GAP,
    padding: 12,
    borderRadius: R.cell,
    backgroundColor: `${T.blue}12`,
  },
  progress: { fontSize: 14, fontWeight: '600', color: ink(T.blue) },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  photo: { borderRadius: R.cell, backgroundColor: T.g5 },
  corner: {
    position: 'absolute',
    top: 5,
    end: 5,
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.red,
  },
  sent: { backgroundColor: T.green },
  add: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: T.g3,
    backgroundColor: T.card,
  },
});
