import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet } from 'react-native';

import type { PickedPhoto } from '@/device/camera';
import { T } from '@/theme/tokens';
import { BottomSheet, Cell, Icon, openPhotos, type PhotoSource, useOneAction } from '@/ui';

type Props = {
  disabled: boolean;
  onPhoto: (photo: PickedPhoto) => void;
};

/** Takes or chooses a photo to send. */
export function PhotoButton({ disabled, onPhoto }: Props) {
  const { t } = useTranslation();
  const [choosing, setChoosing] = useState(false);
  const { run } = useOneAction();

  const pick = (source: PhotoSource) => {
    setChoosing(false);
    run('pick', () => openPhotos(source), { done: ([photo]) => photo && onPhoto(photo) });
  };

  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('messagerie.envoyerPhoto')}
        accessibilityState={{ disabled }}
        disabled={disabled}
        onPress={() => setChoosing(true)}
        style={({ pressed }) => [styles.button, pressed && styles.pressed]}
      >
        <Icon name="image-outline" size={25} color={T.blue} />
      </Pressable>
      <BottomSheet
        visible={choosing}
        onClose={() => setChoosing(false)}
        title={t('messagerie.envoyerPhoto')}
      >
        <Cell
          icon="camera"
          iconColor={T.pink}
          title={t('messagerie.prendrePhoto')}
          onPress={() => pick('camera')}
        />
        <Cell
          last
          icon="images"
          iconColor={T.blue}
          title={t('messagerie.choisirGalerie')}
          onPress={() => pick('library')}
        />
      </BottomSheet>
    </>
  );
}

const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.5 },
});
