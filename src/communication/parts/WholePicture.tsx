/*
 * Shows one picture at full width and opens the same address in a zoomable viewer when pressed.
 * The height follows from the proportions, which are known only once the image has loaded, so a
 * fixed height fills in until then.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, View } from 'react-native';

import { T } from '@/theme/tokens';
import { Icon, PhotoViewer } from '@/ui';

/** A picture across the screen at its own proportions, which opens over the whole screen. */
export function WholePicture({ uri }: { uri: string }) {
  const { t } = useTranslation();
  // Null gives the 240-point height. An image of 1200 by 800 sets 1.5; a failed load, or a size of
  // 0 by 0 whose division gives NaN, sets 16/9. When the uri changes, the former ratio stays until
  // the new image reports.
  const [ratio, setRatio] = useState<number | null>(null);
  const [open, setOpen] = useState(false);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('annonces.agrandirImage')}
        onPress={() => setOpen(true)}
      >
        <Image
          accessibilityLabel=""
          source={uri}
          contentFit="contain"
          onLoad={({ source }) => setRatio(source.width / source.height || 16 / 9)}
          onError={() => setRatio(16 / 9)}
          style={[styles.picture, ratio ? { aspectRatio: ratio } : styles.unmeasured]}
        />
        <View style={styles.badge}>
          <Icon name="expand-outline" size={16} color={T.card} />
        </View>
      </Pressable>
      <PhotoViewer visible={open} photos={[uri]} onClose={() => setOpen(false)} zoomable />
    </>
  );
}

const styles = StyleSheet.create({
  picture: { width: '100%', backgroundColor: T.g5 },
  unmeasured: { height: 240 },
  badge: {
    position: 'absolute',
    end: 12,
    bottom: 12,
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.5)',
  },
});
