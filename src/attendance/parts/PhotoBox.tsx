/*
 * Draws a single photo slot over a Photos object that the parent owns. Picking, reading and the
 * list itself belong to that object; this only shows its state and asks it for a photo.
 */
import { Image } from 'expo-image';
import { ActivityIndicator, Pressable, StyleSheet, Text } from 'react-native';

import { ink, R, T } from '@/theme/tokens';
import { Icon, type Photos, type PhotoSource } from '@/ui';

type Props = {
  photos: Photos;
  source: PhotoSource;
  label: string;
  /** The person cuts it to a square. */
  square?: boolean;
};

/** One photo that may be added; a press on it picks another. */
export function PhotoBox({ photos, source, label, square }: Props) {
  // Only the first photo counts. An empty list gives undefined, which brings up the camera icon
  // and the label.
  const [photo] = photos.list;
  // Reading is tested first, so a replacement shows the spinner and not the old photo, and no
  // second pick can start meanwhile. The image has an empty label because the button already
  // speaks it.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      disabled={photos.reading}
      onPress={() => photos.pick(source, square)}
      style={({ pressed }) => [styles.box, pressed && styles.pressed]}
    >
      {photos.reading ? (
        <ActivityIndicator color={T.orange} />
      ) : photo ? (
        <Image accessibilityLabel="" source={photo.uri} contentFit="contain" style={styles.photo} />
      ) : (
        <>
          <Icon name="camera-outline" size={30} color={T.orange} />
          <Text style={styles.label}>{label}</Text>
        </>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  box: {
    minHeight: 120,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    padding: 12,
    borderRadius: R.card,
    backgroundColor: T.card,
  },
  pressed: { opacity: 0.6 },
  photo: { width: '100%', height: 200 },
  label: { fontSize: 15, fontWeight: '500', textAlign: 'center', color: ink(T.orange) },
});
