import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet } from 'react-native';

import { choosePhotos, type PickedPhoto, takePhoto } from '@/device/camera';
import { withSystemUi } from '@/session/appLock';
import { T } from '@/theme/tokens';
import { BottomSheet, Cell, Icon, showToast } from '@/ui';

type Props = {
  disabled: boolean;
  onPhoto: (photo: PickedPhoto) => void;
};

/** Takes or chooses a photo to send. */
export function PhotoButton({ disabled, onPhoto }: Props) {
  const { t } = useTranslation();
  const [choosing, setChoosing] = useState(false);
  const open = useRef(false);

  async function pick(source: 'camera' | 'library') {
    setChoosing(false);
    if (open.current) return;
    open.current = true;
    try {
      const picked = await withSystemUi<PickedPhoto[] | null>(() =>
        source === 'camera' ? takePhoto() : choosePhotos(),
      );
      if (!picked) showToast(t('common.cameraNeeded'), 'error');
      else if (picked[0]) onPhoto(picked[0]);
    } catch {
      showToast(t('common.error'), 'error');
    } finally {
      open.current = false;
    }
  }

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
          iconBg={`${T.pink}15`}
          iconColor={T.pink}
          title={t('messagerie.prendrePhoto')}
          onPress={() => pick('camera')}
        />
        <Cell
          last
          icon="images"
          iconBg={`${T.blue}15`}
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
