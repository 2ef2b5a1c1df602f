/*
 * Shows the menu photo over the full width, in its own proportions, and opens it in a PhotoViewer
 * when pressed. The same resolved address feeds both the small picture and the viewer.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { resolveCantineMenuUrl } from '@/data/canteen';
import { ink, T } from '@/theme/tokens';
import { PhotoViewer } from '@/ui';

/** The week's menu as a photo, whole; a touch shows it large. */
export function MenuPhoto({ path }: { path: string }) {
  const { t } = useTranslation();
  // Width divided by height. The upright 0.75 holds the place until the photo has loaded; a
  // picture of 1600 by 900 then changes it to about 1.78.
  const [aspectRatio, setAspectRatio] = useState(0.75);
  const [open, setOpen] = useState(false);
  const address = resolveCantineMenuUrl(path);
  // Comes after the hooks, which must run in the same order on each render, even when there is no
  // address.
  if (!address) return null;
  return (
    <View style={styles.column}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('cantine.menuSemaine')}
        onPress={() => setOpen(true)}
      >
        <Image
          accessibilityLabel=""
          source={address}
          contentFit="contain"
          onLoad={({ source: { width, height } }) => {
            // A zero side would give a ratio of 0, Infinity or NaN, so the former ratio is kept
            // instead.
            if (width && height) setAspectRatio(width / height);
          }}
          style={[styles.photo, { aspectRatio }]}
        />
      </Pressable>
      <Text style={styles.hint}>{t('cantine.tapPourAgrandir')}</Text>
      <PhotoViewer zoomable visible={open} photos={[address]} onClose={() => setOpen(false)} />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 8, marginBottom: 16 },
  photo: { width: '100%', backgroundColor: T.g5 },
  hint: { fontSize: 13, textAlign: 'center', color: ink(T.placeholder) },
});
