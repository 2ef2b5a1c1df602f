import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';

import { ink, R, T } from '@/theme/tokens';

import { AnimatedPress } from './AnimatedPress';
import { Icon, type IconName } from './Icon';
import { PhotoPosition } from './PhotoPosition';
import type { PendingPhoto, Photos } from './usePhotos';

/** Takes or chooses the photos of a publication; the first one is its cover. */
export function PhotoPicker({ photos }: { photos: Photos }) {
  const { t } = useTranslation();
  const { list, max, reading, pick } = photos;
  const [cover] = list;

  if (!cover) {
    return (
      <View style={styles.sources}>
        <Source
          icon="camera"
          color={T.pink}
          label={t('journal.prendrePhoto')}
          busy={reading}
          onPress={() => pick('camera')}
        />
        <Source
          icon="images"
          color={T.blue}
          label={t('common.gallery')}
          busy={reading}
          onPress={() => pick('library')}
        />
      </View>
    );
  }
  return (
    <View style={styles.column}>
      <View>
        <Image
          accessibilityLabel=""
          source={cover.uri}
          contentFit="cover"
          transition={120}
          style={styles.cover}
        />
        {list.length > 1 && (
          <PhotoPosition>{t('journal.photosCompteur', { count: list.length, max })}</PhotoPosition>
        )}
      </View>
      <ScrollView
        horizontal
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.strip}
      >
        {list.map((photo, index) => (
          <Thumb key={photo.uri + index} photo={photo} index={index} photos={photos} />
        ))}
        {reading && (
          <View style={[styles.square, styles.add]}>
            <ActivityIndicator color={T.blue} />
          </View>
        )}
        {list.length < max && !reading && (
          <>
            <Add
              icon="images-outline"
              label={t('common.gallery')}
              onPress={() => pick('library')}
            />
            <Add
              icon="camera-outline"
              label={t('journal.prendrePhoto')}
              onPress={() => pick('camera')}
            />
          </>
        )}
      </ScrollView>
      {list.length > 1 && <Text style={styles.hint}>{t('journal.couvertureHint')}</Text>}
    </View>
  );
}

type SourceProps = {
  icon: IconName;
  color: string;
  label: string;
  busy: boolean;
  onPress: () => void;
};

const Source = ({ icon, color, label, busy, onPress }: SourceProps) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={busy}
    onPress={onPress}
    style={[styles.source, { backgroundColor: `${color}12` }]}
  >
    {busy ? <ActivityIndicator color={color} /> : <Icon name={icon} size={34} color={color} />}
    <Text style={[styles.sourceLabel, { color: ink(color) }]}>{label}</Text>
  </AnimatedPress>
);

type ThumbProps = { photo: PendingPhoto; index: number; photos: Photos };

function Thumb({ photo, index, photos }: ThumbProps) {
  const { t } = useTranslation();
  const isCover = index === 0;
  return (
    <View>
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
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('journal.retirerPhoto')}
        hitSlop={8}
        onPress={() => photos.remove(index)}
        style={styles.remove}
      >
        <Icon name="close" size={16} color={T.card} />
      </Pressable>
    </View>
  );
}

const Add = ({ icon, label, onPress }: Pick<SourceProps, 'icon' | 'label' | 'onPress'>) => (
  <AnimatedPress
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={[styles.square, styles.add]}
  >
    <Icon name={icon} size={24} color={T.blue} />
  </AnimatedPress>
);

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
  // Room for the buttons that stand over the corners.
  strip: { gap: 10, paddingTop: 8, paddingEnd: 8 },
  square: { width: 76, height: 76, borderRadius: R.cell, backgroundColor: T.g5 },
  framed: { borderWidth: 2.5, borderColor: T.blue },
  add: { alignItems: 'center', justifyContent: 'center', backgroundColor: T.card },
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
  remove: {
    position: 'absolute',
    top: -8,
    end: -8,
    width: 26,
    height: 26,
    borderRadius: 13,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.7)',
  },
  hint: { fontSize: 13, color: ink(T.placeholder) },
});
