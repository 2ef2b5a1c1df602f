/*
 * Shows an image button that opens a sheet with two sources, camera and library, and hands the
 * picked photo to the caller. Both cells go through the same function, which closes the sheet and
 * then opens the chosen source by way of useOneAction.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';

import type { PickedPhoto } from '@/device/camera';
import { T } from '@/theme/tokens';
import { BottomSheet, Cell, IconButton, openPhotos, type PhotoSource, useOneAction } from '@/ui';

/** Takes or chooses a photo to send. */
export function PhotoButton({ onPhoto }: { onPhoto: (photo: PickedPhoto) => void }) {
  const { t } = useTranslation();
  const [choosing, setChoosing] = useState(false);
  const { run } = useOneAction();

  const pick = (source: PhotoSource) => {
    // Closes the sheet before the source is opened, so it does not come back when the pick yields
    // nothing.
    setChoosing(false);
    run('pick', () => openPhotos(source), {
      // The result is a list of which the first photo is taken; with an empty list onPhoto is not
      // called.
      done: ([photo]) => photo && onPhoto(photo),
      stores: false,
    });
  };

  return (
    <>
      <IconButton
        icon="image-outline"
        label={t('messagerie.envoyerPhoto')}
        size={25}
        onPress={() => setChoosing(true)}
        style={styles.button}
      />
      <BottomSheet
        visible={choosing}
        onClose={() => setChoosing(false)}
        title={t('messagerie.envoyerPhoto')}
        atOnce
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
  button: { width: 44, height: 44 },
});
